import { TAP_FOR_SOUND } from '@/features/kit/roomEntry/talkingPage'
import { throttle } from '@/core/taps'
import { toast } from '@/platform/feedback'
import { type RtcRoom, rtc } from '@/platform/rtc'

/** What an anchor reads whose sending has been ended from outside: by their line, by another page of theirs, with the show. */
export const PUT_OUT = { lost: '当前无法连接网络', kickedOut: '你在别的地方已登录', closed: '直播已结束' }

/** The real-time room of a live page, which says what ails the own line. */
export function useMedia() {
  const media = rtc.room('live')
  media.on('reconnecting', () => toast('请检查网络连接是否正常', { momentary: true }))
  media.on('autoplayBlocked', () => toast(TAP_FOR_SOUND, { ms: 4000 }))
  return media
}

const POOR = 4
const TOLD_EVERY = 10_000

/** The line's quality is told twice in four seconds: a person needs to hear of it less often. */
export function tellPoorLine(media: RtcRoom, applies = () => true) {
  const tell = throttle(() => toast('当前网络状态不佳', { momentary: true }), TOLD_EVERY)
  media.on('quality', ({ up, down }) => applies() && Math.max(up, down) >= POOR && tell())
}
