import type { Member } from '../account/members'
import { SEEDS_FROM, state } from '../state'

export interface Relative {
  id: number
  /** The member whose relative it is. */
  owner: number
  name: string
  mobile: string
}

export const FIRST_RELATIVE = SEEDS_FROM.courses + 300

export const relatives = state(() =>
  ['陈安', '李慧敏', '陈沐', '陈国栋'].map((name, index): Relative => ({
    id: FIRST_RELATIVE + index,
    owner: 3,
    name,
    mobile: `139000000${31 + index}`,
  })),
)

/** The last one added comes first. */
export const relativesOf = ({ id }: Member) => relatives().filter(({ owner }) => owner === id)

/** Only members of the school get anything for naming relatives. */
export const isInProgramme = (member?: Member) => !!member?.is_belvaneren && relativesOf(member).length > 0
