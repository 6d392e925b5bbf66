import { drawLottery, lotteryRecords, luckyWheel } from '@/features/points/lottery/api'
import { forMembers, answer, paged } from '@server/frame'
import type { Member } from '@server/world/account/members'
import { Def, grantCoupon } from '@server/world/money/coupons'
import { momentText } from '@server/world/orders/rows'
import { movePoints } from '@server/world/points/ledger'
import { sheetOf } from '@server/world/points/signIns'
import { daysAgo, SEEDS_FROM, state } from '@server/world/state'

const TITLE = 'Davoder抽奖'
const PRICE = 10

interface Prize {
  title: string
  glyph: string
  /** How many of a hundred draws win it. */
  chance: number
  grant(winner: Member): unknown
}

const points = (amount: number, chance: number): Prize => ({
  title: `${amount}个Davoder`,
  glyph: 'icon-jifen',
  chance,
  grant: winner => movePoints(winner, amount, `${TITLE}中奖`),
})
const coupon = (definition: (typeof Def)[keyof typeof Def], chance: number): Prize => ({
  title: definition.title,
  glyph: 'icon-quan',
  chance,
  grant: winner => grantCoupon(winner, definition, true),
})

const prizes: Prize[] = [
  points(5, 26),
  coupon(Def.goodNight, 12),
  { title: '补签卡', glyph: 'icon-qiandao', chance: 14, grant: winner => sheetOf(winner).makeUps++ },
  points(20, 12),
  { title: '谢谢参与', glyph: 'icon-xiaolian', chance: 22, grant() {} },
  coupon(Def.evaluation, 8),
  points(100, 2),
  coupon(Def.linkMic, 4),
]
const idOf = (prize: Prize) => SEEDS_FROM.points + 450 + prizes.indexOf(prize)

/** The newest first. */
const draws = state(() => [{ member: 1, prize: prizes[0]!.title, at: daysAgo(8.2) }])

const RULES = `<p>每次抽奖消耗${PRICE}个Davoder，中奖后奖品立即到账。</p>
<ul><li>Davoder记入“Davoder明细”。</li><li>优惠券在“我的”的“券包”中查看。</li><li>补签卡可在签到页补签本月的日期。</li></ul>`

answer(luckyWheel, () => ({
  list: prizes.map(prize => ({ prize_id: idOf(prize), prize_title: prize.title, prize_img: prize.glyph })),
  info: { txt: RULES },
}))

function chosen() {
  let ticket = Math.random() * prizes.reduce((sum, { chance }) => sum + chance, 0)
  return prizes.find(({ chance }) => (ticket -= chance) < 0) ?? prizes[0]!
}

forMembers(drawLottery, (_, member) => {
  const tooFew = movePoints(member, -PRICE, TITLE)
  if (tooFew) return tooFew
  const prize = chosen()
  prize.grant(member)
  draws().unshift({ member: member.id, prize: prize.title, at: daysAgo(0) })
  return { info: { prize_id: idOf(prize), prize_title: prize.title } }
})

forMembers(lotteryRecords, (paging, member) => {
  const own = draws().filter(draw => draw.member === member.id)
  const { count, data } = paged(own, paging)
  return { count, list: data.map(({ prize, at }) => ({ title: TITLE, prize_title: prize, create_time: momentText(at) })) }
})
