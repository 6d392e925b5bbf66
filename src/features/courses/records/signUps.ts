/*
 * Works out what a sign-up's row says and offers. `offers` lists the buttons of a layout, each
 * with its condition, and `actionsOf` keeps those whose condition holds. Codes may come as numbers
 * or texts, so a row's fields are compared through `same`.
 */
import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'
import type { SignUpRow } from './rows'

export const Layout = { courses: 1, signUps: 2, sponsored: 3, lives: 5, catalogue: 9 } as const
/** The code of signing up, and the `loadingType` with which a tap on a row means it. */
export const SIGN_UP = 99
/** The codes of a row's buttons. */
export const Act = {
  students: 1,
  notify: 3,
  cancel: 4,
  rate: 5,
  rebook: 6,
  retrain: 7,
  referrer: 8,
  share: 9,
  details: 11,
} as const

const isAmong = (value: Numeric | undefined, ...codes: number[]) => codes.some(code => same(value, code))

export const isSeries = (row: SignUpRow) => same(row.tt, 2)
export const isPriced = (row: SignUpRow) => same(row.ybjz, 2)

/**
 * The first match wins, so the order counts: a refund hides a cancelled course, and attendance
 * hides a rebooking. Status 5 with `pstatus` 1 and `rebook` 0 has no text at all.
 */
export function stateOf({ status, pstatus, rebook }: SignUpRow): { text: string; look?: string } | undefined {
  if (isAmong(status, 3, 9)) return { text: '已退款' }
  if (!same(pstatus, 1)) return { text: '课程已取消', look: 'cancelled' }
  if (isAmong(status, 2, 4)) return { text: '已上课' }
  if (same(rebook, 1)) return { text: '已改签', look: 'rebooked' }
  return same(status, 1) ? { text: '已报课' } : undefined
}

/** Why a course on sale has no room for its reader. */
export function closedText({ is_me, is_full }: SignUpRow) {
  // Comes before the check for seats, so that a member enrolled in a full course reads that they
  // are in.
  if (same(is_me, 1)) return '已报课'
  return same(is_full, 1) ? '名额已满' : ''
}
/** Whoever has a seat may still get some for students. */
export const takesSignUps = ({ is_me, is_full, is_belv }: SignUpRow) =>
  !same(is_full, 1) && (!same(is_me, 1) || Number(is_belv) > 0)

type Offer = [code: number, text: string, offered: boolean]

/**
 * `layout` is compared strictly, so a caller who holds "3" as text has to convert it first.
 */
function offers(row: SignUpRow, layout: number): Offer[] {
  if (layout === Layout.sponsored)
    return [
      [Act.students, '学员', true],
      [Act.notify, '发送通知', true],
    ]
  if (layout === Layout.lives)
    return [
      [Act.retrain, '报课', same(row.id_buy, 1)],
      [Act.referrer, '推荐人', true],
      [Act.details, '查看详情', true],
    ]
  if (layout !== Layout.signUps || isSeries(row)) return []
  // Special places end here, so they can't be cancelled, rebooked or rated: 103 can be shared, and
  // 104 has no button.
  if (isAmong(row.is_quota_id, 103, 104)) return [[Act.share, '分享', same(row.is_quota_id, 103)]]
  // Cancelling and rebooking need status 1, rating needs 2 or 4, so rating doesn't appear beside
  // them.
  const standing = same(row.status, 1)
  return [
    [Act.cancel, '取消报课', isPriced(row) && standing && same(row.tui, 1)],
    [Act.rebook, '改签', same(row.rebook, 0) && standing],
    [Act.rate, '评价', isAmong(row.status, 2, 4)],
  ]
}

export const actionsOf = (row: SignUpRow, layout: number) =>
  offers(row, layout).flatMap(([code, text, offered]) => (offered ? { code, text } : []))
