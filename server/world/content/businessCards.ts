/** The business cards and postscripts that members attach to their articles. */
import type { BusinessCard, Postscript } from '@/features/content/attachments/api'
import { same } from '@/platform/basics'
import { memberById } from '../account/members'
import { state } from '../state'

export interface Shelf<Row> {
  /** The member's own list, to be changed in place. The first is the one in use. */
  of(memberId: number): Row[]
  find(memberId: number, id: unknown): Row | undefined
}

function shelf<Row extends { id: unknown }>(seed: () => Record<number, Row[]>): Shelf<Row> {
  const byMember = state(seed)
  const of = (memberId: number) => (byMember()[memberId] ??= [])
  return { of, find: (memberId, id) => of(memberId).find(row => same(row.id, id)) }
}

function cardOf(id: number, title: string): BusinessCard {
  const { nickname, mobile, head_img } = memberById(id)!
  return { id, title, name: nickname, mobile, thumb: head_img, ewm: '/local/contact-code.svg' }
}

export const businessCards = shelf(() => ({ 2: [cardOf(2, '情绪与压力咨询师')], 3: [cardOf(3, '催眠讲师')] }))

export const postscripts = shelf<Postscript>(() => ({
  2: [{ id: 2, title: '关于我', content: '从业十二年，专注情绪与亲密关系。\n如果这篇文章让你想到了什么，欢迎来和我聊聊。' }],
  3: [{ id: 3, title: '写在后面', content: '我是陈知远，教催眠，也陪人好好睡觉。每周三晚，直播间见。' }],
}))
