import * as api from '@/features/live/tickets/api'
import { formatTime } from '@/core/time'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { banner } from '@server/samples/addresses'
import { memberById } from '@server/world/account/members'
import { scheduledLive, scheduledLives } from '@server/world/live/appointments'
import { roomOf } from '@server/world/live/lives'
import * as world from '@server/world/live/tickets'
import { mentions } from '@server/world/keywords'
import { momentText } from '@server/world/orders/rows'
import { type Order, paidOrdersOf } from '@server/world/orders/orders'
import { holdsTicket, type LiveTicket, liveTicket } from '@server/world/orders/seats'
import { daysAgo, SEEDS_FROM } from '@server/world/state'

const ANCHOR = { as: '13800000003' }
const PACK = SEEDS_FROM.live + 200
const LINK = { from_member_id: 3, ziliaoid: PACK, evu_id: SEEDS_FROM.live + 104 }
examples({
  '/pages/min/chenh/chenh': {},
  '/pages/min/chenh/item': { query: { vote_id: PACK }, ...ANCHOR },
  '/pages/min/chenh/hui-i': { query: LINK, visitors: true },
})

const { TicketStatus } = api
const NO_PACK = refuse('门票不存在')

const lapsing = (pack: world.TicketPack) => ({
  expiration: formatTime(pack.expiresAt),
  status: world.isLapsed(pack) ? TicketStatus.expired : TicketStatus.unused,
})

/** Used by whoever was let into the live. One that was bought admits to the recording too, and never expires. */
function statusOf({ member, detail: { live } }: Order<LiveTicket>, pack: world.TicketPack | undefined) {
  const show = 'kind' in live ? live.show : undefined
  if (show?.visits.get(member)?.letIn) return TicketStatus.used
  return pack && (show?.endedAt || world.isLapsed(pack)) ? TicketStatus.expired : TicketStatus.unused
}

function ticketRow(ticket: Order<LiveTicket>): api.LiveTicketRecord {
  const { id, sn, member, detail } = ticket
  const { live, anchorId, pass } = detail
  const pack = pass && world.ticketPack(pass.pack)
  return {
    id,
    title: live.title,
    number: pass?.number ?? sn,
    info: `主播：${memberById(anchorId)!.nickname}`,
    tjtime: momentText(('show' in live && live.show?.begunAt) || live.at),
    expiration: pack && formatTime(pack.expiresAt),
    status: statusOf(ticket, pack),
    name: memberById(member)!.nickname,
    lecturer_id: anchorId,
    roomnumber: roomOf(anchorId)?.number,
    ...(!pass && { live_id: live.id, live_type: 'kind' in live ? 2 : 1 }),
  }
}

forMembers(api.myLiveTickets, (fields, member) => {
  const own = paidOrdersOf(liveTicket).filter(ticket => ticket.member === member.id)
  const { count, data } = paged(own, fields)
  return { count, data: data.map(ticketRow) }
})

forMembers(api.liveTicketPacks, (fields, member) => {
  const own = world.ticketPacks().filter(({ owner }) => owner === member.id)
  const { count, data } = paged(own, fields)
  return {
    count,
    data: data.map(pack => ({
      id: pack.id,
      title: pack.title,
      num: pack.total,
      over: world.numbersIn(pack).length,
      classtitle: pack.course,
      ...lapsing(pack),
      share: { title: `${member.nickname}送你一张直播门票`, desc: '点击领取，准时来听' },
    })),
  }
})

const ownPack = (id: string, memberId: number) => {
  const pack = world.ticketPack(id)
  return pack?.owner === memberId ? pack : undefined
}

/** By a word of the title, or by the anchor's name or whole phone number. */
forMembers(api.bookingOptions, ({ evu_id, keywords }, member) => {
  if (!ownPack(evu_id, member.id)) return NO_PACK
  const found = scheduledLives().filter(({ room, appointment }) => {
    const { nickname, mobile } = memberById(room.anchorId)!
    return appointment.at > daysAgo(0) && (keywords === mobile || mentions(keywords, appointment.title, nickname))
  })
  return {
    data: found.map(({ room, appointment }) => ({
      appointment_id: appointment.id,
      name: memberById(room.anchorId)!.nickname,
      appointment_title: appointment.title,
      tjtime: momentText(appointment.at),
      is_live: Number(world.admits(member, room, appointment)),
    })),
  }
})

forMembers(api.ticketLog, ({ tid, ...paging }, member) => {
  const pack = ownPack(tid, member.id)
  if (!pack) return NO_PACK
  const { count, data } = paged(world.givenFrom(pack), paging)
  return { count, data: data.map(ticketRow) }
})

answer(api.ticketsToClaim, ({ tid, appointment_id, ...paging }, viewer) => {
  const [pack, live] = [world.ticketPack(tid), scheduledLive(appointment_id)?.appointment]
  if (!pack || !live) return refuse('门票不存在或直播已取消')
  const left = world.numbersIn(pack)
  const holdsOne = holdsTicket(viewer, live)
  // They are all alike: one stands for those that are left.
  const rows = left.slice(0, 1).map(id => ({
    id,
    title: live.title,
    info: `${memberById(pack.owner)!.nickname}赠送，${holdsOne ? '您已有该直播的门票' : `还剩${left.length}张，每人限领一张`}`,
    tjtime: momentText(live.at),
    ...lapsing(pack),
    ...(holdsOne && { status: TicketStatus.used }),
  }))
  return { title: '领取直播门票', thumb: banner(pack.id, live.title, `${momentText(live.at)} 开播`), ...paged(rows, paging) }
})

forMembers(api.claimTicket, ({ tid, appointment_id }, member) => {
  const pack = world.ticketPack(tid)
  if (!pack) return NO_PACK
  const obstacle = world.claim(pack, memberById(pack.owner)!, appointment_id, member)
  return obstacle ? refuse(obstacle) : { msg: '领取成功' }
})
