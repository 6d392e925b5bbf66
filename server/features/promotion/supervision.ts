import { toCny } from '@/core/money'
import * as api from '@/features/promotion/supervision/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { slide } from '@server/samples/addresses'
import { goneFor, isShown } from '@server/world/account/blocks'
import { memberById, memberByMobile } from '@server/world/account/members'
import { mentions } from '@server/world/keywords'
import { createOrder, paySeller, settleWithoutMoney } from '@server/world/orders/orders'
import { momentText } from '@server/world/orders/rows'
import * as world from '@server/world/promotion/supervision'
import { SEEDS_FROM } from '@server/world/state'

const GROUP = { open_id: SEEDS_FROM.promotion }
examples({
  '/pages/min/Du/Supervision': { query: GROUP, visitors: true },
  '/pages/min/Du/dlist/dlist': { query: { istype: 15 }, visitors: true },
  '/pages/min/Du/userxu/userxu': { query: GROUP, as: '13800000003' },
})

const NO_GROUP = refuse('督导不存在')
const NO_PLACE = refuse('报课记录不存在')
const UNKNOWN_PHONE = refuse('该手机号尚未注册，请先邀请对方注册')

const WHAT_HAPPENS = slide(2, '带着个案来', '听同行怎么想，看督导师怎么做')
const RULES = `1. 每期12人，每周一次，每次两小时，共四次。
2. 督导师带领，每人至少报告一个个案。个案须隐去来访者的真实信息。
3. 开课前可以取消，上课前可以改签到同类的其他期次。
4. 上课后，可免费复训一次基础课和一次高阶课。`

answer(api.supervisionGroup, ({ id }, viewer) => {
  const group = world.supervisionGroup(id)
  const places = group ? world.placesIn(group) : []
  const have = places.some(({ detail }) => detail.attendee === viewer?.id)
  if (!group || !(have || isShown(group.organiserId))) return goneFor(viewer, NO_GROUP, group?.organiserId)
  const organiser = memberById(group.organiserId)!
  const topics = world.topicsFor(group, viewer)
  return {
    data: {
      topimg: group.picture,
      status: world.isClosed(group) ? 2 : 1,
      countdown: group.closes,
      opentime: group.starts,
      ...(group.kind === world.GroupKind.practice && { image: '1', images: [WHAT_HAPPENS] }),
      have: Number(have),
      head_img: organiser.head_img,
      title: group.title,
      name: `督导师：${organiser.nickname}`,
      price: group.price,
      original_price: group.listPrice,
      radio: Math.round((places.length / group.seats) * 100),
      info: RULES,
      ...(topics.length && { record: topics }),
      share: { title: `${group.title}，一起拼课更划算`, img: group.picture },
      type: group.kind,
    },
  }
})

// Anybody may see who takes part. Who has come, and whom to write to, is their organiser's business.
answer(api.groupEnrolments, ({ sid, ...paging }, viewer) => {
  const group = world.supervisionGroup(sid)
  if (!group) return NO_GROUP
  const isOrganiser = viewer?.id === group.organiserId
  const order_status = world.hasStarted(group) ? 3 : 2
  const shown = world.placesIn(group).filter(({ detail }) => isOrganiser || isShown(detail.attendee))
  const { count, data } = paged(shown, paging)
  return {
    count,
    data: data.map(({ id, paidAt, detail: { attendee, attended } }) => {
      const { head_img, nickname } = memberById(attendee)!
      const forOrganiser = { id, member_id: attendee, istrue: attended ? 2 : 1, order_status }
      return { head_img, nickname, pay_time: momentText(paidAt), ...(isOrganiser && forOrganiser) }
    }),
  }
})

forMembers(api.markAttended, ({ id }, member) => {
  const place = world
    .supervisionGroups()
    .flatMap(world.placesIn)
    .find(one => same(one.id, id))
  if (place?.detail.group.organiserId !== member.id) return NO_PLACE
  if (!world.hasStarted(place.detail.group)) return refuse('督导尚未开课')
  if (place.detail.attended) return
  place.detail.attended = true
  world.tellAttendee(place.detail, title => `您已完成${title}的上课登记。`)
  paySeller(place, member, { title: '个案督导收益' })
})

