/** What each kind of ticket list shows of a row, and where its taps lead. */
import { BY_APPOINTMENT, openLiveProduct, openRoomNews } from '@/features/kit/liveEntry/liveEntry'
import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'
import { type LiveTicketRow, TicketStatus } from './api'

/** The `is_type` of a list. */
export const TicketList = { own: 0, packs: 1, log: 3, toClaim: 9 } as const
export type TicketListKind = (typeof TicketList)[keyof typeof TicketList]

export const Action = { send: 3, claim: 11 } as const

export interface TicketLook {
  lines: string[]
  /** In place of the state, while the ticket can be used. */
  button?: string
  action?: number
  state?: string
  open?(): unknown
}

const STATES: Record<number, string> = { [TicketStatus.used]: '已使用', [TicketStatus.expired]: '已过期' }

export function lookOf(row: LiveTicketRow, kind: TicketListKind): TicketLook {
  const { id, number, info = '', tjtime, num, over, classtitle = '', name, lecturer_id: member_id, roomnumber: roomId } = row
  const state = STATES[Number(row.status)]
  const time = tjtime ? [`直播时间：${tjtime}`] : []
  const numbered = [`编号：${number ?? ''}`, info]

  if (kind === TicketList.packs) {
    const open = () => pages.open('/pages/min/chenh/item', { vote_id: id })
    return {
      lines: [`${num ?? 0}张 剩余：${over ?? 0}`, classtitle],
      button: '发放',
      action: Action.send,
      state,
      ...(Number(over) < Number(num) && { open }),
    }
  }
  if (kind === TicketList.log) return { lines: [...numbered, `领取人：${name ?? ''}`], state: state ?? '待使用' }
  if (kind === TicketList.toClaim) {
    const claimed = Number(row.status) === TicketStatus.used
    return { lines: [info, ...time], button: '领取', action: Action.claim, state: claimed ? '已领取' : state }
  }
  const open = () =>
    row.live_id ? openLiveProduct(row.live_id, same(row.live_type, 2) ? BY_APPOINTMENT : {}) : openRoomNews(roomId, member_id)
  return { lines: [...numbered, ...time], state: state ?? '使用', open }
}
