import { useLoading } from '@/core/loading'
import { usePage } from '@/platform/pages'
import { goodsInfo } from './api'

/** The goods that the page was opened for. */
export function useGoods() {
  const { query, onLoad } = usePage()
  const goods = useLoading(
    () => goodsInfo({ goods_id: query.goods_id ?? '' }),
    ({ data }) => (data?.goods_id ? data : undefined),
  )
  onLoad(goods.again)
  return goods
}
