import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { type Check, passes } from '@/core/checks'
import type { Outcome } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import type { UserInfo } from '@/core/member'
import { toCny, toFen } from '@/core/money'
import type { SavingOptions } from '@/core/saving'
import type { PayChannel } from '@/features/money/payment/channels'
import { pinFor } from '@/features/money/payment/pin'
import { isBound, offerBinding, type PayoutAccount } from '@/features/money/payoutAccounts/bound'
import { hideKeyboard } from '@/platform/feedback'
import { feeQuote, WithdrawalChannel } from './api'
import { amountChecks, useMovingOut } from './movingOut'

/** What the money is taken out of, and where it can go. */
interface Purse<Fields> extends SavingOptions<[Fields]> {
  endpoint: ((fields: Fields) => Promise<Outcome>) & { path: string }
  /** The amount is in fen. */
  fieldsFor: (channel: PayChannel, money: { amount: number; pay_password: string }) => Fields
  owner: () => UserInfo | undefined
  /** In fen. */
  balance: () => number
  /** Reads the balance again. */
  again: () => unknown
  channels: () => PayChannel[]
  /** In CNY. */
  mostAtOnce?: number
}

const ACCOUNTS: Record<number, PayoutAccount | undefined> = {
  [WithdrawalChannel.wechat]: 'wechat',
  [WithdrawalChannel.alipay]: 'alipay',
}

/** A withdrawal from whatever purse: what it costs is quoted, its account is bound, and nothing moves without the PIN. */
export function useWithdrawal<Fields>(
  { endpoint, fieldsFor, owner, balance, again, channels, mostAtOnce = Infinity, ...ending }: Purse<Fields>,
  askForPin: () => void,
) {
  const picked = shallowRef<PayChannel>()
  const channel = computed(() => picked.value ?? channels()[0]!)
  const typed = ref('')
  const quote = useLoading(
    () => feeQuote({ amount: typed.value, pay_type: channel.value.pay_type }),
    answer => answer,
  )
  const atOnce = (): Check => [!(Number(typed.value) > mostAtOnce), `单笔提现不可大于${mostAtOnce}`]
  watch(typed, () => passes(atOnce()))
  watch([typed, channel], () => typed.value && quote.again())

  const { confirm, send } = useMovingOut(endpoint, { name: '提现', failed: '错误：', ...ending, askForPin })

  return reactive({
    channels: computed(channels),
    channel,
    balance: computed(balance),
    typed,
    type: (amount: string) => (typed.value = amount),
    /** Never that of an earlier amount or channel. */
    fee: computed(() => (typed.value && quote.state === 'ready' ? quote.value : undefined)),
    pick: (index: number) => (picked.value = channels()[index]),
    takeAll: () => (typed.value = String(toCny(balance()))),
    submit() {
      hideKeyboard()
      // A list that arrives late must not change where the money goes.
      picked.value = channel.value
      const account = ACCOUNTS[channel.value.pay_type]
      if (account && !isBound(account, owner())) return offerBinding(account)
      if (passes(...amountChecks(typed.value, balance(), '提现金额不可大于余额'), atOnce())) return confirm()
    },
    send: (pin: string) =>
      send(fieldsFor(channel.value, { amount: toFen(typed.value), pay_password: pinFor(endpoint, pin) })).finally(again),
  })
}

export type Withdrawing = ReturnType<typeof useWithdrawal>
