/** Business messages travel as custom elements: how they are written, and how they are read back as cards. */
import type { Numeric } from '@/core/endpoints'
import { minutesAndSeconds, withHours } from '@/core/time'
import { same } from '@/platform/basics'
import type { ImMessage } from '@/platform/im/types'
import { readJson } from '@/platform/routes'

export interface ChatCustomMessage {
  /** The name of a kind, or the JSON text of a record. */
  data: string
  description: string
  /** The kind's fields as JSON text. */
  extension: string
}

export const ShareKind = { invitation: 1, personalResult: 2, largePicture: 4 } as const
/** The `data` of a centred grey line, whose words are the `description`. */
export const TIP = 'TIMGroupMsgElem'

interface Link {
  title: string
  /** A route of the app with its query. */
  pageUrl: string
  imageUrl: string
}

export interface ChainEntry {
  nickname: string
  member_id: Numeric
  content: string
}

/** The fields of each kind. */
export interface Extensions {
  order: { title: string; imageUrl: string; price: Numeric }
  share: Link & { type: Numeric }
  coupon: Link & { couponId: Numeric; from_id: Numeric; type?: Numeric }
  watermark: { imageUrl: string; watermark_id: Numeric }
  wordChain: {
    id: Numeric
    name: string
    content: string
    pageUrl: string
    join: ChainEntry[]
    type: Numeric
    join_count: Numeric
    is_join: Numeric
    member_id: Numeric
    group_id: Numeric
    status: Numeric
  }
  systemxjz: Link & { type: Numeric }
  systemtljd: object
  consultion: { title: string; item: { key: string }[]; description: string }
  evaluation: { score: Numeric; comment: string }
}

export const writeCard = <Kind extends keyof Extensions>(
  kind: Kind,
  description: string,
  fields: Extensions[Kind],
): ChatCustomMessage => ({ data: kind, description, extension: JSON.stringify(fields) })

export const writeTip = (text: string): ChatCustomMessage => ({ data: TIP, description: text, extension: '' })

type Given = Record<string, unknown>

// Anybody can write a card: nothing in it is taken to be what it should be.
const text = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '')
const rows = (value: unknown) => (Array.isArray(value) ? value : []).map((row: Given | null) => row ?? {})
const texts = <Name extends string>(given: Given, ...names: Name[]) =>
  Object.fromEntries(names.map(name => [name, text(given[name])])) as Record<Name, string>

const link = (given: Given) => ({ ...texts(given, 'title', 'pageUrl', 'imageUrl'), nums: Number(given.type) || 0 })

const readers = {
  order: (given: Given) => ({ ...texts(given, 'title', 'imageUrl'), price: text(given.price) || '0' }),
  share: link,
  watermark: (given: Given) => texts(given, 'watermark_id', 'imageUrl'),
  coupon: (given: Given) => texts(given, 'title', 'pageUrl', 'imageUrl', 'couponId', 'from_id'),
  wordChain: (given: Given) => ({
    ...texts(given, 'name', 'pageUrl', 'join_count', 'is_join', 'id', 'member_id', 'group_id', 'status'),
    title: text(given.content),
    jlType: text(given.type),
    join: rows(given.join).map(entry => texts(entry, 'nickname', 'member_id', 'content')),
  }),
  systemxjz: link,
  systemtljd: (reading: object) => ({ reading }),
  consultion: (given: Given) => ({ ...texts(given, 'title', 'description'), item: rows(given.item).map(row => text(row.key)) }),
  evaluation: (given: Given, title: string) => ({ title, score: Number(given.score) || 0, description: text(given.comment) }),
} satisfies Record<keyof Extensions, unknown>

type Readers = typeof readers
export type CustomCard =
  | { [Kind in keyof Readers]: { type: Kind; description: string } & ReturnType<Readers[Kind]> }[keyof Readers]
  | { type: 'group_create' | 'c2cCalling' | 'groupCalling' | 'notSupport'; text: string }
export type CardOf<Kind extends CustomCard['type']> = CustomCard & { type: Kind }

export const CALL_BEGINS = '发起通话'
const CallSignalAction = { startedOrEnded: 1, cancelled: 2, accepted: 3, rejected: 4, unanswered: 5 } as const
const SWITCHES: Partial<Record<string, string>> = { switchToAudio: '切换语音通话', switchToVideo: '切换视频通话' }

const lengthText = (seconds: number) => (seconds < 3600 ? minutesAndSeconds(seconds) : withHours(seconds))

type Custom = Pick<ImMessage, 'conversationType'> & { payload: ChatCustomMessage }

export function extractCallingInfoFromMessage({ payload }: Pick<Custom, 'payload'>) {
  const record = readJson<Given>(payload.data)
  if (!record || !same(record.businessID, 1)) return ''
  const { call_end, data } = readJson<{ call_end?: Numeric; data?: { cmd?: string } }>(text(record.data)) ?? {}
  const seconds = Number.parseFloat(text(call_end))
  const switched = Object.hasOwn(SWITCHES, text(data?.cmd)) ? SWITCHES[text(data?.cmd)] : undefined

  switch (Number(record.actionType)) {
    case CallSignalAction.startedOrEnded:
      if (record.groupID) return '结束群聊'
      return seconds >= 0 ? `通话时长：${lengthText(seconds)}` : (switched ?? CALL_BEGINS)
    case CallSignalAction.cancelled:
      return '取消通话'
    case CallSignalAction.accepted:
      return switched ?? '已接听'
    case CallSignalAction.rejected:
      return '拒绝通话'
    case CallSignalAction.unanswered:
      return switched ?? '无应答'
    default:
      return ''
  }
}

/** A name for messages that only the app reads: the order of a starting call, and a need sent to a counsellor. */
export function signalName({ data }: Pick<ChatCustomMessage, 'data'>) {
  const { callType, RecommendedIM } = readJson<Given>(data) ?? {}
  if (same(callType, 2)) return '语音通话'
  if (same(callType, 1)) return '视频通话'
  return same(RecommendedIM, 2) ? '推荐咨询师' : undefined
}

function recordCard(message: Custom): CustomCard {
  const record = readJson<Given>(message.payload.data) ?? {}
  if (record.businessID === 'group_create') return { type: 'group_create', text: `${text(record.content)}成功` }
  if (!same(record.businessID, 1)) return { type: 'notSupport', text: signalName(message.payload) ?? '[自定义消息]' }
  const told = extractCallingInfoFromMessage(message)
  return { type: message.conversationType === 'GROUP' ? 'groupCalling' : 'c2cCalling', text: told }
}

/** Reads a custom message as a card. What can't be read becomes a card that says so. */
export function parseCustom(message: Custom): CustomCard {
  const { data, description, extension } = message.payload
  if (data === 'group_create') return { type: data, text: text(extension) }
  const given = Object.hasOwn(readers, data) && readJson<Given>(extension)
  if (!given) return recordCard(message)
  const read: (given: Given, description: string) => object = readers[data as keyof Readers]
  return { type: data, description: text(description), ...read(given, text(description)) } as CustomCard
}
