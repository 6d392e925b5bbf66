import type { Check } from '@/core/checks'
import type { Outcome } from '@/core/endpoints'
import { toCny, toFen } from '@/core/money'
import { type SavingOptions, useSaving } from '@/core/saving'
import { currentMember } from '@/core/session'
import { isServerFault } from '@/features/money/payment/doubts'
import { hasPin } from '@/features/money/payment/pin'
import { PlatformError } from '@/platform/basics'
import { agrees } from '@/platform/feedback'
import { noAnswer } from '@/platform/http'
import { usePage } from '@/platform/pages'
import { storage } from '@/platform/storage'

const CHECK_FIRST = '款项可能已经转出，请先核对余额和记录，以免重复提交'

/** `typed` is in CNY, `balance` in fen. An amount above the balance is refused, and never cut down to it. */
export const amountChecks = (typed: string, balance: number, tooMuch = `当前余额不足，最多${toCny(balance)}元`): Check[] => [
  [/^\d{1,8}(\.\d{1,2})?$/.test(typed), '金额输入错误'],
  [toFen(typed) <= balance, tooMuch],
]

/**
 * A withdrawal or a transfer. Neither has an order that could be looked up, and the server takes a second request for a
 * new one. So one whose outcome went unheard is remembered, also through a reload, and the next is made only knowingly.
 */
export function useMovingOut<Fields>(
  move: ((fields: Fields) => Promise<Outcome>) & { path: string },
  { name, askForPin, ...ending }: SavingOptions<[Fields]> & { name: string; askForPin(): void },
) {
  const page = usePage()
  const doubtKey = () => `unheard_${move.path}_${currentMember()?.id}`

  const { save } = useSaving(async (fields: Fields) => {
    const key = doubtKey()
    storage.set(key, true)
    const answer = await move(fields)
    if (isServerFault(answer)) throw noAnswer()
    storage.remove(key)
    return answer
  }, ending)

  return {
    async confirm() {
      if (!(await hasPin())) return
      const question = { title: `上一笔${name}结果未确认`, text: CHECK_FIRST, ok: `继续${name}` }
      if (!storage.get(doubtKey()) || (await agrees(question))) askForPin()
    },
    async send(fields: Fields) {
      try {
        await save(fields)
      } catch (error) {
        if (!(error instanceof PlatformError)) throw error
        if (!page.isOnTop()) return
        if (await agrees({ title: `${name}结果未确认`, text: CHECK_FIRST, ok: '去核对' })) page.close()
      }
    },
  }
}
