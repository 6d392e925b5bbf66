/** What is left of a show: its figures, who was there, and its recording. */
import type { Endpoint } from '@/core/endpoints'
import { formatPrice, toFen } from '@/core/money'
import { formatSeconds, formatTime } from '@/core/time'
import { myLives } from '@/features/kit/liveEntry/api'
import * as records from '@/features/live/records/api'
import * as api from '@/features/live/roomNews/api'
import { same } from '@/platform/basics'
import { csvFile } from '@server/csv'
import { answer, answerDirect, forMembers, notLoggedIn, paged, refuse, type Result, type Sent } from '@server/frame'
import { examples } from '@server/routeList'
import { isShown } from '@server/world/account/blocks'
import { type Member, memberById } from '@server/world/account/members'
import { roomByNumber, roomOf, roomOnAir, type Visit } from '@server/world/live/lives'
import * as recordings from '@server/world/live/recordings'
import { NO_ROOM, ONLY_THE_ANCHOR } from '@server/world/live/talk'
import { awaitsFor } from '@server/world/calls/meetings'
import { isAmount } from '@server/world/money/amounts'
import { daysAgo, nextId, state } from '@server/world/state'

const { PlaybackAccess } = api
const { EntryWay } = records
type PastShow = recordings.PastShow

const ANCHOR = { as: '13800000003' }
const SHOW = { id: 21, type: 2, member_id: 3 }
examples({
  '/pages/live_broadcast/LiveNews/LiveNews': { query: { roomId: 'LiveRoom10000003', member_id: 3 }, visitors: true },
  '/pages/live_broadcast/LiveNews/New-items': { query: SHOW, visitors: true },
  '/pages/live_broadcast/LiveNews/watch-item': { query: { record_id: 521, type: 2 }, ...ANCHOR },
  '/pages/live_broadcast/LiveNews/sign-item': { query: { record_id: 21 }, ...ANCHOR },
  '/pages/live_broadcast/LiveNews/a-item': { query: { record_id: 21, type: 2 }, ...ANCHOR },
  '/pages/live_broadcast/LiveNews/playback': { query: { ...SHOW, id: 521, roomtype: 0 }, visitors: true },
  '/pages/live_broadcast/LiveNews/playback-item': {
    query: { video_url: '/sample/video/1.webm', id: 525, type: 1, roomtype: 7 },
    visitors: true,
  },
  '/pages/live_broadcast/Shutdown-feedback/Shutdown-feedback': {
    query: {
      info: {
        roomnumber: 'LiveRoom10000003',
        record_id: 21,
        duration: '1小时45分',
        looknum: 127,
        onlinenum: 49,
        commentnum: 86,
        fanslooknum: 61,
        fansnew: 12,
        praisenum: 667,
      },
    },
    ...ANCHOR,
  },
})

const NO_SHOW = refuse('直播记录不存在')
const minuteOf = (time: number | undefined) => formatTime(time, 'YYYY-MM-DD HH:MM').replace('  ', ' ')
const { kindOf } = recordings

function accessOf({ recording }: PastShow) {
  if (recording.password) return PlaybackAccess.password
  return recording.fen ? PlaybackAccess.paid : PlaybackAccess.free
}

answer(api.pastLives, (fields, member) => {
  const room = roomOf(fields.member_id) ?? roomByNumber(fields.roomnumber)
  if (!room) return memberById(fields.member_id) ? paged([], fields) : NO_ROOM
  const shows = recordings
    .pastShows()
    .filter(
      show =>
        recordings.anchorOf(show) === room.anchorId &&
        ((!show.recording.hidden && isShown(room.anchorId)) || recordings.isOwnedBy(show, member)),
    )
  const rows = shows.map((show): api.LiveHistoryRecord => ({
    log_id: show.id,
    type: kindOf(show),
    item_id: show.recording.id,
    member_id: room.anchorId,
    dates: formatTime(show.begunAt),
    roomname: `${nameOf(room.anchorId)}的直播间`,
    title: show.title,
    times: `${minuteOf(show.begunAt)} 至 ${formatTime(show.endedAt, 'HH:MM')}`,
    is_playback: 1,
    status: show.recording.hidden ? 2 : 1,
    playback_type: accessOf(show),
    playback_price: show.recording.fen,
    is_buy: Number(recordings.isOwnedBy(show, member)),
    is_look: Number(recordings.isOpenTo(show, member)),
    roomtype: show.roomtype,
  }))
  return paged(rows, fields)
})

