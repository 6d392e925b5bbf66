import { SILENT } from '@/core/answers'
import { knownMember } from '@/core/memberRecord'
import { signedIn } from '@/core/session'
import { modal, toast } from '@/platform/feedback'
import { md5 } from '@/platform/md5'
import { pages } from '@/platform/pages'

export const PIN_LENGTH = 6

/** The paths that take the six digits as typed. All others take their digest. */
const AS_TYPED = [
  '/Margin/return_margin',
  '/Revenue/transfer',
  '/Deposit/deposit_out',
  '/Lives/user/pay_live',
  '/store/store/store_alipay',
  '/amount/amount/store_withdraw_alipay',
]

/** The `pay_password` that an endpoint expects. */
export const pinFor = ({ path }: { path: string }, pin: string) => (AS_TYPED.includes(path) ? pin : md5(pin))

export async function offerToSetPin() {
  const answer = await modal({ title: '提示', text: '您未设置密码请先设置后支付', cancel: false })
  if (answer === 'ok') pages.open('/pages/min/set/payPassword')
}

export const tellTyped = () => void toast('输入完成', { ms: 500 })

export const resetPin = () => pages.open('/pages/min/set/forgetPassword')

/** True, or the member has been shown the way to a PIN. */
export async function hasPin() {
  if (!signedIn()) return false
  if ((await knownMember(SILENT))?.pay_password) return true
  void offerToSetPin()
  return false
}
