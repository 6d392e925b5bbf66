import { main, mirror, type Numeric } from '@/core/endpoints'

/** `prams` is the sent message as JSON text. */
export const recordPairMessage = mirror<{ prams: string }>('/api/setTwoChatHistory')

/** `MsgContent` is the payload and `info` the whole message, both as JSON text. */
export const recordGroupMessage = mirror<{ group_id: string; MsgType: string; MsgContent: string; ID: string; info?: string }>(
  '/api/sayGroupRecord',
)

export interface ChatPushRequest {
  /** The receiver of a one-to-one message. */
  id?: string
  group_id?: string
  title: string
  content: string
  force: true
  /** The presence key of the chat window that sent it; "chatsa" from any other page. */
  position: string
  open_url: string
}
export const chatPush = main<ChatPushRequest>('/FloorClass/pushData')

export interface ChatBuddySettings {
  /** 1 online, 2 offline */
  online: Numeric
  /** 1: in a talk with somebody just now. */
  talks?: Numeric
  /** 1: what is written burns after reading. */
  burn: Numeric
}
export const pairSettings = mirror<{ to_account: Numeric }, { data: ChatBuddySettings }>('/api/getTwoBuddy')
/** `burn` "1" on, "2" off */
export const editPairSettings = mirror<{ to_account: Numeric; burn: '1' | '2' }>('/api/editTwoBuddy')