forMembers(myLives, (fields, member) => {
  const shows = recordings.pastShows().filter(show => recordings.isOpenTo(show, member))
  const { count, data } = paged(shows, fields)
  return {
    count,
    data: data.map(show => ({
      item_id: show.recording.id,
      type: kindOf(show),
      member_id: recordings.anchorOf(show),
      roomtype: show.roomtype,
      head_img: memberById(recordings.anchorOf(show))!.head_img,
      title: show.title,
      dates: minuteOf(show.begunAt),
      name: nameOf(recordings.anchorOf(show)),
      is_playback: Number(!recordings.whyUnwatchable(show, member, '')),
    })),
  }
})

/** Answers only the anchor of the past show that the field `named` tells. */
const forItsAnchor = <Fields extends object, Payload>(
  to: Endpoint<Fields, Payload>,
  named: keyof NoInfer<Fields>,
  run: (show: PastShow, fields: Sent<NoInfer<Fields>>) => Result<NoInfer<Payload>>,
) =>
  forMembers(to, (fields, member) => {
    const show = recordings.pastShow((fields as Record<keyof Fields, string>)[named])
    if (!show) return NO_SHOW
    return recordings.isHostOf(show, member) ? run(show, fields) : ONLY_THE_ANCHOR
  })

forItsAnchor(api.setPlaybackStatus, 'log_id', ({ recording }, { status }) => {
  if (status !== '1' && status !== '2') return refuse('状态不正确')
  recording.hidden = status === '2'
})

forItsAnchor(api.setPlaybackAccess, 'log_id', ({ recording }, { type, price, password }) => {
  const terms = { fen: 0, password: '' }
  if (same(type, PlaybackAccess.password)) {
    if (!/^\d{6}$/.test(password)) return refuse('密码必须为6位数字')
    terms.password = password
  } else if (same(type, PlaybackAccess.paid)) {
    terms.fen = toFen(price)
    if (!isAmount(terms.fen)) return refuse('价格不正确')
  }
  Object.assign(recording, terms)
})

forMembers(api.orderPlayback, ({ log_id }, member) => {
  const show = recordings.pastShow(log_id)
  if (!show) return NO_SHOW
  const order = recordings.orderRecording(show, member)
  return typeof order === 'string' ? refuse(order) : { response_data: { sn: order.sn, price: order.fen } }
})

answer(api.runningLive, ({ member_id }, member) => {
  const room = roomOnAir(member_id) ?? roomOf(member_id)
  if (!room) return NO_ROOM
  const { number, title, anchorId, show, liveId } = room
  return {
    data: {
      title: show?.title || title,
      type: liveId ? api.LiveSource.browser : api.LiveSource[show?.kind ?? 'pushed'],
      is_live: show ? 2 : 1,
      groupid: number,
      roomnumber: number,
      appointment_id: liveId ?? 0,
      record_id: show?.id,
      waits: show && member?.id === anchorId ? awaitsFor(room) : undefined,
      user_id: anchorId,
      member_id: anchorId,
    },
  }
})

answer(api.playbackVideos, ({ item_id, password, ...fields }, member) => {
  const show = recordings.pastShow(item_id)
  if (!show) return refuse('回放不存在')
  const reason = recordings.whyUnwatchable(show, member, password)
  if (reason) return refuse(reason)
  const { id, videos } = show.recording
  return paged(
    videos.map(video_url => ({ video_url, item_id: id, type: kindOf(show) })),
    fields,
  )
})

forMembers(api.beginViewing, ({ item_id }, { id: memberId }) => {
  const show = recordings.pastShow(item_id)
  if (!show) return NO_SHOW
  const viewing = { id: nextId(), memberId, cameAt: daysAgo(0) }
  show.recording.viewings.push(viewing)
  return { data: { id: viewing.id } }
})

forMembers(api.endViewing, ({ id }, member) => {
  const own = recordings
    .pastShows()
    .flatMap(({ recording }) => recording.viewings)
    .find(viewing => same(viewing.id, id) && viewing.memberId === member.id)
  if (own) own.leftAt = daysAgo(0)
})

