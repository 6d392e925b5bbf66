import { useLoading } from '@/core/loading'
import { usePage } from '@/platform/pages'
import { storeAccount } from './api'

/** What can be taken out of a store's fund, in fen. */
export function useFund(store_id: string) {
  const balance = useLoading(
    () => storeAccount({ store_id }),
    answer => Number(answer.response_data?.store_amount) || 0,
  )
  usePage().onShow(balance.again)
  return balance
}
