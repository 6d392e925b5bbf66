import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { isOk, quietly } from '@/core/answers'
import { userInfo } from '@/core/api'
import { passes } from '@/core/checks'
import { useLoading } from '@/core/loading'
import { toCny, toFen } from '@/core/money'
import { useSavedCards } from '@/features/money/bankCards/savedCards'
import { ALIPAY, cardChannels, type PayChannel } from '@/features/money/payment/channels'
import { pinFor } from '@/features/money/payment/pin'
import { isBound, offerBinding } from '@/features/money/payoutAccounts/bound'
import { hideKeyboard, toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { feeQuote, sisterMembership, withdraw, WithdrawalChannel } from './api'
import { useMovingOut, withdrawalChecks } from './movingOut'

/** In CNY. */
const MOST_AT_ONCE = 5000
const TOO_MUCH = `单笔提现不可大于${MOST_AT_ONCE}`

const TO_ALIPAY: PayChannel = { ...ALIPAY, title: '支付宝' }
export const TO_ROZAVOD: PayChannel = {
  id: 'rozavod',
  pay_type: WithdrawalChannel.rozavod,
  title: 'Rozavod',
  icon: '/static/pay/rozavod.svg',
}

export function useWithdrawal(askForPin: () => void) {
  // The stored record doesn't know of money that has just been moved in.
  const member = useLoading(userInfo, answer => answer.response_data?.lists)
  usePage().onShow(member.again)
  const balance = computed(() => Number(member.value?.amount) || 0)

  const atSister = ref(false)
  watch(
    () => member.value?.mobile,
    async (mobile = '') => (atSister.value = isOk((await quietly(sisterMembership({ mobile }))) ?? {})),
  )

  const cards = useSavedCards()
  const channels = computed(() => [
    ...(atSister.value ? [TO_ROZAVOD] : []),
    TO_ALIPAY,
    ...cardChannels(cards.value).filter(({ pay_type }) => pay_type === WithdrawalChannel.card),
  ])
  const picked = shallowRef<PayChannel>()
  const channel = computed(() => picked.value ?? channels.value[0]!)

  const typed = ref('')
  const quote = useLoading(
    () => feeQuote({ amount: typed.value, pay_type: channel.value.pay_type }),
    answer => answer,
  )
  watch(typed, amount => Number(amount) > MOST_AT_ONCE && toast(TOO_MUCH))
  watch([typed, channel], () => typed.value && quote.again())

  const { confirm, send } = useMovingOut(withdraw, {
    name: '提现',
    askForPin,
    done: '提现成功，请等待后台审核！',
    failed: '错误：',
    backs: 3,
    ms: 1200,
  })

  function submit() {
    hideKeyboard()
    // A list that arrives late must not change where the money goes.
    picked.value = channel.value
    if (channel.value === TO_ALIPAY && !isBound('alipay', member.value)) return offerBinding('alipay')
    if (passes(...withdrawalChecks(typed.value, balance.value), [Number(typed.value) <= MOST_AT_ONCE, TOO_MUCH])) return confirm()
  }

  return reactive({
    member,
    balance,
    channels,
    channel,
    typed,
    /** Never that of an earlier amount or channel. */
    fee: computed(() => (typed.value && quote.state === 'ready' ? quote.value : undefined)),
    pick: (index: number) => (picked.value = channels.value[index]),
    takeAll: () => (typed.value = String(toCny(balance.value))),
    submit,
    send(pin: string) {
      const { pay_type: type, id: bank_id } = channel.value
      return send({ type, bank_id, amount: toFen(typed.value), pay_password: pinFor(withdraw, pin) }).finally(member.again)
    },
  })
}
