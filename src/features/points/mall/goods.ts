import { keepCurrent } from '@/core/current'
import { useLoading } from '@/core/loading'
import { same } from '@/platform/basics'
import { usePage } from '@/platform/pages'
import { goodsInfo, type MallGoods } from './api'

/** Only where the server tells the stock. */
export const isSoldOut = ({ goods_stock }: MallGoods) => same(goods_stock, 0)

/** The goods that the page was opened for. */
export function useGoods() {
  const { query } = usePage()
  const goods = useLoading(
    () => goodsInfo({ goods_id: query.goods_id ?? '' }),
    ({ data }) => (data?.goods_id ? data : undefined),
  )
  keepCurrent(goods.again)
  return goods
}
