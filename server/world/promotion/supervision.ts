/** Case supervisions: each group is filled by members who buy a place in it, for themselves or for somebody else. */
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { actor } from '../../frame'
import { cover } from '../../samples/addresses'
import { whyApart } from '../account/blocks'
import { whenGone } from '../account/departures'
import { type Member, memberById } from '../account/members'
import { COUNSELLOR_IDS, NEIGHBOUR_IDS } from '../account/townsfolk'
import { tellParty } from '../chat/notices'
import { type Order, type OrderKind, paidOrdersOf, seedOrders } from '../orders/orders'
import { cycle, daysAgo, SEEDS_FROM, state, tenOClock } from '../state'

/** The first two can be repeated by whoever has attended another group. */
export const GroupKind = { basic: 1, advanced: 2, topical: 3, practice: 4 } as const
export const GROUP_KINDS: Record<number, string> = { 1: '基础课', 2: '高阶课', 3: '专题督导', 4: '带教督导' }

export interface SupervisionGroup {
  id: number
  kind: number
  title: string
  picture: string
  organiserId: number
  /** Unix seconds: the first meeting, and until when places are sold. */
  starts: number
  closes: number
  /** In fen. A place that is given to somebody else costs `listPrice`. */
  price: number
  listPrice: number
  seats: number
}

/** What advanced and topical groups let their members choose from. */
const TOPICS = ['焦虑个案', '亲密关系个案', '青少年个案', '哀伤个案'].map((name, index) => ({ id: index + 1, name }))
const choosesTopic = ({ kind }: SupervisionGroup) => kind === GroupKind.advanced || kind === GroupKind.topical

const TITLES = ['倾听与共情', '焦虑与失眠', '家庭关系', '催眠技术', '危机干预', '青少年来访者', '哀伤与告别', '职场倦怠']
const FIRST_GROUP = SEEDS_FROM.promotion
const OVER = FIRST_GROUP + 1
const TO_COME = FIRST_GROUP + 2
const FOR_EVERYBODY = 4

export const supervisionGroups = state(() =>
  Array.from({ length: 26 }, (_, index): SupervisionGroup => {
    const [id, kind] = [FIRST_GROUP + index, (index % FOR_EVERYBODY) + 1]
    const closes = id === OVER ? -6 : 4 + index
    return {
      id,
      kind,
      title: `${cycle(TITLES, index)}（第 ${3 + Math.floor(index / TITLES.length)} 期）`,
      picture: cover(index, 'group'),
      organiserId: index < 2 ? 3 : cycle(COUNSELLOR_IDS, index * 3),
      // The first one meets already while places are left.
      starts: tenOClock(index < 2 ? 2 + index * 10 : -closes - 2),
      closes: daysAgo(-closes),
      price: 19_900 + kind * 3000,
      listPrice: 29_900 + kind * 3000,
      seats: 12,
    }
  }),
)
export const supervisionGroup = (id: unknown) => supervisionGroups().find(group => same(group.id, id))

export const isClosed = ({ closes }: SupervisionGroup) => closes <= daysAgo(0)
export const hasStarted = ({ starts }: SupervisionGroup) => starts <= daysAgo(0)

whenGone(({ id }) => {
  for (const group of supervisionGroups()) if (group.organiserId === id) group.closes = Math.min(group.closes, daysAgo(0))
})

export interface Place {
  group: SupervisionGroup
  /** The member who comes. Whoever has paid may be another. */
  attendee: number
  topicId?: number
  referrer?: number
  attended?: boolean
  /** It came with this earlier place, without another payment. */
  repeats?: number
  /** It has moved here from a group that had begun: its buyer has had their time to think. */
  late?: boolean
}
export type SupervisionPlace = Order<Place>

/** The last one paid comes first. */
export const placesIn = (group: SupervisionGroup) => paidOrdersOf(supervision).filter(({ detail }) => detail.group === group)
export const placesOf = (member: Member | undefined) =>
  paidOrdersOf(supervision).filter(({ detail }) => detail.attendee === member?.id)

/** What somebody can choose in a group: what they have brought to an earlier one is done. */
export function topicsFor(group: SupervisionGroup, member: Member | undefined) {
  const done = placesOf(member).map(({ detail }) => detail.topicId)
  return choosesTopic(group) ? TOPICS.filter(({ id }) => !done.includes(id)) : []
}

