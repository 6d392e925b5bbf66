import type { UserInfo } from '@/core/member'
import { shareLink } from '@/features/kit/sharing/links'
import { type Board, DEFAULT_FACE, inRpx } from '@/features/kit/sharing/poster'
import { settings } from '@/platform/settings'

/** Whoever registers through its code is credited to the member. */
export function referralPoster({ id, head_img, nickname }: UserInfo): Board {
  const whole = { width: 690, height: 760 }
  const face = { left: 40, top: 40, width: 100, height: 100, borderRadius: 50, border: '6rpx solid #fff' }
  const link = shareLink('/pages/login/register', { from_member_id: id })
  return {
    ...inRpx({ ...whole, borderRadius: 20 }),
    views: [
      { type: 'image', src: settings.referralPoster, css: inRpx({ left: 0, top: 0, ...whole }) },
      { type: 'image', src: head_img || DEFAULT_FACE, css: inRpx({ ...face, mode: 'aspectFill' }) },
      {
        type: 'text',
        text: nickname || '暂无',
        css: inRpx({ left: 160, top: 75, fontSize: 36, fontWeight: 'bold', color: '#333' }),
      },
      { type: 'qrcode', text: link, css: inRpx({ left: 195, top: 230, width: 300, height: 300 }) },
    ],
  }
}
