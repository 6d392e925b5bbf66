import { quietly, SILENT } from '@/core/answers'
import type { Outcome } from '@/core/endpoints'
import { refreshMember } from '@/core/memberRecord'
import { type SavingOptions, useSaving } from '@/core/saving'
import { oneAtATime } from '@/core/taps'
import { pause } from '@/core/time'

/** Saves something that the member's record tells, and reads the record anew. After a refusal it rests for a second. */
export function useRecordChange<Fields>(send: (fields: Fields) => Promise<Outcome>, ending: SavingOptions<[Fields]>) {
  const { save } = useSaving(send, ending)
  return oneAtATime(async (fields: Fields) => {
    await ((await save(fields)) ? quietly(refreshMember(SILENT)) : pause(1000))
  })
}
