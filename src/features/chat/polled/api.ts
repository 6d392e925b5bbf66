import { type Numeric, rest } from '@/core/endpoints'

export interface PolledMessage {
  id: Numeric
  /** 1: the viewer's own. */
  type: Numeric
  member_thumb?: string
  content: string
}

type Listed = { response_data: { count: Numeric; list: PolledMessage[] } }

/** Page 1 holds the newest; within a page the oldest comes first. */
export const polledHistory = rest<{ to_member_id: string; page: number; num: number }, Listed>(
  '/subscribeNew/subscribeNew/getsubscribeNotice',
)
/** What the other has written since the last time; each message is told once. */
export const polledNews = rest<{ member_id: string }, Listed>('/subscribeNew/subscribeNew/getsubscribeNotice_news')
export const sendPolled = rest<{ to_member_id: string; content: string }>('/subscribeNew/subscribeNew/getsubscribeNoticeAdd', {
  once: 'untilHeard',
})
