/** What WeChat's built-in browser gives to a page shown in it. */
import { PlatformError } from './basics'
import { settings } from './settings'

export interface WeChatSignature {
  appId: string
  timestamp: number | string
  nonceStr: string
  signature: string
}

const host = globalThis as { wx?: { config(options: object): void } }

const loadScript = (src: string) =>
  new Promise((onload, failed) => {
    const onerror = () => failed(new PlatformError('transport', '网络连接失败'))
    document.head.append(Object.assign(document.createElement('script'), { src, onload, onerror }))
  })

export const weChatPage = {
  isInside: () => /micromessenger/i.test(navigator.userAgent),

  /** Lets the button work that opens the app from a page inside WeChat. */
  async configure({ appId, timestamp, nonceStr, signature }: WeChatSignature) {
    if (!host.wx && settings.weChatScript) await loadScript(settings.weChatScript)
    const wanted = { jsApiList: ['menuItem:share:facebook'], openTagList: ['wx-open-launch-app'] }
    host.wx?.config({ appId, timestamp, nonceStr, signature, ...wanted })
  },

  /** Tells whatever page frames this one that the app has taken over. It holds nothing private. */
  announceLaunch: () => window.top?.postMessage({ type: '986369' }, '*'),
}
