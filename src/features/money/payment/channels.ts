import type { Numeric } from '@/core/endpoints'
import type { BankCardRecord } from '@/features/money/bankCards/api'
import { bankOf } from '@/features/money/bankCards/banks'
import { pay, type Provider } from '@/platform/pay'
import { settings } from '@/platform/settings'
import { PayType } from './payTypes'

export interface PayChannel {
  /** The provider, 3 for a balance, a card's id, or "bank" for the new-card row. */
  id: Numeric
  pay_type: number
  title: string
  icon: string
  /** Tells two cards of one bank apart. */
  hint?: string
}

export type AppChannel = PayChannel & { id: Provider }

export const WECHAT: AppChannel = { id: 'wxpay', pay_type: PayType.wechat, title: '微信支付', icon: '/static/pay/wxpay.svg' }
export const ALIPAY: AppChannel = { id: 'alipay', pay_type: PayType.alipay, title: '支付宝支付', icon: '/static/pay/alipay.svg' }
export const COINS: PayChannel = { id: 3, pay_type: PayType.coins, title: 'Quarni币支付', icon: '/static/pay/coin.svg' }
export const EARNINGS: PayChannel = { id: 3, pay_type: PayType.earnings, title: '收益支付', icon: settings.earningsIcon }
const NEW_CARD: PayChannel = { id: 'bank', pay_type: PayType.newCard, title: '使用新卡支付', icon: settings.bankCardIcon }

export const isApp = (channel: PayChannel): channel is AppChannel =>
  channel.pay_type === PayType.wechat || channel.pay_type === PayType.alipay

/** What is chosen until somebody chooses: no payment app where none can open. */
export const firstUsable = (channels: readonly PayChannel[]) =>
  channels.find(channel => (isApp(channel) ? pay.hasApps() : channel.pay_type !== PayType.newCard))

/** One row for each card and the new-card row; none while the cards are unknown. */
export function cardChannels(cards: BankCardRecord[] | undefined): PayChannel[] {
  const rows = cards?.map(card => {
    const { name, icon } = bankOf(card)
    const tail = /\d{4}$/.exec(card.card_no)?.[0]
    return { id: card.id, pay_type: PayType.card, title: name, icon, hint: tail && `尾号 ${tail}` }
  })
  return rows ? [...rows, NEW_CARD] : []
}
