import { main, type Numeric } from '@/core/endpoints'
import { device } from '@/platform/device'
import { addressOf, http } from '@/platform/http'
import type { WeChatSignature } from '@/platform/weChatPage'

/** 1 an article, 2 a live broadcast, 3 a test or card reading */
export type ShareTaskType = 1 | 2 | 3
export const shareTaskPoints = main<{ type: ShareTaskType }, { integral: Numeric }>('/IntegralAll/shareTaskIntegral', {
  once: 'untilHeard',
})

export const SIGNATURE_PATH = '/weixin/weixin/getsignpackage'

export async function weChatSignature() {
  const { body } = await http.send({ url: addressOf('rest', SIGNATURE_PATH), form: { device: device.platform } })
  return body as { status?: Numeric; data?: WeChatSignature } | null
}
