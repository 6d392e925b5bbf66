import { sisterPoints } from '@/features/points/exchange/api'
import { CREDITED, pointsLedger } from '@/features/points/ledger/api'
import { forMembers, paged, refuse } from '@server/frame'
import { holdingsOf } from '@server/world/money/wallet'
import { momentText } from '@server/world/orders/rows'
import { pointsEntries } from '@server/world/points/ledger'

forMembers(pointsLedger, (paging, member) => {
  const { count, data } = paged(
    pointsEntries().filter(entry => entry.member === member.id),
    paging,
  )
  const rows = data.map(({ title, by, at }) => ({
    title,
    addtime: momentText(at),
    mode: by > 0 ? CREDITED : 2,
    integral: Math.abs(by),
  }))
  return { data: rows, count, integral: member.integral }
})

forMembers(sisterPoints, (_, member) => {
  const points = holdingsOf(member).sisterPoints
  return points === undefined ? refuse('您还没有Rozavod积分') : { integral: points }
})
