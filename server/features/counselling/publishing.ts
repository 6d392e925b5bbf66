import { toFen } from '@/core/money'
import * as api from '@/features/counselling/publishing/api'
import { DepositKind } from '@/features/money/deposits/api'
import { same } from '@/platform/basics'
import { readJson } from '@/platform/routes'
import { forMembers, Refusal, refuse, type Sent } from '@server/frame'
import { examples } from '@server/routeList'
import { cover } from '@server/samples/addresses'
import type { Member } from '@server/world/account/members'
import {
  allPackages,
  allServices,
  classOfConcern,
  concernTitle,
  counsellorById,
  hoverTypeOf,
  Mode,
  NO_DISCOUNT,
  PACKAGE_CLASSES,
  readingOffers,
  type Service,
  serviceTypeOf,
  unitText,
} from '@server/world/counselling/counsellors'
import { discountFrom, discountModes, discountRecord } from '@server/world/counselling/discounts'
import { placeByIds } from '@server/world/kit/regions'
import { isDeleted, type Shelved } from '@server/world/counselling/shelf'
import { isAmount } from '@server/world/money/amounts'
import { due } from '@server/world/money/deposits'
import { earn } from '@server/world/points/tasks'
import { daysAgo, nextId } from '@server/world/state'
import { labelsOf } from './labels'

const DURATIONS = [
  { value: 1, minutes: 60 },
  { value: 2, minutes: 35 },
]

function whyNot(member: Member, { title, price }: { title: string; price: number }, deposit: number = DepositKind.online) {
  const code = deposit === DepositKind.online ? api.DepositRefusal.online : api.DepositRefusal.inPerson
  if (!counsellorById(member.id)) return refuse('请先完成咨询师认证')
  if (due(member, deposit) > 0) return refuse('请先交纳咨询保证金', code)
  if (!title.trim()) return refuse('标题不能为空')
  if (!isAmount(price, 0)) return refuse('价格不正确')
}

interface Owned extends Shelved {
  id: number
  counsellorId: number
  published: number
}

const ownIn = <Row extends Owned>(rows: Row[], member: Member, id: string) =>
  rows.find(row => same(row.id, id) && row.counsellorId === member.id && !isDeleted(row))

/** Changes the member's own record with this id; without an id it adds one, which earns points. */
function save<Row extends Owned>(rows: Row[], member: Member, id: string, make: (before?: Row) => Omit<Row, keyof Owned>) {
  if (!id) {
    rows.push({ ...make(), id: nextId(), counsellorId: member.id, published: daysAgo(0) } as Row)
    return { integral: earn(member, 'offer') }
  }
  const before = ownIn(rows, member, id)
  if (!before) return refuse('只能修改自己发布的内容')
  Object.assign(before, make(before))
  return { integral: 0 }
}

forMembers(api.serviceChoices, () => ({
  list: discountModes(true),
  num: DURATIONS.map(duration => ({ value: duration.value, text: unitText(duration) })),
}))
forMembers(api.packageChoices, () => ({ list: discountModes(false) }))

forMembers(api.ownService, ({ id }, member) => {
  const service = ownIn(allServices(), member, id)
  if (!service) return refuse('咨询不存在')
  return {
    response_data: {
      id: service.id,
      type: serviceTypeOf(service),
      title: service.title,
      price: service.price,
      c_class_id: [...new Set(service.concernIds.map(classOfConcern))].join(),
      hover_type: hoverTypeOf(service),
      hover_txt: unitText(service),
      ...discountRecord(service.discount),
    },
  }
})

/** The form knows only classes: within those that stay chosen, a service keeps its concerns. */
const concernsIn = (classIds: number[], before?: Service) =>
  classIds.flatMap(classId => {
    const kept = before?.concernIds.filter(id => classOfConcern(id) === classId)
    return kept?.length ? kept : [classId]
  })

function unitOf(hover_type: string, before?: Service) {
  if (before && (before.mode === Mode.inPerson || same(hoverTypeOf(before), hover_type))) return before
  const { minutes } = DURATIONS.find(({ value }) => same(value, hover_type)) ?? DURATIONS[0]!
  return { minutes, mode: minutes === 60 ? Mode.booked : Mode.atOnce }
}

