/** A reading up to its order: the draw, the free interpretation, the prices. */
import { randomInt } from 'node:crypto'
import { readingTypes } from '@/features/assessments/centre/api'
import { interpretNumbers } from '@/features/assessments/numerology/api'
import { chartOf } from '@/features/assessments/numerology/chart'
import { cardsOf, ReadingKind } from '@/features/assessments/readingOrders/material'
import { dealOhCards, drawTarot, priceTiers } from '@/features/assessments/readings/api'
import type { AppraisalOrder } from '@/features/assessments/testOrders/api'
import { same } from '@/platform/basics'
import type { Route } from '@/platform/pageTable'
import { readJson, routeText } from '@/platform/routes'
import { answer, refuse, type Sent } from '@server/frame'
import { examples } from '@server/routeList'
import { cover } from '@server/samples/addresses'
import { dealtOhCard, dealtTarot, meaningsOf, OH_CARDS } from '@server/samples/readings'
import { TAROT_DECK } from '@server/samples/tarot'
import type { Member } from '@server/world/account/members'
import { isReading, reading, READING_OFFERS } from '@server/world/assessments/readings'
import { savingOf } from '@server/world/assessments/testOrders'
import { couponOf } from '@server/world/money/coupons'
import { createOrder } from '@server/world/orders/orders'

const TIERS = [
  { stair: 1, price: 1990, msg: '新锐达人' },
  { stair: 2, price: 3990, msg: '资深达人' },
  { stair: 3, price: 5990, msg: '专家解读' },
]
const LONGEST_QUESTION = 100
const NO_READING = refuse('该解读不存在')

/** Kind, title, description, first page, and the certification of those who interpret it. */
const READING_TYPES: [number, string, string, Route, number][] = [
  [ReadingKind.tarot, '塔罗牌解读', '抽三张牌，换一个角度看看眼前的困惑。', '/pages/home/tarot-cards/start', 10],
  [ReadingKind.ohCards, 'OH卡牌解读', '你在图里看见的，正是心里想说的。', '/pages/home/tarot-cards/O_card_start', 11],
  [
    ReadingKind.handwriting,
    '笔迹分析',
    '写下几行字，请咨询师读一读字里的你。',
    '/pages/home/tarot-cards/handwritingAnalysis',
    12,
  ],
  [ReadingKind.numberCodes, '数字心理', '从生日的八个数字，聊聊你的性格。', '/pages/home/tarot-cards/harmoniousArk', 13],
]

answer(readingTypes, () => ({
  data: [
    ...READING_TYPES.map(([id, title, content, route, verif_type]) => {
      const url = routeText(route, { appraisal_id: id })
      return {
        id,
        title,
        content,
        verif_type,
        url,
        img: cover(id, 'reading'),
        count: 860 + ((id * 733) % 4000),
        price: TIERS[0]!.price,
      }
    }),
    {
      id: 0,
      title: '绘画解读',
      content: '即将上线，敬请期待。',
      img: cover(95, 'reading'),
      url: '/pages/home/tarot-cards/toBeDeveloped',
    },
  ],
}))

/** No card twice. */
function drawFrom(deck: number, count: number) {
  const drawn = new Set<number>()
  while (drawn.size < count) drawn.add(randomInt(deck))
  return [...drawn]
}

answer(drawTarot, ({ appraisal_id }) =>
  same(appraisal_id, ReadingKind.tarot)
    ? { data: drawFrom(TAROT_DECK.length, 3).map(n => dealtTarot(n, randomInt(1, 3))) }
    : NO_READING,
)

answer(dealOhCards, ({ appraisal_id }) =>
  same(appraisal_id, ReadingKind.ohCards) ? { data: drawFrom(OH_CARDS, 4).map(dealtOhCard) } : NO_READING,
)

answer(interpretNumbers, codes => {
  const digits = [codes.personality, codes.heart, codes.circumcenter, codes.subconscious]
  const triples = [codes.later, ...codes.unite.split(',')]
  const readable = digits.every(code => /^\d$/.test(code)) && triples.every(code => /^\d{3}$/.test(code))
  return readable ? { data: meaningsOf(codes) } : refuse('请填写正确的生日')
})

answer(priceTiers, ({ appraisal_id }) =>
  isReading(appraisal_id) ? { data: TIERS.map(tier => ({ ...tier, appraisal_id })) } : NO_READING,
)

export function orderReading(buyer: Member, { appraisal_id, stair, connect: question, tarot, coupon_id }: Sent<AppraisalOrder>) {
  const kind = Number(appraisal_id)
  const listFen = TIERS.find(tier => same(tier.stair, stair))?.price
  if (!listFen) return refuse('请选择咨询达人')

  const material = readJson(tarot)
  const whole = kind === ReadingKind.numberCodes || (question && cardsOf(material).length)
  if (!material || !whole || question.length > LONGEST_QUESTION) return refuse('解读内容不完整')

  const coupon = couponOf(buyer, coupon_id)
  const saving = savingOf(coupon, listFen)
  if (Number(coupon_id) && !saving) return refuse('优惠券不可用')

  const detail = { kind, question, material, couponId: coupon?.id }
  return createOrder(reading, buyer, { title: READING_OFFERS[kind]!.title, listFen, fen: listFen - saving, detail })
}

const firstPage = (appraisal_id: number) => ({ query: { appraisal_id }, visitors: true })
const withCards = (appraisal_id: number, cards: object[]) => ({ query: { appraisal_id, info: JSON.stringify(cards) } })

examples({
  '/pages/home/tarot-cards/start': firstPage(ReadingKind.tarot),
  '/pages/home/tarot-cards/O_card_start': firstPage(ReadingKind.ohCards),
  '/pages/home/tarot-cards/handwritingAnalysis': firstPage(ReadingKind.handwriting),
  '/pages/home/tarot-cards/harmoniousArk': firstPage(ReadingKind.numberCodes),
  '/pages/home/tarot-cards/load': withCards(ReadingKind.tarot, [dealtTarot(0, 1), dealtTarot(6, 2), dealtTarot(21, 1)]),
  '/pages/home/tarot-cards/O_card_load': withCards(ReadingKind.ohCards, [2, 9, 16].map(dealtOhCard)),
  '/pages/home/tarot-cards/freeInterpretation': {
    query: { appraisal_id: ReadingKind.numberCodes, result: JSON.stringify(chartOf('19900515')) },
  },
})
