import { ref, watch } from 'vue'
import { isOk, quietly } from '@/core/answers'
import { userInfo } from '@/core/api'
import { useLoading } from '@/core/loading'
import { useSavedCards } from '@/features/money/bankCards/savedCards'
import { ALIPAY, cardChannels, type PayChannel } from '@/features/money/payment/channels'
import { usePage } from '@/platform/pages'
import { sisterMembership, withdraw, WithdrawalChannel } from './api'
import { useWithdrawal } from './withdrawal'

const TO_ALIPAY: PayChannel = { ...ALIPAY, title: '支付宝' }
export const TO_ROZAVOD: PayChannel = {
  id: 'rozavod',
  pay_type: WithdrawalChannel.rozavod,
  title: 'Rozavod',
  icon: '/static/pay/rozavod.svg',
}

export function useEarningsWithdrawal(askForPin: () => void) {
  // The stored record doesn't know of money that has just been moved in.
  const member = useLoading(userInfo, answer => answer.response_data?.lists)
  usePage().onShow(member.again)

  const atSister = ref(false)
  watch(
    () => member.value?.mobile,
    async (mobile = '') => (atSister.value = isOk((await quietly(sisterMembership({ mobile }))) ?? {})),
  )

  const cards = useSavedCards()
  const form = useWithdrawal(
    {
      endpoint: withdraw,
      fieldsFor: ({ pay_type: type, id: bank_id }, money) => ({ type, bank_id, ...money }),
      owner: () => member.value,
      balance: () => Number(member.value?.amount) || 0,
      again: member.again,
      channels: () => [
        ...(atSister.value ? [TO_ROZAVOD] : []),
        TO_ALIPAY,
        ...cardChannels(cards.value).filter(({ pay_type }) => pay_type === WithdrawalChannel.card),
      ],
      mostAtOnce: 5000,
      done: '提现成功，请等待后台审核！',
      backs: 3,
      ms: 1200,
    },
    askForPin,
  )
  return { member, form }
}
