import { same } from '@/platform/basics'
import { Download, type MaterialItem } from './api'
import { isNewForm } from './opening'

/** The values of `is_type`. */
export const CardMode = { library: 0, proofs: 9 } as const

/** What a card's button asks for. */
export const CardAction = { share: 1, issue: 7, buy: 11, download: 12, obtain: 13 } as const

/** Whether the material can be bought, even if its tasks would earn it too. */
export const isPriced = (row: MaterialItem) => isNewForm(row) && same(row.xiazai, 0) && same(row.can_buy, 1)

export function buttonsOf(row: MaterialItem): [text: string, action: number][] {
  const [needsTask, canBuy] = [same(row.need_task, 1), same(row.can_buy, 1)]
  if (isNewForm(row) && same(row.xiazai, 0))
    return [[needsTask ? '做任务免费领' : canBuy ? '去购买' : '免费领取', CardAction.obtain]]
  if (same(row.download, Download.held)) return [['下载', CardAction.download]]
  if (same(row.download, Download.bought)) return [['购买', CardAction.buy]]
  if (isNewForm(row) || !same(row.download, Download.shared)) return []
  return [...(same(row.xiafa, 1) ? [['下发', CardAction.issue] as [string, number]] : []), ['分享', CardAction.share]]
}
