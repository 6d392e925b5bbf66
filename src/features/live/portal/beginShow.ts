/** An anchor's way on air: what still runs comes first, then the kind of show is chosen; the rest stands on the room's own page. */
import { reactive } from 'vue'
import { quietly, reasonOf, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { currentMember, signedIn } from '@/core/session'
import { throttle } from '@/core/taps'
import { permittedOnAndroid } from '@/features/kit/permissions/permitted'
import { LiveSource, type MemberLiveStatus } from '@/features/live/roomNews/api'
import { roomIdOf, runningShow } from '@/features/live/roomNews/shows'
import { closeInteractiveShow, closePushedShow } from '@/features/live/show/api'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { agrees, modal, toast, withLoading } from '@/platform/feedback'
import { im } from '@/platform/im'
import { pages } from '@/platform/pages'
import {
  type AnchorRoomInfo,
  type LiveStartOption,
  ownInteractiveRoom,
  ownPushedRoom,
  RoomInfoCode,
  type TrtcRoomRecord,
} from './api'

const NORMAL_LIVE = 1
/** Values above it are the kinds of a group of rooms. */
const LAST_OWN_KIND = 100
const FROM_BELOW = { anim: 'slide-in-bottom' } as const

type Running = Pick<MemberLiveStatus, 'type' | 'title' | 'roomnumber' | 'groupid' | 'record_id'>

const openPushersPage = ({ roomnumber, definition, flowNumber, roombg }: AnchorRoomInfo, kind = {}) =>
  pages.open(
    '/pages/live_broadcast/livePusher/livePusher',
    { roomId: roomnumber, definition, flowNumber, ...kind, backcloth: roombg },
    FROM_BELOW,
  )

const openAnchorsPage = (record: TrtcRoomRecord, kind = {}) =>
  pages.open(
    '/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom',
    { type: 3, roomId: record.groupid, data: record, ...kind },
    FROM_BELOW,
  )

/** Ends it, whatever page sends it. True, or the anchor has been told why not. */
async function end(live: Running) {
  const GroupId = String(roomIdOf(live))
  if (!same(live.type, LiveSource.pushed)) return succeeded(await closeInteractiveShow({ roomnumber: GroupId, visitors: 0 }))
  // Its answer says nothing.
  await closePushedShow({ GroupId, record_id: live.record_id ?? 0 })
  void quietly(im.groups.dismiss(GroupId))
  return true
}

/** Nothing else begins while a live of the anchor's runs: they go back to it, where this phone knows the way, or end it first. */
async function leadBack(live: Running, goOn?: () => unknown) {
  const elsewhere = same(live.type, LiveSource.browser) ? '，请在电脑上继续' : ''
  const text = `您的直播${live.title ? `“${live.title}”` : ''}还在进行${elsewhere}`
  const answer = await modal({ text, ok: goOn ? '继续直播' : '知道了', cancel: '结束直播' })
  if (answer === 'ok') return goOn?.()
  if (answer !== 'cancel' || !(await agrees('正在观看的人会看到直播已结束。确定结束吗？'))) return
  if (!(await withLoading('关闭中', end(live)))) return
  void toast('直播已结束')
  events.emit('own_records_stale')
}

async function backToInteractiveRoom() {
  const answer = await withLoading('加载中', ownInteractiveRoom())
  if (succeeded(answer) && answer.data) openAnchorsPage(answer.data)
}

async function openInteractiveRoom(value: Numeric, kind: object) {
  const answer = await withLoading('加载中', ownInteractiveRoom())
  if (!succeeded(answer) || !answer.data) return
  const record = answer.data
  const { is_live, groupid, title } = record
  if (same(is_live, 2))
    return leadBack({ type: LiveSource.interactive, title, groupid, roomnumber: groupid }, () => openAnchorsPage(record))
  const isGroupKind = Number(value) > LAST_OWN_KIND
  if (!same(is_live, 1) || !(isGroupKind || same(value, 0))) return toast('暂不支持该直播方式')
  openAnchorsPage(record, isGroupKind ? kind : {})
}

export function useBeginShow() {
  const start = reactive({ choosing: false, room: undefined as AnchorRoomInfo | undefined })

  /** `announced` is a live that is begun from its list: its kind is known, and isn't asked for. */
  async function ask(announced?: Numeric) {
    const asking = Promise.all([runningShow(currentMember()?.id), ownPushedRoom({ is_type: 1 })])
    const [running, answer] = await withLoading('加载中', asking)
    const { code, data: room, roomnumber = '', record_id } = answer
    const backToPusher: (() => unknown) | undefined = room && (() => openPushersPage(room))
    if (same(code, RoomInfoCode.open)) {
      const open = { type: LiveSource.pushed, title: running?.title, roomnumber, groupid: roomnumber, record_id }
      return leadBack(open, backToPusher)
    }
    if (running) {
      const ways: Record<Numeric, typeof backToPusher> = {
        [LiveSource.pushed]: backToPusher,
        [LiveSource.interactive]: backToInteractiveRoom,
      }
      return leadBack(running, ways[running.type])
    }
    if (same(code, RoomInfoCode.unverified))
      return (await agrees(reasonOf(answer))) && pages.open('/pages/face/face', { types: 2 })
    if (!succeeded(answer)) return
    if (!room || !same(room.authentication, 1)) return toast('未认证')
    if (announced) return openPushersPage(room, { appointment_id: announced })
    Object.assign(start, { room, choosing: true })
  }

  const begin = throttle(async (announced?: Numeric) => {
    if (signedIn() && (await permittedOnAndroid(['CAMERA', 'RECORD_AUDIO']))) await ask(announced)
  }, 1000)

  function choose(value: Numeric, chosen?: LiveStartOption) {
    if (!chosen || !start.room) return
    const { roomtype, roomtypegroup, livetype } = chosen
    const kind = { roomtype, roomtypegroup }
    if (!same(livetype, 1)) return openInteractiveRoom(value, kind)
    openPushersPage(start.room, same(value, NORMAL_LIVE) ? {} : kind)
  }

  return Object.assign(start, { begin, choose })
}
