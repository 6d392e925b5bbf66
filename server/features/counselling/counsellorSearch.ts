import { toFen } from '@/core/money'
import * as api from '@/features/counselling/counsellorSearch/api'
import { levelNumber } from '@/features/kit/people/levels'
import { same } from '@/platform/basics'
import { answer, paged, type Sent } from '@server/frame'
import { isOnline } from '@server/messaging/accounts'
import { isTalkingPast } from '@server/world/calls/meetings'
import { ARTICLE_CLASSES } from '@server/world/content/articles'
import { serviceRow } from '@server/world/counselling/counsellorRows'
import {
  classOfConcern,
  concernsSaidIn,
  concernTitle,
  counsellorById,
  FREE_CONCERN,
  memberOf,
  Mode,
  PACKAGE_CLASSES,
  type Package,
  packages,
  priceToday,
  type Service,
  SERVICE_CLASSES,
  services,
} from '@server/world/counselling/counsellors'
import { isListening } from '@server/world/counselling/openSettings'
import { scoreOf } from '@server/world/counselling/ratings'
import { mentions } from '@server/world/keywords'
import { cycle } from '@server/world/state'

/** In CNY: from `least` up to, but without, `below`. */
const PRICE_RANGES = [
  { id: 5, title: '500以下', least: 0, below: 500 },
  { id: 4, title: '500-1000', least: 500, below: 1000 },
  { id: 3, title: '1000-2000', least: 1000, below: 2000 },
  { id: 2, title: '2000-3000', least: 2000, below: 3000 },
  { id: 1, title: '3000以上', least: 3000, below: Infinity },
]
/** The qualification of whoever listens for free. */
const VOLUNTEER = 6

type Fields = Sent<api.SearchFields>

function factsOf(offer: Service | Package) {
  const counsellor = counsellorById(offer.counsellorId)!
  const { concernIds = [], mode = 0 } = 'mode' in offer ? offer : {}
  return { offer, counsellor, member: memberOf(counsellor), concernIds, mode, free: concernIds.includes(FREE_CONCERN) }
}
type Facts = ReturnType<typeof factsOf>

/** Its counsellor listens, is there, and talks with nobody. */
const canBeginNow = ({ mode, counsellor: { id } }: Facts) =>
  mode === Mode.atOnce && isListening(id) && isOnline(id) && !isTalkingPast(undefined, id)

/** `wanted` is one id, or several joined by commas. */
const allows = (wanted: string, ...held: number[]) =>
  ['', '0'].includes(wanted) || wanted.split(',').some(id => held.includes(Number(id)))

/** The qualification list, which alone sends `type` 0, says "不限" with 12. */
const anyQualification = ({ type, verif_type }: Fields) => type === '0' && verif_type === '12'

function fits(facts: Facts, fields: Fields) {
  const { offer, counsellor, member, concernIds, mode, free } = facts
  const range = PRICE_RANGES.find(({ id }) => same(id, fields.price_qj))
  const further = [member.sex, ...(counsellor.bigV ? [3] : []), ...(free ? [4] : [])]
  const classTitle = SERVICE_CLASSES.find(({ id }) => id === offer.classId)?.title ?? ''
  const concerns = concernIds.length ? concernIds : counsellor.concernIds
  const classIds = [offer.classId, ...concernIds.map(classOfConcern)]
  return [
    mentions(fields.keywords, member.nickname, offer.title, classTitle, ...concerns.map(concernTitle)) ||
      concernsSaidIn(fields.keywords).some(id => concerns.includes(id)),
    allows(fields.province_id, member.province_id),
    allows(fields.city_id, member.city_id),
    allows(fields.area_id, member.area_id),
    allows(fields.class_id, ...classIds),
    allows(fields.c_class_id, ...classIds, ...concernIds),
    anyQualification(fields) || allows(fields.verif_type, ...member.verify_types.map(Number), ...(free ? [VOLUNTEER] : [])),
    allows(fields.certificate_id, ...member.verify_types.map(Number)),
    allows(fields.is_councilor, Number(counsellor.bigV)),
    allows(fields.level_id, levelNumber(counsellor.grade)),
    allows(fields.more_where, ...further),
    allows(fields.subscribe_type, mode),
    allows(fields.yellowVip, Number(counsellor.yellowV)),
    (fields.online !== '1' && fields.hover_type !== '2') || canBeginNow(facts),
    !range || (priceToday(offer) >= range.least * 100 && priceToday(offer) < range.below * 100),
    priceToday(offer) >= toFen(fields.min_price),
  ].every(Boolean)
}

/**
 * The usual order: every counsellor comes once before anybody comes twice, and those who can talk at once come first. Each
 * leads with an offer that fits the search words, else with a free one. Every third is free, as long as there are any.
 */
