import { device } from './device'
import { testSheet, toast } from './feedback'
import { launch } from './launch'
import { fileAt, saveToAlbum } from './media/files'
import { onLocalServer, settings } from './settings'

export type Provider = 'weixin' | 'qq' | 'sinaweibo'
export interface Share {
  to: string
  scene?: 'chat' | 'moments'
  kind: 'link' | 'picture' | 'text'
  title?: string
  summary?: string
  /** It may still be on its way: a phone shares or copies only within the tap. */
  image?: string | Promise<string | undefined>
  link?: string
}

const names: Record<Provider, string> = { weixin: '微信', qq: 'QQ', sinaweibo: '微博' }
const accounts = { 已绑定的账号: 'bound', 未绑定的账号: 'unbound', 未填手机号的会员: 'no-mobile' }

/** Undefined where the phone can't or won't share this. */
async function shareByPhone(data: ShareData) {
  if (!navigator.canShare?.(data)) return undefined
  try {
    await launch.stayInFront(navigator.share(data))
    return true
  } catch (error) {
    return (error as Error).name === 'AbortError' ? false : undefined
  }
}

async function sharePicture(picture: Share['image']) {
  const file = await fileAt((await picture) ?? '')
  const shared = await shareByPhone({ files: [new File([file.blob], file.name, { type: file.type })] })
  if (shared !== undefined) return shared
  await saveToAlbum(file)
  void toast('图片已下载，可发送给好友')
  return true
}

async function shareWords({ title, summary, link }: Share) {
  const shared = await shareByPhone({ title, text: summary, url: link || undefined })
  if (shared !== undefined) return shared
  const words = link || summary || title
  if (!words || !(await device.copy(words))) return false
  void toast(`${link ? '链接' : '内容'}已复制，可粘贴给好友`)
  return true
}

export const social = {
  /** Sharing works everywhere; a sign-in needs the provider's app. */
  targets: async (purpose: 'signIn' | 'share' = 'signIn') =>
    purpose === 'share' || onLocalServer() ? (Object.keys(names) as Provider[]) : [],

  /** Through the phone's own sharing; else the link is copied or the picture downloaded, and a toast says so. */
  share: (o: Share) => (o.kind === 'picture' && o.image ? sharePicture(o.image) : shareWords(o)).catch(() => false),

  async signIn(provider = 'weixin'): Promise<{ code?: string; openid?: string } | null> {
    const account = await testSheet(`${names[provider as Provider] ?? ''}登录`, accounts)
    if (account === null) return null
    return provider === 'weixin' ? { code: account } : { openid: account }
  },

  /** Opens the customer service's chat; false where this phone has none. */
  async customerService() {
    if (settings.customerServiceLink || !onLocalServer()) return device.openOutside(settings.customerServiceLink)
    return (await testSheet('微信客服', { 已打开会话: true, 未安装微信: false })) ?? true
  },
}
