/** The client's readings: an open one of each kind, each with its group, and one that is long finished. */
import { chartOf, codesOf } from '@/features/assessments/numerology/chart'
import { ReadingKind } from '@/features/assessments/readingOrders/material'
import { settings } from '@/platform/settings'
import { alsoSeed, type Said } from '@server/messaging/seed'
import { dealtOhCard, dealtTarot, meaningsOf } from '@server/samples/readings'
import { groupFor, openingCard, READING_OFFERS, type Reading, reading, readingById } from '@server/world/assessments/readings'
import { seedOrders } from '@server/world/orders/orders'

const CLIENT = 1
const COUNSELLOR = 103
const OTHER_READERS = ['3', '108']

const seen = { whatSeen1: '一条看不到尽头的路', whatSeen2: '安静的水面，有点孤单', whatSeen3: '天快亮了' }

const OPEN: [kind: number, material: object, question: string, reply: string][] = [
  [
    ReadingKind.tarot,
    [dealtTarot(17, 1), dealtTarot(18, 2), dealtTarot(19, 1)],
    '最近在考虑换工作，想听听老师们的看法。',
    '这三张牌像是在说：不安正在散去，可以多信任自己一点。',
  ],
  [
    ReadingKind.numberCodes,
    { ...meaningsOf(codesOf(chartOf('19950618')!)), appraisal_id: ReadingKind.numberCodes },
    '想更了解自己的性格。',
    '你很会照顾别人，也记得留一点力气给自己。',
  ],
  [
    ReadingKind.handwriting,
    [{ appraisal_id: ReadingKind.handwriting, thumb: '/static/chat/handwriting.svg' }],
    '这是我昨晚写的几行字。',
    '字距舒展，收笔很轻，像是正在学着放松。',
  ],
  [
    ReadingKind.ohCards,
    [{ ...dealtOhCard(13), ...seen }, dealtOhCard(7), dealtOhCard(0)],
    '看到第二张的时候，心里有点难过。',
    '愿意说说，那片水面让你想起了什么吗？',
  ],
]

const idOf = (kind: number) => 400 + kind
const hoursAgo = (index: number) => 150 + 20 * index

const paid = (id: number, days: number, detail: Reading) => ({
  id,
  days,
  detail,
  kind: reading,
  member: CLIENT,
  status: 'paid' as const,
  title: READING_OFFERS[detail.kind]!.title,
  fen: 1990,
})

seedOrders(() => [
  ...OPEN.map(([kind, material, question], index) =>
    paid(idOf(kind), hoursAgo(index) / 24, { kind, material, question, groupID: `reading-${kind}`, counsellorId: COUNSELLOR }),
  ),
  paid(490, 32, {
    kind: ReadingKind.tarot,
    material: [dealtTarot(9, 1), dealtTarot(10, 2), dealtTarot(8, 1)],
    question: '和好朋友渐渐疏远了，我该主动联系她吗？',
    groupID: 'reading-90',
    counsellorId: 2,
    finished: true,
  }),
])

alsoSeed(() => ({
  groups: OPEN.map(([kind]) => groupFor(readingById(idOf(kind))!, ...OTHER_READERS)),
  talk: OPEN.flatMap(([kind, , question, reply], index): Said[] => {
    const { detail } = readingById(idOf(kind))!
    const [group, hours] = [detail.groupID!, hoursAgo(index)]
    return [
      [settings.readingAccount, group, hours, openingCard(detail)],
      [String(CLIENT), group, hours - 0.02, question],
      [String(COUNSELLOR), group, hours - 0.5, reply],
    ]
  }),
}))
