import { reactive, ref, shallowRef } from 'vue'
import { quietly, succeeded } from '@/core/answers'
import type { Answer, Outcome } from '@/core/endpoints'
import { keepCurrent } from '@/core/current'
import { useLoading } from '@/core/loading'
import type { Paging } from '@/core/paging'
import { isServerFault } from '@/features/money/payment/doubts'
import { toast, withLoading } from '@/platform/feedback'
import { createAudio } from '@/platform/media/audio'
import { usePage } from '@/platform/pages'
import type { Settings } from '@/platform/settings'
import { type Claimable, rewardVideo, type RewardVideo } from './api'

export interface Reward<Summary> {
  api: { summary(): Promise<Answer<{ data: Summary }>>; collect(): Promise<Outcome> }
  scene: Settings['subsidyScene']
  /** The music's. */
  volume: number
}

/** Today's claim, which is earned by watching a video. `showMessage` opens the box that shows `message`. */
export function useDailyClaim<Summary extends Claimable>(
  { api, scene, volume }: Reward<Summary>,
  ledger: Paging<unknown>,
  showMessage: () => void,
) {
  const page = usePage()
  /** What the summary explains, and what the box says: a summary that is read again must not change the words in an open box. */
  const tips = ref('')
  const message = ref('')
  const watching = shallowRef<RewardVideo>()
  const video = useLoading(rewardVideo, answer => answer.data)
  const summary = useLoading(api.summary, ({ data }) => {
    tips.value = data?.tipss ?? ''
    // A server sends an empty list or record for no summary.
    return data?.rate == null ? undefined : data
  })
  page.onLoad(video.again)
  const readOwn = () => Promise.all([summary.again(), ledger.again()])
  keepCurrent(readOwn)

  const audio = createAudio()
  const play = (sound: { src: string; loop: boolean; volume: number }) => Object.assign(audio, sound).play()
  if (page.query.istype) play({ src: scene.music, loop: true, volume })

  function tell(text = tips.value) {
    message.value = text
    showMessage()
  }

  async function start(madeAlready = false) {
    if (!Number(summary.value?.rate)) return tell(summary.value?.tipss)
    if (!video.value) await withLoading('', video.again())
    if (!video.value) return toast(video.failure || '暂无可播放的视频')
    if (madeAlready) void toast('今日已领取')
    watching.value = video.value
  }

  async function collect() {
    watching.value = undefined
    const answer = await withLoading('', quietly(api.collect()))
    if (!answer || isServerFault(answer)) {
      void toast('领取结果未确认，请在明细中核对')
      return readOwn()
    }
    if (!succeeded(answer)) return readOwn()
    tell(answer.msg)
    page.later(1000, () => {
      play({ src: scene.cue, loop: false, volume: 1 })
      return readOwn()
    })
  }

  function abandon() {
    watching.value = undefined
    void toast('视频没有播放完，奖励领取失败')
    return video.again()
  }

  return { summary, state: reactive({ message, watching }), start, explain: () => tell(), collect, abandon }
}