answer(records.showStatistics, ({ log_id }, member) => {
  const show = recordings.pastShow(log_id)
  if (!show || !recordings.isOpenTo(show, member)) return NO_SHOW
  const { title, begunAt, endedAt = begunAt, figures, recording } = show
  return {
    data: {
      title,
      timelength: formatSeconds(endedAt - begunAt),
      visitors: figures.visitors,
      look: figures.mostOnline,
      praise: figures.likes,
      item_id: recording.id,
      type: kindOf(show),
    },
  }
})

const nameOf = (memberId: number) => memberById(memberId)!.nickname

forItsAnchor(records.showVisitors, 'item_id', (show, fields) => {
  const row = (type: number, memberId: number, cameAt: number, leftAt = daysAgo(0)): records.LiveVisitorRecord => ({
    nickname: nameOf(memberId),
    type,
    addtime: minuteOf(cameAt),
    leavetime: minuteOf(leftAt),
    shi: formatSeconds(Math.max(0, leftAt - cameAt)),
  })
  const live = [...show.visits]
    .filter(([, { signedInAt }]) => signedInAt)
    .map(([memberId, { signedInAt, leftAt }]) => row(kindOf(show) === 1 ? 1 : 3, memberId, signedInAt!, leftAt))
  const later = show.recording.viewings.map(({ memberId, cameAt, leftAt }) =>
    row(kindOf(show) === 1 ? 2 : 4, memberId, cameAt, leftAt),
  )
  return paged([...later.reverse(), ...live], fields)
})

/** Whoever got into the show, in their order. */
const signInsOf = (show: PastShow) =>
  [...show.visits].filter((one): one is [number, Visit & { signedInAt: number }] => !!one[1].signedInAt).map(signInOf)

function signInOf([memberId, { signedInAt, paid, fen }]: [number, Visit & { signedInAt: number }]): records.LiveSignInRecord {
  const { nickname, name } = memberById(memberId)!
  const way = !paid ? EntryWay.free : fen ? EntryWay.paid : EntryWay.ticket
  return { nickname, name, is_have: way, price: fen ? formatPrice(fen) : '', addtime: minuteOf(signedInAt) }
}

answer(records.showSignIns, (fields, member) => {
  const show = recordings.pastShow(fields.record_id)
  if (!show) return NO_SHOW
  const rows = signInsOf(show)
  return recordings.isHostOf(show, member) ? paged(rows, fields) : { count: rows.length, data: [] }
})

const WAYS = { [EntryWay.free]: '免费', [EntryWay.paid]: '付费', [EntryWay.ticket]: '门票' }

function exportSignIns(recordId: string | undefined, member: Member | undefined) {
  const show = recordings.pastShow(recordId)
  if (!member) return notLoggedIn('live')
  if (!show) return NO_SHOW
  if (!recordings.isHostOf(show, member)) return ONLY_THE_ANCHOR
  const rows = signInsOf(show).map(({ nickname, name, is_have, price, addtime }) => [
    nickname,
    name,
    WAYS[is_have as keyof typeof WAYS],
    price,
    addtime,
  ])
  return csvFile(['用户名', '姓名', '入场方式', '金额（元）', '签到时间'], ...rows)
}
answerDirect('live', records.SIGN_IN_EXPORT, ({ record_id }, member) => exportSignIns(record_id, member))

forItsAnchor(records.showWinners, 'record_id', (show, fields) => {
  const wins = show.wins.map(({ memberId, coins, at }) => ({
    nickname: nameOf(memberId),
    win_time: minuteOf(at),
    win_price: coins,
  }))
  return paged(wins, fields)
})

/** What anchors have written about their shows. */
const feedbacks = state<{ showId: string; memberId: number; text: string }[]>(() => [])

forMembers(records.sendShowFeedback, ({ GroupId, record_id, feedback }, member) => {
  if (roomByNumber(GroupId)?.anchorId !== member.id) return ONLY_THE_ANCHOR
  feedbacks().push({ showId: record_id, memberId: member.id, text: feedback })
  return { ErrorInfo: '感谢您的反馈' } as object
})
