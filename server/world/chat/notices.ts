/** What waits for each member to see it. */
import type { NoticeLink } from '@/features/chat/noticeCounts/api'
import type { MoneyNotice } from '@/features/kit/notices/boxes'
import type { PushNotice } from '@/platform/push'
import { pushTo } from '../../messaging/pushes'
import { banner } from '../../samples/addresses'
import { isShown } from '../account/blocks'
import { call, WHO_IS_THERE } from '../counselling/emergencies'
import { daysAgo, nextId, state } from '../state'

interface Wording {
  title?: string
  /** Plain text. */
  text: string
  link?: keyof typeof NoticeLink
  /** The address to which it leads, where that is none of the links. */
  page?: string
}

export interface Notice extends Wording {
  id: number
  /** Unix seconds. */
  time: number
  read: boolean
}

interface Inbox {
  /** The newest first. */
  notices: Notice[]
  readAnnouncements: Set<number>
  /** Earnings that the member hasn't been told of. */
  money: (MoneyNotice & { sn?: string })[]
}

const inbox = (own: Partial<Inbox> = {}): Inbox => ({
  notices: [],
  readAnnouncements: new Set([2, 3]),
  money: [],
  ...own,
})

const EARNED = [
  { title: '语音咨询收入', amount: 24_000 },
  { title: '《21 天情绪自愈课》售出', amount: 6930 },
]

const FOR_CLIENTS: Wording[] = [
  { text: '您预约的咨询已被咨询师确认，请按时进入咨询室。', link: 'orders' },
  { title: '会员权益提醒', text: '开通会员后，咨询与课程可享专属折扣。', link: 'vip' },
  { title: '欢迎来到Quarnivox', text: '很高兴遇见你。无论今天过得怎样，这里总有人愿意听你说。' },
]

const FOR_COUNSELLORS: Wording[] = [
  { text: '您有一笔新的预约咨询，请及时确认。', link: 'sales' },
  { title: '收到新的评价', text: '来访者为您的咨询留下了评价，可在个人主页查看。' },
  { text: '一笔语音咨询已完成，收入已计入您的收益。', link: 'sales' },
  { title: '服务审核通过', text: '您发布的咨询服务已通过审核，现已上架。' },
  { title: '可预约时间提醒', text: '下周的可预约时间还没有设置，来访者暂时无法预约。' },
  { title: '认证通过', text: '恭喜，您的咨询师认证已通过。' },
]

const seededNotices = (wordings: Wording[], unread: number) =>
  wordings.map((wording, index): Notice => ({
    ...wording,
    id: index + 1,
    time: daysAgo(0.2 + index * 1.3),
    read: index >= unread,
  }))

const inboxes = state(
  () =>
    new Map([
      [1, inbox({ notices: seededNotices(FOR_CLIENTS, 2) })],
      [2, inbox({ notices: seededNotices(FOR_COUNSELLORS, 5), money: [...EARNED] })],
      [3, inbox({ notices: seededNotices(FOR_COUNSELLORS, 1) })],
    ]),
)

export function inboxOf(memberId: number) {
  if (!inboxes().has(memberId)) inboxes().set(memberId, inbox())
  return inboxes().get(memberId)!
}

export const sendNotice = (memberId: number, wording: Wording) =>
  void inboxOf(memberId).notices.unshift({ ...wording, id: nextId(), time: daysAgo(0), read: false })

/**
 * Sends a notice, and shows it on the member's phone, where open pages then read their records again. Does nothing where a
 * block stands between the two. `page` is where a tap leads, and `push` what the phone is told besides.
 */
export function tellMember(...news: Parameters<typeof tellParty>) {
  if (isShown(news[0])) tellParty(...news)
}

/** As `tellMember`, for news about the member's own order, money or work, which no block keeps from them. */
export function tellParty(memberId: number, wording: Wording, page = '', push: Partial<PushNotice> = {}) {
  sendNotice(memberId, { ...wording, page })
  pushTo(memberId, { content: wording.text, payload: { pages: page }, ...push })
}

/** The newest first; `content` is markup. */
export const announcements = state(() => [
  {
    id: 1,
    time: daysAgo(1),
    title: '夜间倾听：看看现在谁在',
    content: `<p>睡不着的夜里，不必一个人扛着。现在谁在，可以看${WHO_IS_THERE}。</p><p>如果撑不住，请随时拨打心理援助热线 ${call(12356)}；情况紧急请拨打 ${call(120)} 或 ${call(110)}。</p><p><img src="${banner(3, '夜间倾听', '说出来，会轻一点')}"></p>`,
  },
  {
    id: 2,
    time: daysAgo(12),
    title: '请勿在平台之外转账',
    content: '<p>所有咨询与课程都在平台内付款。<b>任何要求私下转账的行为</b>，都请向客服举报。</p>',
  },
  { id: 3, time: daysAgo(30), title: '', content: '<p>隐私政策已更新：咨询记录仅对你和你的咨询师可见。</p>' },
])