function whyNoPlace(group: SupervisionGroup, attendee: number) {
  if (isClosed(group)) return '拼团已结束'
  if (group.organiserId === attendee) return '不能报名自己组织的督导'
  const places = placesIn(group)
  if (places.some(({ detail }) => detail.attendee === attendee)) return '已报名此督导，请勿重复报名'
  if (places.length >= group.seats) return '该督导名额已满'
  const apart = whyApart(attendee, group.organiserId)
  // Who gives a place away doesn't hear which of the two others has blocked the other.
  return apart && actor()?.id !== attendee ? '该用户不能报名此督导' : apart
}

/** Why a place can't be had, if so. Who repeats a course brings no topic. */
export const whyUnsold = ({ group, attendee, topicId, repeats }: Place) =>
  whyNoPlace(group, attendee) ??
  (!repeats && choosesTopic(group) && !topicsFor(group, memberById(attendee)).some(({ id }) => id === topicId)
    ? '请选择课程'
    : undefined)

const membersOf = ({ id }: Pick<SupervisionGroup, 'id'>) => routeText('/pages/min/Du/userxu/userxu', { open_id: id })
const PLACE = ({ id }: SupervisionGroup) => routeText('/pages/min/Du/Supervision', { open_id: id })

/** `who` has come or gone. */
export const tellOrganiser = ({ id, title, organiserId }: SupervisionGroup, who: number, what: string) =>
  tellParty(organiserId, { text: `${memberById(who)!.nickname}${what}“${title}”。` }, membersOf({ id }))

export const tellAttendee = ({ group, attendee }: Place, what: (title: string) => string) =>
  tellParty(attendee, { text: what(`“${group.title}”`) }, PLACE(group))

/** Why its buyer doesn't get their money back any more. */
export function whyNotCancel({ detail: { group, attended, repeats, late } }: SupervisionPlace) {
  if (attended || repeats || hasStarted(group)) return '督导已开课，不能取消'
  return late ? '开课后改签的督导不能取消' : undefined
}

export const supervision: OrderKind<Place> = {
  isRevocable: place => !whyNotCancel(place),
  isOwed: ({ detail }) => !hasStarted(detail.group),
  obstacle: ({ detail }) => whyUnsold(detail),
  paid() {},
  concerns({ member, detail: { group, attendee } }) {
    const friend = attendee === member ? '' : `为${memberById(attendee)!.nickname}`
    return [
      { member: group.organiserId, page: membersOf(group), did: `${friend}报名了“${group.title}”` },
      { member: attendee, page: PLACE(group), did: `送给您一个督导名额：“${group.title}”` },
    ]
  },
  page: ({ detail }) => PLACE(detail.group),
  seller: ({ detail }) => detail.group.organiserId,
  promoted: ({ detail: { referrer } }) => ({ sharer: referrer }),
}

/** Whether its member may still repeat a group of this kind without paying; each place allows that once for each kind. */
export const mayRepeat = (place: SupervisionPlace, kind: number) =>
  !!place.detail.attended &&
  !place.detail.repeats &&
  !paidOrdersOf(supervision).some(({ detail }) => detail.repeats === place.id && detail.group.kind === kind)

/** Why a place can't move to another group, if so. */
export function whyUnmovable({ fen, detail }: SupervisionPlace, group: SupervisionGroup) {
  if (detail.attended) return '已上课的督导不可改签'
  if (group.kind !== detail.group.kind || (!detail.repeats && group.price > fen)) return '只能改签到同类且不更贵的督导'
  return whyNoPlace(group, detail.attendee)
}

type Seed = [group: number, attendee: number, days: number, own?: Partial<Place>]
const SEEDS: Seed[] = [
  [OVER, 1, 20, { topicId: 1, attended: true }],
  [TO_COME, 1, 2, { topicId: 2 }],
  ...NEIGHBOUR_IDS.slice(0, 5).flatMap((id, index): Seed[] => [
    [FIRST_GROUP, id, index + 1, { attended: index > 2 }],
    [OVER, id, index + 21, { topicId: 1, attended: true }],
  ]),
]
seedOrders(() =>
  SEEDS.map(([groupId, attendee, days, own], index) => {
    const group = supervisionGroup(groupId)!
    const detail: Place = { group, attendee, ...own }
    return {
      id: FIRST_GROUP + 100 + index,
      kind: supervision,
      member: attendee,
      title: '个案督导',
      fen: group.price,
      status: 'paid',
      days,
      detail,
    }
  }),
)
