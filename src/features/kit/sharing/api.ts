import { main, type Numeric } from '@/core/endpoints'
import { device } from '@/platform/device'
import { http } from '@/platform/http'
import { settings } from '@/platform/settings'
import type { WeChatSignature } from '@/platform/weChatPage'

/** 1 an article, 2 a live broadcast, 3 a test or card reading */
export type ShareTaskType = 1 | 2 | 3
export const shareTaskPoints = main<{ type: ShareTaskType }, { integral: Numeric }>('/IntegralAll/shareTaskIntegral', {
  once: true,
})

export const SIGNATURE_PATH = '/weixin/weixin/getsignpackage'

/** Asked of the web address, since WeChat signs for the host that serves the page. */
export async function weChatSignature() {
  const url = `${settings.baseurl}/rest/2.0${SIGNATURE_PATH}`
  const { body } = await http.send({ url, form: { device: device.platform } })
  return body as { status?: Numeric; data?: WeChatSignature } | null
}