function mixed(found: Facts[], { keywords }: Fields) {
  const counts = new Map<string, number>()
  function next(kind: string) {
    const place = counts.get(kind) ?? 0
    counts.set(kind, place + 1)
    return place
  }
  const told = concernsSaidIn(keywords).filter(id => id !== FREE_CONCERN)
  const own = ({ concernIds, free, mode }: Facts) => (concernIds.some(id => told.includes(id)) ? 0 : 10) + (free ? 0 : mode)
  const turns = new Map(found.toSorted((a, b) => own(a) - own(b)).map(one => [one, next(`of ${one.counsellor.id}`)]))
  const bestFirst = found.toSorted((a, b) => scoreOf(b.counsellor.id) - scoreOf(a.counsellor.id))
  const ranks = new Map(
    bestFirst.map(one => {
      const round = turns.get(one)! * 2 + Number(!canBeginNow(one))
      const place = next(`${round} ${one.free}`)
      return [one, round * 1000 + (one.free ? place * 3 : place * 1.5 + 0.5)]
    }),
  )
  return (one: Facts) => ranks.get(one)!
}
const ORDERS = new Map<string, (facts: Facts) => number>([
  ['2', ({ offer }) => priceToday(offer)],
  ['3', ({ offer }) => -offer.sold],
  ['4', ({ counsellor }) => -counsellor.peopleHelped],
  ['5', ({ counsellor }) => -counsellor.hoursServed],
])

function search(offers: (Service | Package)[], fields: Fields, limit: string) {
  const fitting = offers.map(factsOf).filter(facts => fits(facts, fields))
  const rank = ORDERS.get(fields.order_by) ?? mixed(fitting, fields)
  const found = fitting.sort((a, b) => rank(a) - rank(b))
  const listed = same(fields.is_type, api.Listed.counsellors)
    ? found.filter(facts => facts === found.find(first => first.counsellor === facts.counsellor))
    : found
  const { data, count } = paged(listed, { page: fields.page, limit })
  return { data: data.map(({ offer }) => serviceRow(offer)), count, memberids: data.map(({ member }) => member.id).join(',') }
}

answer(api.searchServices, fields => {
  const { data: lists, count, memberids } = search(services(), fields, fields.num)
  return { response_data: { lists, count }, memberids, subscribe_ids: lists.map(({ id }) => id).join() }
})
answer(api.searchPackages, fields => search(packages(), fields, fields.limit || fields.num))

const categories = (rows: api.Category[]) => rows.map(({ id, title }) => ({ id, title }))

const classesBelow = (pid: string) =>
  categories(Number(pid) ? (SERVICE_CLASSES.find(({ id }) => same(id, pid))?.concerns ?? []) : SERVICE_CLASSES)

/** Whether the classes of cases are asked for, which are the same as those of articles. */
const isOfCases = ({ pid, type }: Record<'pid' | 'type', string>) => pid === '1' && type === '0'

answer(api.serviceClasses, ({ pid, type, num }) => ({
  response_data: { lists: (isOfCases({ pid, type }) ? ARTICLE_CLASSES : classesBelow(pid)).slice(0, Number(num) || undefined) },
  ddd: '您当前等级的建议价格为',
}))
answer(api.subclasses, ({ pid }) => ({ response_data: { lists: classesBelow(pid) } }))

const COLOURS = [
  { color: '#fff1e4', font: '#a8500a' },
  { color: '#ffeef1', font: '#ad3552' },
  { color: '#e9f7ee', font: '#1f7046' },
  { color: '#ebf2ff', font: '#3f6cbd' },
  { color: '#e6f6f7', font: '#176b74' },
  { color: '#f2eeff', font: '#7459bd' },
]

const isOffered = ({ id }: { id: number }) => services().some(({ concernIds }) => concernIds.includes(id))

answer(api.classGroups, () => ({
  response_data: {
    lists: SERVICE_CLASSES.map(({ title, concerns }, index) => ({
      title,
      lists: concerns.filter(isOffered),
      ...cycle(COLOURS, index),
    })),
  },
}))
answer(api.packageClasses, () => ({ response_data: { lists: PACKAGE_CLASSES } }))
answer(api.priceRanges, () => ({ data: categories(PRICE_RANGES) }))

/** In fen; an upper limit of 0 is none. */
answer(api.startingPrices, () => ({
  response_data: {
    lists: [
      { id: 1, range_name: '200以下', lower_limit: 0, upper_limit: 20_000 },
      { id: 2, range_name: '200-500', lower_limit: 20_000, upper_limit: 50_000 },
      { id: 3, range_name: '500-1000', lower_limit: 50_000, upper_limit: 100_000 },
      { id: 4, range_name: '1000以上', lower_limit: 100_000, upper_limit: 0 },
    ],
  },
}))
