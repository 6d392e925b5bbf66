/** A member's recommendation of Miravel. Who buys through its link earns them a commission. */
import type { UserInfo } from '@/core/member'
import { shareLink } from '@/features/kit/sharing/links'
import { type Board, DEFAULT_FACE, inRpx } from '@/features/kit/sharing/poster'
import type { ShareData } from '@/features/kit/sharing/share'
import { settings } from '@/platform/settings'
import type { MiravelMemberInfo } from './api'

const INK = '#333333'

export function recommendationOf(member: UserInfo, { txt1, txt2, txt3 }: MiravelMemberInfo = {}) {
  const href = `${shareLink('/pages/home/miravelMember/miravelMember')}?&share_id=${member.id}`
  const face = member.head_img || DEFAULT_FACE
  const data: ShareData = { title: txt2 ?? '', label: txt1 ?? '', img_src: face, jztype: 4, href }
  const ring = { borderRadius: '50%', border: '4rpx solid #ffffff', mode: 'aspectFill' } as const
  const board: Board = {
    width: '560rpx',
    height: '895rpx',
    borderRadius: '20rpx',
    views: [
      { type: 'image', src: settings.miravelPoster, css: inRpx({ left: 0, top: 0, width: 560, height: 895 }) },
      { type: 'image', src: face, css: inRpx({ left: 55, top: 248, width: 80, height: 80, ...ring }) },
      {
        type: 'text',
        text: member.nickname || '暂无',
        css: inRpx({ left: 142, top: 296, width: 400, fontSize: 26, fontWeight: 'bold', lineHeight: 26, color: INK }),
      },
      { type: 'text', text: txt3 ?? '', css: inRpx({ left: 51, top: 341, fontSize: 20, lineHeight: 50, color: INK }) },
      {
        type: 'view',
        css: inRpx({ left: 392, top: 692, width: 100, height: 100, borderRadius: 20, border: '2rpx solid #000000' }),
      },
      { type: 'qrcode', text: href, css: inRpx({ left: 399, top: 699, width: 84, height: 84 }) },
    ],
  }
  return { data, board }
}
