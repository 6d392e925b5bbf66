import { keepCurrent } from '@/core/current'
import { useLoading } from '@/core/loading'
import { storeAccount } from './api'

/** What can be taken out of a store's fund, in fen. A refund may have left less than nothing in it. */
export function useFund(store_id: string) {
  const balance = useLoading(
    () => storeAccount({ store_id }),
    answer => Math.max(0, Number(answer.response_data?.store_amount) || 0),
  )
  keepCurrent(balance.again)
  return balance
}
