import { TAP_FOR_SOUND } from '@/features/kit/roomEntry/talkingPage'
import { toast } from '@/platform/feedback'
import { rtc } from '@/platform/rtc'

/** The real-time room of a live page, which says what ails it. */
export function useMedia() {
  const media = rtc.room('live')
  media.on('reconnecting', () => toast('请检查网络连接是否正常'))
  media.on('autoplayBlocked', () => toast(TAP_FOR_SOUND, { ms: 4000 }))
  return media
}
