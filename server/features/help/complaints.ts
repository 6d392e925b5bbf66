import { fileComplaint, REASONS } from '@/features/help/complaints/api'
import { forMembers, refuse } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import { articleById, caseById } from '@server/world/content/articles'
import { courseById } from '@server/world/courses/courses'
import { nextId, state } from '@server/world/state'

const article = { type: 1, id: 1 }
examples({
  '/pages/min/yisuse/jubao': { query: { ...article, member_id: 2 } },
  '/pages/min/yisuse/jubaomains': { query: { ...article, item: REASONS[5] } },
})

const KINDS: Record<string, { name: string; title?(id: string): string | undefined }> = {
  1: { name: '文章', title: id => articleById(id)?.title },
  2: { name: '直播' },
  3: { name: '课程', title: id => courseById(id)?.title },
  4: { name: '直播间' },
  11: { name: '案例', title: id => caseById(id)?.title },
  12: { name: '聊天' },
}

interface Complaint {
  id: number
  memberId: number
  about: string
  reason: string
  text: string
  pictures: string[]
}
/** Those that nobody has looked at yet. */
export const complaints = state((): Complaint[] => [])

forMembers(fileComplaint, ({ type, object_id, title, info, thumb }, { id: memberId }) => {
  const kind = KINDS[type]
  if (!kind || !object_id) return refuse('举报的内容不存在')
  if (!title || !info) return refuse('举报理由不能为空')
  const about = `${kind.name} ${kind.title?.(object_id) ?? object_id}`
  const pictures = thumb.split(',').filter(Boolean).slice(0, 3)
  complaints().push({ id: nextId(), memberId, about, reason: title, text: info, pictures })
  return { msg: '举报成功' }
})

const settle = (complaint: Complaint) => void complaints().splice(complaints().indexOf(complaint), 1)
reviewed<Complaint>('complaint', {
  title: '举报',
  waiting: complaints,
  member: ({ memberId }) => memberId,
  facts: ({ about, reason, text, pictures }) => ({ 对象: about, 原因: reason, 描述: text, 图片: pictures }),
  pass: settle,
  reject: settle,
})
