import { currentMember } from '@/core/session'
import { shareLink } from '@/features/kit/sharing/links'
import { type Board, inRpx } from '@/features/kit/sharing/poster'
import { LOGO, type ShareData } from '@/features/kit/sharing/share'
import { hasAllCodes } from '@/features/money/checkout/sponsor'
import { modal } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { settings } from '@/platform/settings'
import type { LiveOnSale } from './kinds'

async function askForCodes() {
  const text = '您的二维码缺失,请到 QuarniAPP 去上传您的二维码'
  if ((await modal({ title: '提示', text, ok: '去上传' })) === 'ok') pages.open('/pages/min/yisuse/shangchuan')
}

export const linkTo = (id: string, istype: string, more?: object) =>
  shareLink('/pages/live/liveDetail/index', { open_id: id, istype, from_member_id: currentMember()?.id, ...more })

export function shareDataOf({ title, contents, thumb }: LiveOnSale, href: string, asSponsor: boolean): ShareData | undefined {
  const me = currentMember()
  if (asSponsor && !hasAllCodes(me)) return void askForCodes()
  return { title: contents, label: title, img_src: thumb, jztype: 4, href: asSponsor ? `${href}&share_id=${me?.id}` : href }
}

export function posterOf({ title, thumb }: LiveOnSale, href: string): Board {
  const { background, badge, ornament, play, codeFrame } = settings.livePoster
  const whole = { width: 670, height: 900 }
  const picture = (src: string, css: object) => ({ type: 'image', src, css: inRpx(css) }) as const
  const text = (words: string, css: object) => ({ type: 'text', text: words, css: inRpx({ color: '#333', ...css }) }) as const
  const face = { left: 32, top: 32, width: 80, height: 80, borderRadius: 40 }
  const cover = { left: 65, top: 170, width: 539, height: 320, borderRadius: 16, border: '3rpx solid #fff' }
  return {
    ...inRpx({ ...whole, borderRadius: 16 }),
    views: [
      picture(background, { left: 0, top: 0, ...whole }),
      picture(badge, { left: 542, top: 0, width: 128, height: 50 }),
      picture(LOGO, face),
      text(currentMember()?.nickname || '暂无', { left: 136, top: 39, fontSize: 28, fontWeight: 'bold' }),
      text('邀请您扫码', { left: 136, top: 80, fontSize: 24 }),
      picture(thumb || LOGO, { ...cover, mode: 'aspectFill' }),
      picture(ornament, { left: 551, top: 111, width: 103, height: 103 }),
      picture(play, { left: 43, top: 432, width: 56.4, height: 56.4 }),
      text(title ?? '', { left: 71, top: 520, width: 528, height: 90, fontSize: 32, lineHeight: 45, fontWeight: 'bold' }),
      picture(codeFrame, { left: 239, top: 740, width: 192, height: 78 }),
      { type: 'view', css: inRpx({ left: 255, top: 630, width: 160, height: 160, background: '#fff' }) },
      { type: 'qrcode', text: href, css: inRpx({ left: 263, top: 638, width: 144, height: 144 }) },
      text('————  由Quarnivox提供技术支持  ————', { left: 0, top: 840, width: 670, fontSize: 24, textAlign: 'center' }),
    ],
  }
}
