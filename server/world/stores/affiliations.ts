/** Which counsellors work, or wish to work, under which stores. Both sides read and change it here. */
import { AffiliationState as State } from '@/features/stores/affiliation/api'
import { ReviewState, StoreType } from '@/features/stores/directory/api'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { beforeAnswering, refuse } from '../../frame'
import { refusalTo } from '../account/blocks'
import { whenGone } from '../account/departures'
import { type Member, memberById } from '../account/members'
import { COUNSELLOR_IDS } from '../account/townsfolk'
import { tellParty } from '../chat/notices'
import { counsellorById } from '../counselling/counsellors'
import { type Order, refund } from '../orders/orders'
import { after, daysAgo, endOfDay, nextId, SEEDS_FROM, state } from '../state'
import { publicStores, type Store, storeById, storeOwnedBy, stores } from './stores'

export interface Affiliation {
  id: number
  storeId: number
  counsellorId: number
  /** `AffiliationState`: waiting, affiliated or refused */
  status: number
  /** Unix seconds; the term is a year from `decided`, which is 0 while the application is open. */
  applied: number
  decided: number
  /** Paid with the application; it goes back unless the store agrees. */
  fee?: Order
}

/** How many of a store's seeds are open applications. */
const OPEN = { centre: 3, group: 2 }

/** Store 1 has three open applications and three counsellors; the next six share the later counsellors. */
const inPlaces = () =>
  COUNSELLOR_IDS.slice(9, 36).map((counsellorId, index) => ({
    storeId: index < 6 ? 1 : 2 + (index % 6),
    counsellorId,
    open: index < OPEN.centre,
  }))

/** The counsellor's group has two open applications and four members; each later group has two. */
const inGroups = () =>
  COUNSELLOR_IDS.slice(14, 38).map((counsellorId, index) => ({
    storeId: SEEDS_FROM.stores + Math.max(0, Math.floor(index / 2) - 2),
    counsellorId,
    open: index < OPEN.group,
  }))

export const affiliations = state(() =>
  [...inPlaces(), ...inGroups()].map(({ open, ...who }, index): Affiliation => ({
    ...who,
    id: index + 1,
    status: open ? State.waiting : State.affiliated,
    applied: daysAgo(1 + (index % 27) * 9),
    decided: open ? 0 : daysAgo((index % 27) * 9),
  })),
)

export const endOfTerm = ({ decided }: Affiliation) => endOfDay(after(decided, 365))

export const staffOf = (store: Store, status: unknown = State.affiliated) =>
  affiliations().filter(one => one.storeId === store.id && same(one.status, status))

/** A refused application stands in nobody's way. */
export const standingOf = (member: Pick<Member, 'id'> | undefined, store: Store) =>
  affiliations().find(one => one.counsellorId === member?.id && one.storeId === store.id && one.status !== State.refused)

/** What the counsellor sees beside a store: refused only as long as there is no newer application. */
export const stateOf = (member: Pick<Member, 'id'> | undefined, store: Store) =>
  (standingOf(member, store) ?? affiliations().find(one => one.counsellorId === member?.id && one.storeId === store.id))
    ?.status ?? State.none

/** A listening group costs nothing. */
export const costsFee = (store: Store) => store.kind !== StoreType.listeningGroup

/** Why a member can't apply to a store; the fee is its caller's. */
export function obstacleToJoining(member: Member, store: Store | undefined) {
  if (!store) return refuse('门店不存在')
  if (standingOf(member, store)) return refuse('已申请挂靠该门店，请勿重复提交')
  if (!counsellorById(member.id)) return refuse('请先完成咨询师认证')
  if (store.ownerId === member.id) return refuse('不能挂靠自己的门店')
  return refusalTo(member.id, store.ownerId)
}

const TITLE = '门店挂靠'
/** Each side hears of what the other has done. */
function tellOwner(store: Store, counsellorId: number, done: string) {
  const page = costsFee(store) ? '/pages/min/Store-management/attached' : '/pages/min/studio/guakao/guakao'
  const text = `${memberById(counsellorId)!.nickname}${done}您的门店“${store.name}”。`
  tellParty(store.ownerId, { title: TITLE, text }, routeText(page, { id: store.id }))
}

const DECISIONS: Record<string, string> = {
  [State.affiliated]: '已同意您的挂靠申请',
  [State.refused]: '未通过您的挂靠申请',
  [State.ended]: '已取消与您的挂靠',
}
/** Where a counsellor sees how they stand with a store. */
const STANDINGS: Record<number, string> = {
  [StoreType.hypnosisCentre]: '/pages/min/Store-management/goMain',
  [StoreType.listeningGroup]: '/pages/min/subordinate/subordinate',
  [StoreType.offline]: '/pages/min/newPage/guakaomendian',
}

