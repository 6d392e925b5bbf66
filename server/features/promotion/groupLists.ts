import { toCny } from '@/core/money'
import * as api from '@/features/promotion/groupLists/api'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { type Member, memberById } from '@server/world/account/members'
import { type CourseGroup, courseGroups, leaveGroup } from '@server/world/courses/courseOrders'
import { scheduleOf } from '@server/world/courses/studies'
import { changed, everPaidOrdersOf, type Order, refund, WALLET } from '@server/world/orders/orders'
import { momentText } from '@server/world/orders/rows'
import * as supervisions from '@server/world/promotion/supervision'

examples({ '/pages/min/poster/DiscountZone/it-hd': {} })

const GroupState = { open: 1, full: 2, expired: 3, studied: 4 }
const groupsOf = (member: Member) => courseGroups().filter(group => group.members.includes(member.id))

function groupRow({ id, course, size, expires, state, members }: CourseGroup, viewer: Member): api.GroupRow {
  return {
    id,
    group_id: id,
    project_id: course.id,
    project_type: course.kind,
    title: course.title,
    cover_thumb: course.picture,
    status: state === 'full' && scheduleOf(viewer.id, course) ? GroupState.studied : GroupState[state],
    over: size - members.length,
    expiration: expires,
    head_img: members.map(member_id => ({ member_id, head_img: memberById(member_id)?.head_img })),
  }
}

forMembers(api.courseGroups, ({ status, ...paging }, member) => {
  const wanted = groupsOf(member).filter(({ state }) => !Number(status) || same(GroupState[state], status))
  const newestFirst = wanted.sort((a, b) => b.expires - a.expires)
  const { count, data } = paged(newestFirst, paging)
  return { count, data: data.map(group => groupRow(group, member)) }
})

forMembers(api.leaveCourseGroup, ({ id }, member) => {
  const group = groupsOf(member).find(one => same(one.id, id))
  if (!group) return refuse('拼团不存在或已取消')
  if (group.state !== 'open') return refuse('该拼团已结束，不能取消')
  leaveGroup(group, member)
})

const PlaceState = { enrolled: 1, attended: 2, refunded: 3 }

/** Also those that were cancelled. The newest first. */
const placesOf = (member: Member) =>
  everPaidOrdersOf(supervisions.supervision).filter(({ detail }) => detail.attendee === member.id)

const stateOf = ({ status, detail }: supervisions.SupervisionPlace) =>
  status === 'refunded' ? PlaceState.refunded : detail.attended ? PlaceState.attended : PlaceState.enrolled

function placeRow(place: supervisions.SupervisionPlace): api.GroupRow {
  const { group, attendee, attended } = place.detail
  const spent = (kind: number) => Number(!supervisions.mayRepeat(place, kind))
  const giver = place.member === attendee ? undefined : memberById(place.member)
  return {
    id: place.id,
    sid: group.id,
    opentime: group.starts,
    type: group.kind,
    type_name: supervisions.GROUP_KINDS[group.kind],
    title: group.title,
    thumb: group.picture,
    status: stateOf(place),
    price: toCny(place.fen),
    pay_time: momentText(place.paidAt!),
    give_member_id: giver?.id ?? 0,
    give_member_name: giver?.nickname,
    fuxun: Number(!!supervisions.whyNotCancel(place)),
    fuxun1: spent(supervisions.GroupKind.basic),
    fuxun2: spent(supervisions.GroupKind.advanced),
    istrue: attended && place.status === 'paid' ? 2 : 1,
    sx: 1,
    member_id: group.organiserId,
  }
}

forMembers(api.supervisionPlaces, ({ status, ...paging }, member) => {
  const { count, data } = paged(
    placesOf(member).filter(place => !Number(status) || same(stateOf(place), status)),
    paging,
  )
  return { count, data: data.map(placeRow) }
})

forMembers(api.cancelSupervision, ({ id }, member) => {
  const place = placesOf(member).find(one => same(one.id, id))
  if (!place || stateOf(place) === PlaceState.refunded) return refuse('报课记录不存在或已取消')
  const { group } = place.detail
  const obstacle = supervisions.whyNotCancel(place)
  if (obstacle) return refuse(obstacle)
  refund(place as Order)
  // Only whoever has given it away is told.
  changed(place as Order, { buyer: `${member.nickname}取消了您赠送的督导名额“${group.title}”，费用已退回。`, page: WALLET })
})
