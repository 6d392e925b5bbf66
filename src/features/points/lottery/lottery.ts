import { reactive } from 'vue'
import { listOf, quietly, succeeded } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { hideToast, toast } from '@/platform/feedback'
import { noAnswer } from '@/platform/http'
import { usePage } from '@/platform/pages'
import { drawLottery, luckyWheel } from './api'
import { positionOf, turnedTo } from './wheel'

export const SPIN_MS = 4000
/** The next draw waits until the result has been seen. */
const REST_MS = 500

/** The wheel, and one draw at a time. */
export function useLottery() {
  const page = usePage()
  const wheel = useLoading(luckyWheel, ({ list, info }) => ({ prizes: listOf(list), rules: info?.txt }))
  page.onLoad(wheel.again)

  const refused = (reason?: string) => void toast(reason || '抽奖失败', { ms: SPIN_MS })

  const lottery = reactive({
    wheel,
    /** The whole way that the wheel has turned, in degrees. */
    rotation: 0,
    drawing: false,
    /** The name of the prize won last, and whether it is being told. */
    prize: '',
    told: false,

    async playReward() {
      if (lottery.drawing) return
      lottery.drawing = true
      hideToast()
      const answer = await quietly(drawLottery())
      // The draw may have taken place without its answer arriving: the next tap hears of it.
      if (!answer) refused(noAnswer().message)
      if (!answer || !succeeded(answer, { refused: () => refused(answer.msg) })) return void (lottery.drawing = false)
      const prizes = wheel.value?.prizes ?? []
      const won = answer.info ?? {}
      if (prizes.length) lottery.rotation = turnedTo(positionOf(won, prizes), prizes.length, lottery.rotation)
      page.later(SPIN_MS, () => Object.assign(lottery, { prize: won.prize_title ?? '', told: true }))
      page.later(SPIN_MS + REST_MS, () => (lottery.drawing = false))
    },
  })
  return lottery
}
