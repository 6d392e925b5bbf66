/** Coins from the phone's own store. The store has the money before the server knows of it. */
import { listOf, quietly, saysLoggedOut, succeeded } from '@/core/answers'
import { currentMember } from '@/core/session'
import { storeReceipt } from '@/features/money/payment/api'
import { modal, withLoading } from '@/platform/feedback'
import { pay } from '@/platform/pay'
import { storage } from '@/platform/storage'

const PRODUCTS = ['101', '102', '103', '104', '105', '107', '108', '109']

const unsentKey = () => `unsent_receipts_${currentMember()?.id}`
const unsent = (key: string) => listOf(storage.get<string[]>(key))

/** A receipt stays on the phone until the server has judged it. True when the newest was credited. */
export async function handInReceipts() {
  const key = unsentKey()
  let credited = false
  for (const info of unsent(key)) {
    const answer = await storeReceipt({ info })
    credited = succeeded(answer)
    if (answer.code === undefined || saysLoggedOut(answer)) break
    storage.set(
      key,
      unsent(key).filter(other => other !== info),
    )
  }
  return credited
}

export const hasUnsentReceipts = () => unsent(unsentKey()).length > 0

/** True when the coins have arrived, or the person has been told. */
export async function collectCoins() {
  const credited = await withLoading('加载中', quietly(handInReceipts()))
  if (hasUnsentReceipts()) void modal({ title: '已付款，尚未到账', text: '请稍后再次进入本页，无需重复购买', cancel: false })
  return !!credited
}

export async function buyInStore(product: string, sn: string) {
  await withLoading('加载中', pay.products(PRODUCTS))
  const key = unsentKey()
  const { ok, result } = await pay.buy(product, sn)
  if (!ok) return pay.finishPending().then(() => false)
  storage.set(key, [...unsent(key), JSON.stringify(result)])
  return collectCoins()
}
