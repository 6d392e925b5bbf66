import type { Numeric } from '@/core/endpoints'
import { formatPrice } from '@/core/money'
import { ellipsText } from '@/core/text'
import { same } from '@/platform/basics'
import { readJson } from '@/platform/routes'
import type { ReadingOrder } from './api'
import { cardsOf, ReadingKind } from './material'

const PICTURE_LABELS: Record<string, string> = {
  [ReadingKind.tarot]: '塔罗牌',
  [ReadingKind.handwriting]: '笔迹分析',
  [ReadingKind.ohCards]: 'OH卡牌',
}

const yuan = (amount: Numeric | undefined) => (Number(amount) > 0 ? `${amount} 元` : '')

export const factsOf = (order: ReadingOrder) =>
  Object.entries({
    订单号: order.sn,
    购买产品: ellipsText(order.title, 20),
    支付时间: order.pay_time,
    订单金额: yuan(order.total_price),
    支付金额: yuan(formatPrice(order.pay_price)),
    退款金额: yuan(order.refund_price),
  }).filter(([, value]) => value)

/** What was asked and drawn, in the look of the order's kind; nothing where that can't be read. */
export function subjectOf({ appraisal_id, connect, tarot }: ReadingOrder) {
  const material = readJson(tarot)
  if (same(appraisal_id, ReadingKind.numberCodes)) return material && { material: { ...material, appraisal_id } }
  const label = PICTURE_LABELS[String(appraisal_id)]
  const cards = cardsOf(material).map(card => ({ ...card, appraisal_id }))
  return label && connect && cards.length ? { question: connect, label, material: cards } : undefined
}
