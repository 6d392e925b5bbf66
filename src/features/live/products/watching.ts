/** From a live's page to where it plays. */
import { quietly } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { handleLogin } from '@/core/messaging'
import { askToSignIn, currentMember, signedIn } from '@/core/session'
import { unixNow } from '@/core/time'
import { streamState } from '@/features/kit/liveEntry/api'
import { openBrowserShow } from '@/features/kit/liveEntry/liveEntry'
import { LiveSource } from '@/features/live/roomNews/api'
import { enterShow, runningShow } from '@/features/live/roomNews/shows'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { im } from '@/platform/im'
import { loginStorage } from '@/platform/login'
import { pages, type usePage } from '@/platform/pages'
import { hasToken } from '@/platform/storage'
import { recordViewing, scheduledLiveDetail } from './api'
import type { LiveOnSale } from './kinds'

/** The storage key of what the player plays. */
export const PLAYED = 'live_url'
const FROM_BROWSER = 99

export const isFromBrowser = ({ roomtypegroup }: LiveOnSale) => same(roomtypegroup, FROM_BROWSER)

interface Visit {
  page: ReturnType<typeof usePage>
  agreed: boolean
  /** The live's own page, as it is shared. */
  href: string
  share_id: Numeric
}

const agreedTo = ({ agreed }: Visit) => agreed || void toast('请先同意协议后再进行观看!', { ms: 2000 })

export function watchClass(live: LiveOnSale, visit: Visit) {
  const { id, play_url, title, thumb: img_src, hdv_id } = live
  if (same(live.tszf, 1)) {
    void toast('昵称含有禁用字符，如&、？、！、+，将无法观看直播，请立即修改', { ms: 2000 })
    return visit.page.laterIfOnTop(800, () => pages.replace('/pages/min/userDetail/index'))
  }
  if (!play_url) return hasToken() ? toast('直播尚未开始') : askToSignIn({ text: '请登录后观看!' })
  if (!agreedTo(visit)) return
  const member_id = currentMember()?.id
  if (member_id) void quietly(recordViewing({ hdv_id, member_id }))
  loginStorage.set(PLAYED, play_url)
  pages.open('/pages/live/liveDetail/livePlay', { live_url: play_url, title, img_src, href: visit.href, id })
}

/** Whether the live is yet to begin: before its hour, its anchor may be sending another one. */
async function isYetToBegin({ times, appointment_id = '' }: LiveOnSale) {
  if (!(Number(times) > unixNow())) return false
  const answer = await withLoading('加载中', scheduledLiveDetail({ appointment_id }))
  return Number(answer.data?.times) > 0
}

export async function watchScheduled(live: LiveOnSale, visit: Visit) {
  const { roomnumber, userID, appointment_id, member_id = '' } = live
  if (!agreedTo(visit) || !signedIn()) return
  if (isFromBrowser(live)) {
    const { share_id } = visit
    if (im.userId) return openBrowserShow({ roomId: roomnumber, member_id: userID, appointment_id, HostID: member_id, share_id })
    void handleLogin(currentMember())
    return toast('需要登录')
  }
  const { StreamState, txtx } = await withLoading('加载中', streamState({ StreamName: roomnumber }))
  // An interactive show sends no stream.
  const show = StreamState === 'active' ? undefined : await withLoading('加载中', runningShow(member_id))
  const isOnAir = StreamState === 'active' || same(show?.type, LiveSource.interactive)
  if (isOnAir && (await isYetToBegin(live))) return toast('直播尚未开始')
  if (!visit.page.isOnTop()) return
  if (StreamState === 'active')
    return pages.open('/pages/live_broadcast/livePlayer/livePlayer', { roomId: roomnumber, is_live: 0, member_id })
  return isOnAir ? enterShow(show!, { member_id }) : toast(txtx || '直播尚未开始')
}
