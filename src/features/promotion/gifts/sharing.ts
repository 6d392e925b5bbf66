import { currentMember } from '@/core/session'
import { shareLink } from '@/features/kit/sharing/links'
import type { Board } from '@/features/kit/sharing/poster'
import type { ShareData } from '@/features/kit/sharing/share'
import { pages } from '@/platform/pages'
import { encrypt, routeText } from '@/platform/routes'
import { settings } from '@/platform/settings'
import type { Gift } from './kinds'

/** The coupon as a card in a chat: whoever taps it first has it. */
export function offerToFriend(coupon: Gift) {
  const { id, nickname } = currentMember()!
  const share_data = {
    img_src: settings.couponCard,
    label: '惊喜好券~',
    title: `您的好友${nickname}赠送了您一张${'type_txt' in coupon ? coupon.type_txt : '优惠券'}，点击去领取。`,
    href: encrypt(routeText('/pages/min/poster/courseGifts/courseGifts', { istype: 3 })),
    couponId: coupon.id,
    from_id: id,
  }
  pages.open('/TUIKit/TUI-Conversation/search/search', { isType: 10, share_data })
}

/** Offered to whoever has given the study membership: a link card, and a poster with its code. */
export function membershipInvitation(): { data: ShareData; board: Board } {
  const { id, head_img } = currentMember()!
  const href = shareLink('/pages/appDownload/index', { from_member_id: id })
  const whole = { width: '560rpx', height: '896rpx' }
  return {
    data: {
      title: '再送¥90会员升级券，限时领取',
      label: '免费领Quarn心卡 | 大咖课程免费看',
      img_src: head_img || settings.couponShareImage,
      href,
    },
    board: {
      ...whole,
      views: [
        { type: 'image', src: settings.giftPoster, css: { ...whole, left: 0, top: 0 } },
        { type: 'qrcode', text: href, css: { left: '231rpx', top: '736rpx', width: '100rpx', height: '100rpx' } },
      ],
    },
  }
}
