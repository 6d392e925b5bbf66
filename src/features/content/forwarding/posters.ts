import { currentMember } from '@/core/session'
import type { ArticleHead } from '@/features/content/articles/api'
import { shareLink } from '@/features/kit/sharing/links'
import { type Board, DEFAULT_FACE, inRpx } from '@/features/kit/sharing/poster'
import { LOGO, type ShareData } from '@/features/kit/sharing/share'
import { settings } from '@/platform/settings'

export interface Poster {
  board: Board
  data: ShareData
}

const SUMMARY_LENGTH = 300

/** Its code opens the article. */
export function articlePoster({ id, title = '', content2, thumb1 }: ArticleHead, titleWidth: number): Poster {
  const { head_img, nickname } = currentMember() ?? {}
  const href = shareLink('/pages/home/article/article-item-new', { ids: id })
  const whole = { width: 560, height: 895 }
  const face = { left: 55, top: 248, width: 73, height: 73, borderRadius: 37 }
  const name = { left: 142, top: 296, width: 200, fontSize: 28, lineHeight: 28, fontWeight: 'bold', color: '#333' }
  const heading = { left: 40, top: 50, width: titleWidth, height: 200, fontSize: 40, lineHeight: 81, fontWeight: 'bold' }
  const summary = { left: 71, top: 424, width: 423, height: 201, fontSize: 24, lineHeight: 36, color: '#333' }
  return {
    data: { label: title, title: content2 ?? '', img_src: thumb1 || LOGO, jztype: 4, href },
    board: {
      ...inRpx({ ...whole, borderRadius: 20 }),
      views: [
        { type: 'image', src: settings.forwardPoster, css: inRpx({ left: 0, top: 0, ...whole }) },
        { type: 'image', src: head_img || DEFAULT_FACE, css: inRpx({ ...face, mode: 'aspectFill' }) },
        { type: 'text', text: nickname || '暂无', css: inRpx(name) },
        { type: 'text', text: title, css: inRpx({ ...heading, color: '#fff' }) },
        { type: 'text', text: content2?.slice(0, SUMMARY_LENGTH), css: inRpx(summary) },
        { type: 'qrcode', text: href, css: inRpx({ left: 420, top: 701, width: 78, height: 78 }) },
      ],
    },
  }
}

/** Its code invites to register, to the member's credit. */
export function picturePoster(src: string): Poster {
  const href = shareLink('/pages/login/register', { from_member_id: currentMember()?.id })
  const whole = { width: 660, height: 880 }
  return {
    data: { img_src: src, href },
    board: {
      ...inRpx({ ...whole, borderRadius: 20 }),
      views: [
        { type: 'image', src, css: inRpx({ left: 0, top: 0, ...whole, mode: 'aspectFill' }) },
        { type: 'qrcode', text: href, css: inRpx({ left: 548, top: 756, width: 80, height: 78 }) },
      ],
    },
  }
}
