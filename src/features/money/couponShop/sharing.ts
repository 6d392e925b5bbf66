import type { UserInfo } from '@/core/member'
import { shareLink } from '@/features/kit/sharing/links'
import type { Board } from '@/features/kit/sharing/poster'
import type { ShareData } from '@/features/kit/sharing/share'
import { settings } from '@/platform/settings'
import type { Campaign } from './api'

/** The member's invitation to the shop, as a link card and as a poster. */
export function invitationOf(member: UserInfo, texts?: Campaign['tt']): { set_share_data: ShareData; board: Board } {
  const href = shareLink('/pages/min/roll_package/hud', { from_member_id: member.id })
  const whole = { width: '560rpx', height: '896rpx' }
  return {
    set_share_data: { title: texts?.txt1, label: texts?.txt2, img_src: member.head_img || settings.couponShareImage, href },
    board: {
      ...whole,
      views: [
        { type: 'image', src: settings.couponPoster, css: { ...whole, left: 0, top: 0 } },
        { type: 'qrcode', text: href, css: { left: '231rpx', top: '736rpx', width: '100rpx', height: '100rpx' } },
      ],
    },
  }
}
