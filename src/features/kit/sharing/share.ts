import { quietly, reasonOf, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import type { LocalFile } from '@/platform/basics'
import { device } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { http } from '@/platform/http'
import { compressImage, saveToAlbum } from '@/platform/media'
import { pages } from '@/platform/pages'
import { encrypt } from '@/platform/routes'
import { social } from '@/platform/social'
import { shareTaskPoints, type ShareTaskType } from './api'
import { routeOfLink } from './links'
import type { ShareTarget } from './targets'

export interface ShareData {
  /** The headline. */
  label?: string
  /** The summary line. */
  title?: string
  img_src?: string
  /** Made with `shareLink`. */
  href?: string
  /** 1 a link card, 2 a picture */
  type?: number
  /** 4, from the Miravel and the live pages: the chat card is sent as that kind. */
  jztype?: number
  value?: number
  couponId?: Numeric
  from_id?: Numeric
}

export const LOGO = '/static/logo.svg'
export const PICTURE = 2
const SUMMARY_LENGTH = 20
const THUMBNAIL_BYTES = 20 * 1024

const isLocalFile = (address = '') => /^(blob:|_doc)/.test(address)

/** WeChat on iOS refuses a large thumbnail. Trouble with shrinking it never stops the share. */
async function thumbnailOf(address: string | undefined) {
  if (device.platform !== 'ios' || !address || isLocalFile(address)) return address
  try {
    const { status, file } = await http.download(address)
    if (status !== 200) return address
    const small = await compressImage(file, { quality: 40, width: 100, height: 100 })
    return small.size < THUMBNAIL_BYTES ? small.path : address
  } catch {
    return address
  }
}

/** To WeChat, QQ or Weibo; true when it went out. */
export function shareOutside(target: ShareTarget, { type, label, title = '', img_src, href }: ShareData) {
  const common = {
    to: target.id,
    scene: target.type === 'WXSenceTimeline' ? 'moments' : 'chat',
    title: label,
    link: href,
  } as const
  if (type === PICTURE) return social.share({ ...common, kind: 'picture', summary: title, image: img_src })
  const summary = [...title].slice(0, SUMMARY_LENGTH).join('')
  return social.share({ ...common, kind: 'link', summary, image: target.id === 'sinaweibo' ? '' : thumbnailOf(img_src) })
}

const PICKER = '/TUIKit/TUI-Conversation/search/search'

/** Opens the conversation picker. `href` is a share link or a bare route. A picture goes out as one, without a link. */
export function shareInApp(data: ShareData) {
  if (data.type === PICTURE) return pages.open(PICKER, { isType: 9 }, { note: { picture: data.img_src } })
  // A chat card is always a link, and the other side can't see a file on this phone.
  const card = { ...data, type: 1, img_src: isLocalFile(data.img_src) ? LOGO : data.img_src }
  const share_data = { ...card, href: encrypt(routeOfLink(data.href ?? '')) }
  return pages.open(PICKER, { isType: 9, share_data })
}

/** The `is_share` handler of a page that rewards sharing; `show` is the global popup's `ShowOrValue`. */
export const rewardShare = (type: ShareTaskType, show: (points: number) => unknown) => async (_: unknown, shared: boolean) => {
  const answer = shared && (await quietly(shareTaskPoints({ type })))
  // Who shares as a visitor isn't sent to the sign-in for it.
  if (!answer || !succeeded(answer, { loggedOut: () => toast(reasonOf(answer)) })) return
  const points = Number(answer.integral) || 0
  if (points > 0 || type !== 3) show(points)
}

export const keepPoster = (file: LocalFile | string) =>
  saveToAlbum(file).then(
    () => toast('保存成功', { icon: 'success' }),
    () => toast('保存失败，请重试'),
  )
