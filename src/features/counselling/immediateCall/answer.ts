/** What a counsellor's "yes" or "no" to an instant order tells its client. */
import { useImGlobal } from '@/core/imStore'
import { currentMember } from '@/core/session'
import { type PlatformError, same } from '@/platform/basics'
import { im, ImCode, Mark } from '@/platform/im'

export const Verdict = { accepted: 2, refused: 99 } as const

export interface Asked {
  fromUserID?: string
  product_id?: string
  order_number?: string
}

const complain = (title: string) => useImGlobal().showToast({ title, duration: 1000 })

/** Goes on after its page has closed. Whatever fails here, the verdict stands. */
export async function sendVerdict(verdict: number, { fromUserID = '', product_id = '', order_number = '' }: Asked) {
  const text = `roomId=&userID=${currentMember()?.id}&is_now_call=${verdict}&product_id=${product_id}&order_number=${order_number}`
  const found = await im
    .profiles([fromUserID])
    .catch((error: PlatformError) => (same(error.code, ImCode.noSuchUser) ? [] : undefined))
  if (!found?.length) return complain(found ? '用户不在线5' : '用户不在线6')
  const sent = await im.send(im.text({ type: 'C2C', id: fromUserID }, text, { mark: Mark.keep })).catch(() => undefined)
  if (!sent) complain('输入内容有误')
}