forMembers(api.recipientChoices, ({ id, mobile }) => {
  const [group, recipient] = [world.supervisionGroup(id), memberByMobile(mobile)]
  if (!group) return NO_GROUP
  return recipient ? { data: world.topicsFor(group, recipient) } : UNKNOWN_PHONE
})

forMembers(api.orderPlace, ({ sid, from_id, mobile, log_id }, buyer) => {
  const group = world.supervisionGroup(sid)
  if (!group) return NO_GROUP
  const attendee = mobile ? memberByMobile(mobile) : buyer
  if (!attendee) return UNKNOWN_PHONE
  if (mobile && attendee === buyer) return refuse('不能赠送给自己')
  const referrer = same(from_id, buyer.id) ? undefined : memberById(from_id)?.id
  const detail = { group, attendee: attendee.id, topicId: Number(log_id) || undefined, referrer }
  const obstacle = world.whyUnsold(detail)
  if (obstacle) return refuse(obstacle)
  const fen = mobile ? group.listPrice : group.price
  const order = createOrder(world.supervision, buyer, { title: mobile ? '赠送个案督导' : '个案督导', fen, detail })
  return { sn: order.sn, price: order.fen }
})

answer(api.groupKinds, () => ({
  data: [{ name: '全部', type: 0 }, ...Object.entries(world.GROUP_KINDS).map(([type, name]) => ({ name, type }))],
}))

const rowOf = ({ id, kind, title, picture, price, starts }: world.SupervisionGroup) => ({
  id,
  thumb: picture,
  type: kind,
  type_name: world.GROUP_KINDS[kind],
  title,
  price: toCny(price),
  opentime: starts,
})

const MyState = { enrolled: 1, running: 2, toCome: 3, attended: 4 }

answer(api.allGroups, ({ keywords, type, ...paging }, viewer) => {
  const own = viewer ? world.placesOf(viewer).map(({ detail }) => detail.group) : []
  const found = world
    .supervisionGroups()
    .filter(group => !world.isClosed(group) && (!Number(type) || same(type, group.kind)))
    .filter(group => isShown(group.organiserId) || own.includes(group))
    .filter(({ title, organiserId }) => mentions(keywords, title, memberById(organiserId)!.nickname))
  const { count, data } = paged(found, paging)
  return { count, data: data.map(group => ({ ...rowOf(group), ...(own.includes(group) && { status: MyState.enrolled }) })) }
})

forMembers(api.myGroups, (fields, member) => {
  const own = world
    .supervisionGroups()
    .filter(group => group.organiserId === member.id)
    .map(group => ({ group, status: world.hasStarted(group) ? MyState.running : MyState.toCome }))
  const attending = world
    .placesOf(member)
    .map(({ detail: { group, attended } }) => ({ group, status: attended ? MyState.attended : MyState.enrolled }))
  const { count, data } = paged([...own, ...attending], fields)
  return { count, data: data.map(({ group, status }) => ({ ...rowOf(group), status })) }
})

forMembers(api.transferPlace, ({ id, new_id, fxtype }, member) => {
  const place = world.placesOf(member).find(one => same(one.id, id))
  const group = world.supervisionGroup(new_id)
  if (!place) return NO_PLACE
  if (!group) return NO_GROUP
  const kind = Number(fxtype)
  if (kind) {
    if (!world.mayRepeat(place, kind) || group.kind !== kind) return refuse('该复训机会已使用')
    const detail = { group, attendee: member.id, repeats: place.id }
    return settleWithoutMoney(createOrder(world.supervision, member, { title: '个案督导复训', fen: 0, detail }))
  }
  const obstacle = world.whyUnmovable(place, group)
  if (obstacle) return refuse(obstacle)
  world.tellOrganiser(place.detail.group, member.id, '已改签，离开了')
  world.tellOrganiser(group, member.id, '改签到了')
  Object.assign(place.detail, { group, late: place.detail.late || world.hasStarted(place.detail.group) })
})
