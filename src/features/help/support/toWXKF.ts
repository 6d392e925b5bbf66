import { listOf, succeeded } from '@/core/answers'
import { documentSet } from '@/features/help/documents/api'
import { permittedOnAndroid } from '@/features/kit/permissions/permitted'
import { device } from '@/platform/device'
import { agrees, toast, withLoading } from '@/platform/feedback'
import { social } from '@/platform/social'

/** The set of documents that holds the customer service's telephone number. */
export const SERVICE_NUMBER = 10

export async function dialService(number: string) {
  if ((await permittedOnAndroid('CALL_PHONE')) && !(await device.dial(number))) void toast('暂时无法拨打电话')
}

/** Opens the customer-service chat in WeChat; where there is none, it offers the telephone number. */
export async function toWXKF() {
  if (await social.customerService()) return
  const answer = await withLoading('', documentSet({ type: SERVICE_NUMBER }))
  if (!succeeded(answer)) return
  const number = listOf(answer.response_data?.lists)[0]?.content
  if (!number) void toast('暂无客服电话')
  else if (await agrees({ title: '联系客服', text: `客服电话：${number}`, ok: '拨打' })) await dialService(number)
}