export function applyTo(store: Store, { id: counsellorId }: Pick<Member, 'id'>, fee?: Order) {
  affiliations().unshift({
    id: nextId(),
    storeId: store.id,
    counsellorId,
    status: State.waiting,
    applied: daysAgo(0),
    decided: 0,
    fee,
  })
  tellOwner(store, counsellorId, '申请挂靠')
}

/** Also removes earlier refused applications: else a counsellor who leaves would look refused. */
function remove({ storeId, counsellorId }: Affiliation) {
  const all = affiliations()
  const others = all.filter(one => one.storeId !== storeId || one.counsellorId !== counsellorId)
  all.splice(0, all.length, ...others)
}

export function leave(store: Store | undefined, member: Member) {
  const own = store && standingOf(member, store)
  if (!own) return refuse('尚未挂靠该门店')
  remove(own)
  if (own.fee && !own.decided) refund(own.fee)
  tellOwner(store, member.id, '不再挂靠')
}

/** The owner agrees or refuses while an application is open, and may end an affiliation later. */
export function decideOn({ aff_id, status }: { aff_id: string; status: string }, owner: Member) {
  const one = affiliations().find(({ id }) => same(id, aff_id))
  const store = one && storeOwnedBy(owner, one.storeId)
  if (!store) return refuse('申请不存在')
  if (!DECISIONS[status]) return refuse('参数错误')
  if (same(status, State.ended)) {
    if (one.status !== State.affiliated) return refuse('该咨询师未挂靠')
    remove(one)
  } else {
    if (one.decided) return refuse('该申请已处理')
    Object.assign(one, { status: +status, decided: daysAgo(0) })
  }
  const returned = same(status, State.refused) && one.fee
  if (returned) refund(returned)
  const text = `“${store.name}”${DECISIONS[status]}${returned ? '，挂靠费已退回' : ''}。`
  tellParty(one.counsellorId, { title: TITLE, text }, STANDINGS[store.kind])
}

whenGone(member => {
  for (const store of stores()) if (standingOf(member, store)) leave(store, member)
  const theirs = stores().filter(({ ownerId }) => ownerId === member.id)
  for (const { id, status } of affiliations().filter(one => theirs.some(store => store.id === one.storeId)))
    decideOn({ aff_id: String(id), status: String(status === State.affiliated ? State.ended : State.refused) }, member)
  for (const store of theirs) Object.assign(store, { review: ReviewState.refused, refusal: '店主已注销' })
})

/** So long a paid application waits for the owner's word. */
const DAYS_TO_DECIDE = 30

function endByTime(one: Affiliation) {
  const store = storeById(one.storeId)!
  function end(toOwner: string, text: string) {
    remove(one)
    tellOwner(store, one.counsellorId, toOwner)
    tellParty(one.counsellorId, { title: TITLE, text }, STANDINGS[store.kind])
  }
  if (one.status === State.affiliated && endOfTerm(one) < daysAgo(0))
    end('挂靠已满一年，已离开', `您在“${store.name}”的挂靠已满一年，可以重新申请。`)
  if (one.status === State.waiting && one.fee && one.applied < daysAgo(DAYS_TO_DECIDE)) {
    refund(one.fee)
    end('没有等到答复，不再申请挂靠', `“${store.name}”没有答复您的挂靠申请，挂靠费已退回。`)
  }
}
beforeAnswering(() => [...affiliations()].forEach(endByTime))

/** The store through which an order for this counsellor may come: one in which they really work. */
export const workplaceOf = (counsellorId: number, storeId: unknown) =>
  publicStores().find(
    store =>
      same(store.id, storeId) &&
      (store.ownerId === counsellorId || staffOf(store).some(one => one.counsellorId === counsellorId)),
  )

/** Of the owner and all counsellors. */
export const hoursOf = (store: Store) =>
  [store.ownerId, ...staffOf(store).map(one => one.counsellorId)].reduce(
    (sum, id) => sum + (counsellorById(id)?.hoursServed ?? 0),
    0,
  )

/** The first is where an appointment in person takes place, so listening groups, which have no rooms, stand last. */
export const storesOf = (counsellorId: number) =>
  affiliations()
    .flatMap(one => (one.counsellorId === counsellorId && one.status === State.affiliated && storeById(one.storeId)) || [])
    .sort((a, b) => Number(costsFee(b)) - Number(costsFee(a)))
