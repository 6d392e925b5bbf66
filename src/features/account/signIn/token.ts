import { isOk, reasonOf } from '@/core/answers'
import type { Answer } from '@/core/endpoints'
import { setTokenStorage } from '@/core/session'
import { toast, withLoading } from '@/platform/feedback'
import { type Credentials, login } from './api'
import { deviceRecord } from './realName'

const NO_REGION = { province_id: '', province_name: '', city_id: '', city_name: '', area_id: '', area_name: '' }

/** Stores the token of an accepted sign-in, after ending the login before it. A refusal is told, and gives false. */
export function tookToken(answer: Answer<{ response_data: { access_token?: string } }>) {
  const token = isOk(answer) && answer.response_data?.access_token
  if (!token) return (void toast(reasonOf(answer)), false)
  setTokenStorage(token)
  return true
}

/** Once the token is stored, gives what was sent, without the password and the code. */
export async function signInByMobile({ code, password, ...who }: Credentials) {
  const record = { ...who, ...NO_REGION, ...(await deviceRecord()) }
  return tookToken(await withLoading('登录中', login({ ...record, code, password }))) ? record : undefined
}
