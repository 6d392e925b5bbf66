import type { Numeric } from '@/core/endpoints'
import { currentMember, signedIn } from '@/core/session'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { type LiveEntry, streamState } from './api'

export const BY_APPOINTMENT = { istype: 4 }
export const SHARED_APPOINTMENT = { ...BY_APPOINTMENT, share_id: 0 }

export const openLiveProduct = (open_id: Numeric | undefined, more: object = {}) =>
  pages.open('/pages/live/liveDetail/index', { open_id, ...more })

/** `past` 1: for the recordings alone. */
export const openRoomNews = (roomId?: string, member_id?: Numeric, more: { past?: 1 } = {}) =>
  pages.open('/pages/live_broadcast/LiveNews/LiveNews', { roomId, member_id, ...more })

export const openLiveRoom = (roomId?: string, member_id?: Numeric) =>
  pages.open('/pages/live_broadcast/livePlayer/livePlayer', { roomId, is_live: 0, member_id })

/** The viewer of a room that is anchored from a browser. */
export const openBrowserShow = (query: object) => pages.open('/pages/live_broadcast/pc_livePlayer/app_beginshow', query)

/** The player while the room's stream is on air, else the room's news page. */
export async function watchRoom({ roomnumber, member_id }: Pick<LiveEntry, 'roomnumber' | 'member_id'>) {
  const from = pages.stack().at(-1)
  const { StreamState } = await withLoading('加载中', streamState({ StreamName: roomnumber }))
  if (pages.stack().at(-1) !== from) return
  if (StreamState === 'active') openLiveRoom(roomnumber, member_id)
  else openRoomNews(roomnumber, member_id)
}

/** Where a row of the live list leads. `begin` is what anchors do on their own show: by default they go on to the live home. */
export function enterLive(entry: LiveEntry, begin: () => unknown = () => pages.open('/pages/live_broadcast/index/index')) {
  const { islive, project_id, groupid, member_id } = entry
  const kind = Number(entry.jumptype)
  if (kind === 1) return openLiveProduct(project_id)
  if (!signedIn()) return
  if (kind === 4 || kind === 5) return openLiveProduct(project_id, SHARED_APPOINTMENT)
  if (kind !== 2 && kind !== 3) return
  if (same(islive, 2)) return openRoomNews(groupid, member_id)
  if (!same(islive, 1)) return void toast('直播已结束')
  if (same(member_id, currentMember()?.id)) return begin()
  if (kind === 2) return watchRoom(entry)
  return pages.open('/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom', { type: 2, roomId: groupid, member_id })
}
