import { rest } from '@/core/endpoints'
import type { Proof } from '@/features/credentials/api'

/** Every PIN travels as its digest. `is_reset` 1: set without the old PIN; 0: changed, with `old_pay_password`. */
export const savePin = rest<{ pay_password: string; re_pay_password: string; is_reset: 0 | 1; old_pay_password?: string }>(
  '/user/user/edit_member_paypassword',
)
export const checkSmsCode = rest<Proof>('/user/user/check_sms_code')
