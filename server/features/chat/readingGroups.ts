import { type DrawnCard, type NumberCodes, ReadingKind } from '@/features/chat/messages/readings'
import { writeCard } from '@/features/chat/sending/cards'
import { completeReading, readingOrder } from '@/features/chat/window/api'
import { same } from '@/platform/basics'
import { settings } from '@/platform/settings'
import { forMembers, refuse } from '@server/frame'
import { records } from '@server/messaging/records'
import { alsoSeed, membersOf, newGroup, type Said } from '@server/messaging/seed'
import { icon, poster } from '@server/samples/addresses'
import { finish } from '@server/world/consultationLife'
import { consultationOf } from '@server/world/consultations'
import { readingIn, readings } from '@server/world/readings'
import { isLinkMic, NO_ORDER } from '@server/world/rooms'
import { daysAgo } from '@server/world/state'

forMembers(readingOrder, ({ group_id }, member) => {
  const reading = readingIn(group_id)
  if (!reading || !records().groups.get(group_id)?.members.has(String(member.id))) return NO_ORDER
  return {
    data: {
      id: reading.id,
      member_id: reading.clientId,
      appraisal_id: String(reading.kind),
      is_affirm: Number(!reading.completed),
    },
  }
})

forMembers(completeReading, ({ group_id, order_id }, member) => {
  const reading = readingIn(group_id)
  if (!reading) {
    const order = consultationOf(member, order_id)
    return order?.clientId === member.id && isLinkMic(order) ? finish(order) : NO_ORDER
  }
  if (reading.clientId !== member.id || !same(reading.id, order_id)) return NO_ORDER
  if (reading.completed) return refuse('订单已完成，请勿重复操作')
  reading.completed = true
})

const READERS = ['3', '103', '108']

const tarot = (title: string, sequence: number, keywords: string, picture: number): DrawnCard => ({
  appraisal_id: ReadingKind.tarot,
  thumb: poster(picture, title),
  title,
  sequence,
  keywords,
})

const seen = { whatSeen1: '一条看不到尽头的路', whatSeen2: '安静的水面，有点孤单', whatSeen3: '天快亮了' }

const codes: NumberCodes = {
  appraisal_id: ReadingKind.numberCodes,
  personality: {
    password: 2,
    content1: '细腻、耐心，善于倾听。',
    content2: '容易迁就别人，忽略自己。',
    content3: '不太敢表达不同的意见。',
  },
  heart: { password: 4, content1: '渴望稳定，在意安全感。' },
  circumcenter: { password: 6, content1: '在别人眼里可靠而周到。' },
  subconscious: { password: 7, content1: '遇事喜欢先独自想清楚。' },
  later: { password: 3, content1: '会越来越乐于表达和分享。' },
  unite: [{ password: 246, content1: '在照顾别人中找到价值。', content2: '常常成为朋友倾诉的对象。' }],
}

const SEEDS: Record<number, [name: string, emblem: string, drawn: object, question: string, reply: string]> = {
  [ReadingKind.tarot]: [
    '塔罗解读',
    'sparkles-fill',
    [tarot('星星', 1, '希望、疗愈、平静', 1), tarot('月亮', 2, '走出不安、看清真相', 2), tarot('太阳', 1, '活力、坦率', 3)],
    '最近在考虑换工作，想听听老师们的看法。',
    '这三张牌像是在说：不安正在散去，可以多信任自己一点。',
  ],
  [ReadingKind.numberCodes]: [
    '数字密码',
    'counter-2-fill',
    codes,
    '想更了解自己的性格。',
    '你很会照顾别人，也记得留一点力气给自己。',
  ],
  [ReadingKind.handwriting]: [
    '笔迹分析',
    'quill-pen-fill',
    [{ appraisal_id: ReadingKind.handwriting, thumb: '/static/chat/handwriting.svg' }],
    '这是我昨晚写的几行字。',
    '字距舒展，收笔很轻，像是正在学着放松。',
  ],
  [ReadingKind.ohCards]: [
    'OH卡解读',
    'photo-album-fill',
    [4, 5, 6].map((picture, index) => ({ appraisal_id: ReadingKind.ohCards, thumb: poster(picture), ...(!index && seen) })),
    '看到第二张的时候，心里有点难过。',
    '愿意说说，那片水面让你想起了什么吗？',
  ],
}

alsoSeed(() => ({
  groups: readings().map(({ groupID, kind, clientId }) =>
    newGroup(groupID, SEEDS[kind]![0], settings.readingAccount, {
      avatar: icon(SEEDS[kind]![1]),
      createTime: daysAgo(10),
      joinOption: 'NeedPermission',
      members: membersOf(settings.readingAccount, String(clientId), ...READERS),
      client: String(clientId),
    }),
  ),
  talk: readings().flatMap(({ groupID, kind, clientId }, index): Said[] => {
    const [, , drawn, question, reply] = SEEDS[kind]!
    const hours = 150 + 20 * index
    return [
      [settings.readingAccount, groupID, hours, { type: 'TIMCustomElem', payload: writeCard('systemtljd', '', drawn) }],
      [String(clientId), groupID, hours - 0.02, question],
      ['103', groupID, hours - 0.5, reply],
    ]
  }),
}))
