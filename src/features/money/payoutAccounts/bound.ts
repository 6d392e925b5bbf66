import type { UserInfo } from '@/core/member'
import { agrees } from '@/platform/feedback'
import { pages } from '@/platform/pages'

const ACCOUNTS = {
  wechat: { field: 'wx_openid', bind_type: 3, missing: '未绑定微信号，请先绑定' },
  alipay: { field: 'alipay_account', bind_type: 1, missing: '未绑定支付宝号，请先绑定' },
} as const
export type PayoutAccount = keyof typeof ACCOUNTS

/** Older records hold the last two as text. */
const NONE = ['', 'undefined', 'null']

export const isBound = (account: PayoutAccount, member: Partial<UserInfo> | undefined) =>
  !NONE.includes(member?.[ACCOUNTS[account].field] ?? '')

/** Offers to bind a missing account, on a page above the one that needs it. */
export async function offerBinding(account: PayoutAccount) {
  const { missing, bind_type } = ACCOUNTS[account]
  if (await agrees({ title: '提示', text: missing })) pages.open('/pages/min/my/authentication', { bind_type })
}
