import { formatTime } from '@/core/time'
import * as api from '@/features/promotion/adverts/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, Refusal, refuse, type Sent } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import { type Member, memberById } from '@server/world/account/members'
import { courseOrder } from '@server/world/courses/courseOrders'
import { courses } from '@server/world/courses/courses'
import { courseRow } from '@server/world/courses/rows'
import { createOrder, nobody, type OrderKind, paidOrdersOf } from '@server/world/orders/orders'
import * as world from '@server/world/promotion/adverts'
import { daysAgo, nextId } from '@server/world/state'

const LIST = '/pages/Advertisingplacement/Advertisingplacement'
const TEACHER = '13800000003'
examples({ [LIST]: { as: TEACHER }, '/pages/Advertisingplacement/Addadvertisement/Addadvertisement': { as: TEACHER } })

const MOST = 90_000
const NO_ADVERT = refuse('推广不存在')

answer(api.advertKinds, ({ area }) => ({
  list: (world.KINDS[area] ?? []).map(({ title, type, placeholder }) => ({ title, type, placeholder })),
}))

function priced({ area, type, num }: Pick<Sent<api.AdvertForm>, 'area' | 'type' | 'num'>) {
  const kind = world.kindOf(area, type)
  const count = Number(num)
  if (!kind) return refuse('推广方式不存在')
  return Number.isInteger(count) && count >= 1 && count <= MOST ? kind.price * count : refuse(`购买数量须在1到${MOST}之间`)
}
answer(api.advertPrice, fields => {
  const price = priced(fields)
  return price instanceof Refusal ? price : { price }
})

const taughtBy = (member: Member) => courses().filter(({ teacherId }) => teacherId === member.id)

forMembers(api.advertisableCourses, (_, member) => ({
  list: taughtBy(member).map(course => {
    const { id, title, cover_thumb, txt, price } = courseRow(course)
    return { id, title, cover_thumb, txt, price }
  }),
}))

/** What the form says, or why it can't be taken. */
function textOf({ info, project_id, img, area }: Sent<api.AdvertForm>, member: Member): world.AdvertText | string {
  const course = taughtBy(member).find(({ id }) => same(id, project_id))
  if (!info.trim()) return '请输入推广描述'
  if (info.length > 80) return '推广描述不能超过80个字'
  if (!img && !same(area, api.PIECES)) return '请上传宣传图片'
  return course ? { course, info, picture: img } : '请选择课程'
}

const advertOrder: OrderKind<Parameters<typeof world.newAdvert>[0]> = {
  paid: ({ detail }) => void world.adverts().unshift(world.newAdvert(detail)),
  concerns: nobody,
}

forMembers(api.buyAdvert, (fields, member) => {
  const fen = priced(fields)
  const text = textOf(fields, member)
  if (typeof text === 'string') return refuse(text)
  if (fen instanceof Refusal) return fen
  const [area, type, num] = [fields.area, fields.type, fields.num].map(Number) as [number, number, number]
  const detail = { ...text, id: nextId(), owner: member.id, area, type, num, fen }
  const { sn } = createOrder(advertOrder, member, { title: '课程推广', fen, detail })
  return { sn, price: fen }
})

const stateOf = (advert: world.Advert) => (world.hasEnded(advert) ? api.AdvertState.ended : api.AdvertState[advert.state])
const soldThrough = ({ id, course }: world.Advert) =>
  paidOrdersOf(courseOrder).filter(({ detail }) => detail.promotion === id && detail.course === course).length

function rowOf(advert: world.Advert): api.AdvertOrderRow {
  const { id, area, type, num, fen, info, picture, course, paidAt, paused, exposures, hits, rejection } = advert
  const left = world.leftOf(advert)
  return {
    id,
    pay_time: formatTime(paidAt, 'YYYY-MM-DD HH:MM'),
    order_status: stateOf(advert),
    is_shelves: paused ? 2 : 1,
    img: picture,
    info,
    area,
    area_title: world.AREAS[area],
    type,
    price: fen,
    num,
    unit: world.kindOf(area, type)!.unit,
    exposure: exposures,
    hits,
    sales: soldThrough(advert),
    over: type === api.Charged.time ? daysAgo(0) + left : left,
    rejection: rejection ?? '',
    project_id: course.id,
  }
}

const ownAdvert = (member: Member, id: string) => world.adverts().find(one => one.owner === member.id && same(one.id, id))

forMembers(api.myAdverts, ({ status, ...paging }, member) => {
  const own = world.adverts().filter(advert => advert.owner === member.id && same(stateOf(advert), status))
  const { count, data } = paged(own, paging)
  return { count, list: data.map(rowOf) }
})

forMembers(api.showAdvert, ({ id, is_shelves }, member) => {
  const advert = ownAdvert(member, id)
  if (!advert) return NO_ADVERT
  if (stateOf(advert) !== api.AdvertState.running) return refuse('该推广已不在展示中')
  world.pause(advert, is_shelves === '2')
})

forMembers(api.withdrawAdvert, ({ id }, member) => {
  const advert = ownAdvert(member, id)
  if (!advert) return NO_ADVERT
  if (advert.state === 'running') return refuse('该推广已审核，不能撤回')
  advert.state = 'draft'
})

forMembers(api.editAdvert, (fields, member) => {
  const advert = ownAdvert(member, fields.id)
  if (!advert) return NO_ADVERT
  if (advert.state !== 'draft') return refuse(advert.state === 'waiting' ? '该推广已提交，正在审核' : '该推广不能修改')
  // What was paid for stays as it is.
  if ((['area', 'type', 'num'] as const).some(name => !same(fields[name], advert[name]))) return refuse('推广方式和数量不可修改')
  const text = textOf(fields, member)
  if (typeof text === 'string') return refuse(text)
  Object.assign(advert, text, { state: 'waiting', rejection: undefined })
})

reviewed<world.Advert>('advert', {
  title: '课程推广',
  page: LIST,
  waiting: () => world.adverts().filter(({ state }) => state === 'waiting'),
  member: ({ owner }) => owner,
  facts: ({ course, info, area, picture, owner }) => ({
    课程: course.title,
    描述: info,
    位置: world.AREAS[area]!,
    讲师: memberById(owner)!.nickname,
    ...(picture && { 宣传图: [picture] }),
  }),
  pass: advert => void Object.assign(advert, { state: 'running', since: daysAgo(0) }),
  reject: (advert, rejection) => void Object.assign(advert, { state: 'draft', rejection }),
})
