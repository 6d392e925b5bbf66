import { succeeded } from '@/core/answers'
import { UNREADABLE } from '@/core/endpoints'
import { HeartConvert } from '@/features/content/forwarding/api'
import { isPost } from '@/features/kit/routes/openers'
import { toast, withLoading } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import type { OwnArticle } from './api'

/** Opens an own article in its editor. A post is turned into an article first. */
export async function editArticle(row: OwnArticle) {
  let infos = row
  if (isPost(row)) {
    const answer = await withLoading('加载中', HeartConvert({ id: row.id }))
    if (!succeeded(answer)) return
    if (!answer.data) return void toast(UNREADABLE)
    infos = answer.data
  }
  pages.open('/pages/min/yisuse/writeArticle', { istype: 2 }, { note: { infos } })
}
