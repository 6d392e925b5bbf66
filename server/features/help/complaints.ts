import { ShelfState } from '@/features/counselling/offers/api'
import { fileComplaint, REASONS } from '@/features/help/complaints/api'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { forMembers, refuse } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import { endShow } from '@server/world/calls/meetings'
import { tellMember } from '@server/world/chat/notices'
import { allArticles, articleById, caseById } from '@server/world/content/articles'
import { tellReaders } from '@server/world/content/publishing'
import { ifOnShelf } from '@server/world/counselling/shelf'
import { courseById } from '@server/world/courses/courses'
import { liveProducts, roomByNumber, roomOfRecord } from '@server/world/live/lives'
import { pastShow } from '@server/world/live/recordings'
import { drop, nextId, state } from '@server/world/state'

const article = { type: 1, id: 1 }
examples({
  '/pages/min/yisuse/jubao': { query: { ...article, member_id: 2 } },
  '/pages/min/yisuse/jubaomains': { query: { ...article, item: REASONS[5] } },
})

interface Content {
  title: string
  authorId: number
  takeDown(reason: string): void
  /** Where its author finds it afterwards, and can mend it. */
  page?: string
}

const worksOf = (type: number) => routeText('/pages/CreatorCenter/Mywork/Mywork', { type })

/** Taken down, an article stays in its author's list of rejected ones, and each copy in the list of whoever forwarded it. */
function articleOf(id: string): Content | undefined {
  const article = articleById(id)
  if (!article) return
  const page = worksOf(1)
  function takeDown(reason: string) {
    article!.rejection = reason
    for (const copy of allArticles().filter(({ source, rejection }) => source === article && !rejection)) {
      copy.rejection = `原文因“${reason}”下架`
      const text = `您转发的文章“${copy.title}”已下架：原文因“${reason}”被举报，经核实已下架。`
      tellMember(copy.authorId, { title: '内容下架', text }, page)
    }
  }
  return { ...article, takeDown, page }
}

function liveClassOf(id: string): Content | undefined {
  const product = liveProducts().find(one => same(one.id, id))
  return product && { ...product, authorId: product.anchorId, takeDown: () => drop(liveProducts(), one => one === product) }
}

function courseOf(id: string): Content | undefined {
  const course = ifOnShelf(courseById(id))
  return course && { ...course, authorId: course.teacherId, takeDown: () => void (course.shelf = ShelfState.deleted) }
}

/** Taking down a show ends it if it still runs, and hides its recording from all but the anchor. */
function showOf(id: string): Content | undefined {
  const show = roomOfRecord(id)?.show ?? pastShow(id)
  const room = show && roomByNumber(show.roomNumber)
  if (!room) return
  function takeDown() {
    if (room!.show === show) endShow(room!)
    show!.recording!.hidden = true
  }
  return { title: show.title, authorId: room.anchorId, takeDown }
}

function caseOf(id: string): Content | undefined {
  const one = caseById(id)
  if (!one) return
  function takeDown(reason: string) {
    one!.rejection = reason
    tellReaders(one!)
  }
  return { ...one, takeDown, page: worksOf(3) }
}

/** What the platform can take down; words in a chat are between those who are in it. */
const KINDS: Record<string, { name: string; find?(id: string): Content | undefined }> = {
  1: { name: '文章', find: articleOf },
  2: { name: '直播', find: liveClassOf },
  3: { name: '课程', find: courseOf },
  4: { name: '直播间', find: showOf },
  11: { name: '案例', find: caseOf },
  12: { name: '聊天' },
}

interface Complaint {
  id: number
  memberId: number
  about: { type: string; id: string }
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
  const pictures = thumb.split(',').filter(Boolean).slice(0, 3)
  complaints().push({ id: nextId(), memberId, about: { type, id: object_id }, reason: title, text: info, pictures })
  return { msg: '举报成功' }
})

const settle = (complaint: Complaint) => drop(complaints(), one => one === complaint)

/** Others may have reported the same, and it is gone then. */
function takeDown({ about, reason }: Complaint) {
  const { name, find } = KINDS[about.type]!
  const content = find?.(about.id)
  if (!content) return
  content.takeDown(reason)
  const { authorId, title, page } = content
  const mended = page ? '您可以在“已拒绝”中修改后重新发布。' : ''
  tellMember(authorId, { title: '内容下架', text: `您的${name}“${title}”因“${reason}”被举报，经核实已下架。${mended}` }, page)
}

reviewed<Complaint>('complaint', {
  title: '举报',
  waiting: complaints,
  member: ({ memberId }) => memberId,
  facts({ about: { type, id }, reason, text, pictures }) {
    const { name, find } = KINDS[type]!
    return { 对象: `${name} ${find?.(id)?.title ?? id}`, 原因: reason, 描述: text, 图片: pictures }
  },
  pass(complaint) {
    takeDown(complaint)
    settle(complaint)
  },
  reject: settle,
})
