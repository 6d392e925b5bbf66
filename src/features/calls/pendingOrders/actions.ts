import { stepOn } from '@/core/current'
import { inCny } from '@/core/money'
import type { Paging } from '@/core/paging'
import { oneAtATime } from '@/core/taps'
import { confirmPending } from '@/features/counselling/booking/api'
import { same } from '@/platform/basics'
import { agrees, toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import * as api from './api'
import { PoolMode, PoolStatus, type ReceivingRecord } from './api'

export const Action = { hurry: 2, confirm: 4, cancel: 5, refuse: 9 } as const
export type PendingOrderAction = (typeof Action)[keyof typeof Action]

const needsSlots = ({ mode }: ReceivingRecord) => !same(mode, PoolMode.package) && !same(mode, PoolMode.group)

/** The buttons of a row; the last is the main one. */
export function actionsOf({ status, mode, type }: ReceivingRecord) {
  const inGroup = same(mode, PoolMode.group)
  const toConfirm = same(status, PoolStatus.toConfirm)
  const all: [offered: boolean, text: string, action: PendingOrderAction][] = [
    [same(status, PoolStatus.toDispatch) || (same(type, 1) && toConfirm && !inGroup), '取消订单', Action.cancel],
    [toConfirm && (same(type, 2) || inGroup), '拒绝', Action.refuse],
    [same(status, PoolStatus.toDispatch), '加速派发', Action.hurry],
    [toConfirm && same(mode, PoolMode.appointment), '预约时间', Action.confirm],
    [toConfirm && (same(mode, PoolMode.package) || inGroup), '确认', Action.confirm],
  ]
  return all.filter(([offered]) => offered).map(([, text, action]) => ({ text, action }))
}

/** What is asked before a step that can't be taken back. */
const QUESTIONS: Partial<Record<PendingOrderAction, (row: ReceivingRecord) => string>> = {
  [Action.cancel]: ({ price }) => `取消后 ${inCny(price)} 将原路退回，确定取消订单吗？`,
  [Action.refuse]: () => '拒绝后将为您重新寻找咨询师，确定拒绝吗？',
}

/** `change` is what the row shows until the list has been read again; without one the row leaves the list. */
const steps = {
  [Action.hurry]: { ask: api.hurryPending, done: '加急成功', change: { jiaji: api.URGENT } },
  [Action.confirm]: { ask: confirmPending, done: '确认成功', change: undefined },
  [Action.cancel]: { ask: api.cancelPending, done: '取消成功', change: { status: PoolStatus.refunded } },
  [Action.refuse]: { ask: api.refusePending, done: '拒绝成功', change: { status: PoolStatus.toDispatch } },
}

export const pendingOrderActions = (list: () => Paging<ReceivingRecord>) =>
  oneAtATime(async (row: ReceivingRecord, action: PendingOrderAction) => {
    if (action === Action.confirm && needsSlots(row)) {
      const query = { numss: row.num, member_id: row.to_member_id, daitype: row.id }
      return void pages.open('/pages/counsel/onlineCounsel/selectCounselTime-new', query)
    }
    const text = QUESTIONS[action]?.(row)
    if (text && !(await agrees({ title: '提示', text }))) return
    const { ask, done, change } = steps[action]
    if (!(await stepOn(list().again, ask({ id: row.id })))) return
    void toast(done, { icon: 'success' })
    if (change) Object.assign(row, change)
    else list().drop(row)
  })