/** Only a discount whose `istime` is 1 runs between two dates: otherwise they are dropped. */
const discountOf = (fields: Sent<api.ServiceFields>) =>
  discountFrom({ ...fields, ...(fields.istime !== '1' && { coupon_stime: '', coupon_etime: '' }) }, Number(fields.price))

forMembers(api.publishService, (fields, member) => {
  const offer = { title: fields.title, price: Number(fields.price) }
  const classIds = [...new Set(fields.c_class_id.split(',').map(Number))]
  const labels = labelsOf(member).length
  const discount = discountOf(fields)
  const refusal = whyNot(member, offer)
  if (refusal) return refusal
  if (!classIds.every(concernTitle)) return refuse('请先选择咨询分类')
  if (labels && classIds.length > labels) return refuse('咨询分类超过了标签数量')
  if (discount instanceof Refusal) return discount

  const saved = save(allServices(), member, fields.id, before => {
    const { minutes, mode } = unitOf(fields.hover_type, before)
    const unchanged = before ?? {
      summary: '',
      picture: cover(classIds[0]!, 'service', concernTitle(classIds[0]!)),
      sold: 0,
      ownTimes: [],
    }
    const classes = { classId: classOfConcern(classIds[0]!), concernIds: concernsIn(classIds, before) }
    return { ...unchanged, ...offer, ...classes, minutes, mode, discount }
  })
  if (saved instanceof Refusal) return saved
  return { intdata: saved.integral ? { code: 1, title: `发布咨询，积分+${saved.integral}` } : { code: 0 } }
})

forMembers(api.publishPackage, (fields, member) => {
  const offer = { title: fields.title, price: Number(fields.price), summary: fields.info, classId: Number(fields.class_id) }
  const sessions = Number(fields.ready_second) / 3600
  const discount = discountFrom(fields, offer.price)
  const refusal = whyNot(member, offer)
  if (refusal) return refusal
  if (!PACKAGE_CLASSES.some(({ id }) => id === offer.classId)) return refuse('套餐分类不存在')
  if (!Number.isInteger(sessions) || sessions < 3 || sessions > 30) return refuse('次数不正确')
  if (discount instanceof Refusal) return discount
  return save(allPackages(), member, fields.id, before => ({
    ...(before ?? { picture: cover(offer.classId, 'service'), sold: 0, minutes: 60 }),
    ...offer,
    sessions,
    discount,
  }))
})

forMembers(api.publishReading, ({ id, title, price }, member) => {
  const offer = { title, price: toFen(price) }
  return whyNot(member, offer) ?? save(readingOffers(), member, id, () => offer)
})

function studioFrom({ mobile, address, a_province_id, a_city_id, a_area_id }: Sent<api.ReleaseFields>) {
  const place = placeByIds(a_province_id, a_city_id, a_area_id)
  return { mobile, address, province: place.province_name, city: place.city_name, cityId: place.city_id, area: place.area_name }
}

function timesFrom(time_range: string) {
  const days = readJson<Service['ownTimes']>(time_range)
  return Array.isArray(days) ? days.filter(one => typeof one?.day === 'string' && Array.isArray(one.time)) : []
}

forMembers(api.releaseService, (fields, member) => {
  const inPerson = fields.type === '2'
  const offer = { title: fields.title, price: Number(fields.price), summary: fields.description, picture: fields.thumb }
  const concernId = Number(fields.c_class_id)
  const refusal = whyNot(member, offer, inPerson ? DepositKind.inStore : DepositKind.online)
  if (refusal) return refusal
  if (!concernTitle(concernId)) return refuse('咨询分类不存在')

  const saved = save(allServices(), member, fields.id, before => ({
    ...(before ?? { sold: 0 }),
    ...offer,
    classId: classOfConcern(concernId),
    concernIds: [concernId],
    minutes: 60,
    mode: inPerson ? Mode.inPerson : fields.advisory_type === '1' ? Mode.atOnce : Mode.booked,
    studio: inPerson ? studioFrom(fields) : undefined,
    ownTimes: timesFrom(fields.time_range),
    discount: NO_DISCOUNT,
  }))
  if (saved instanceof Refusal) return saved
})

examples({
  '/pages/new_counsel/release/index': { query: { types: 1 }, as: '13800000002' },
  '/pages/counsel/releaseCounsel/index': { query: { project_type: 4 }, as: '13800000003' },
})
