import { ArticleStatus } from '@/features/content/forwarding/api'
import type { OwnVideo } from '@/features/content/works/api'
import { publishWork, WorkKind } from '@/features/content/writing/api'
import { same } from '@/platform/basics'
import { forMembers, refuse } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { allWorks, heldWorks, type Work, works } from '@server/world/content/articles'
import { rewardPublishing } from '@server/world/content/publishing'
import { drop, daysAgo, nextId } from '@server/world/state'

const MY_WORKS = '/pages/CreatorCenter/Mywork/Mywork'
examples({
  '/pages/CreatorCenter/index': { visitors: true },
  '/pages/min/yisuse/isuse': { as: '13800000002' },
  [MY_WORKS]: { query: { type: 1 }, as: '13800000002' },
})

const ownVideo = (work: Work, member: Member): OwnVideo => ({
  id: work.id,
  title: work.title,
  info: work.paragraphs.join('\n'),
  thumb1: work.video,
  thumb2: work.picture,
  z_type: work.ofCourse ? 2 : 1,
  zan: work.likes,
  member_id: member.id,
  member_head_img: member.head_img,
  member_nickname: member.nickname,
  remarks: work.rejection,
})

/** What waits for its review is in neither list. */
const LISTS: Record<string, () => Work[]> = {
  [ArticleStatus.published]: works,
  [ArticleStatus.rejected]: () => heldWorks().filter(({ rejection }) => rejection),
}

export const ownVideos = (member: Member, status: string) =>
  (LISTS[status]?.() ?? [])
    .filter(({ authorId }) => authorId === member.id)
    .sort((a, b) => b.published - a.published)
    .map(work => ownVideo(work, member))

const take = <Row>(rows: Row[], row: Row) => drop(rows, one => one === row)

/** A changed work waits for another review, as a new one does. */
forMembers(publishWork, ({ id, type, title, info, thumb1, thumb2 }, member) => {
  const earlier = [...works(), ...heldWorks()].find(one => same(one.id, id) && one.authorId === member.id)
  if (Number(id) && !earlier) return refuse('只能修改自己的作品')
  if (![title, info, thumb1, thumb2].every(text => text.trim())) return refuse('资料不完整')
  const fresh = { id: nextId(), authorId: member.id, classId: 0, views: 0, likes: 0, forwards: 0 }
  const sent = {
    title: title.slice(0, 30),
    paragraphs: [info.slice(0, 300)],
    video: thumb1,
    picture: thumb2,
    ofCourse: same(type, WorkKind.course),
    published: daysAgo(0),
  }
  if (earlier) for (const list of [allWorks(), heldWorks()]) take(list, earlier)
  heldWorks().unshift({ ...(earlier ?? fresh), ...sent, rejection: undefined })
  const msg = '已提交审核，通过后显示在“我的作品”的“已发布”中'
  const { integral } = earlier ? {} : rewardPublishing(member)
  return { msg, intdata: integral ? { code: 1, integral, title: `作品已提交，获得${integral}个Davoder` } : { code: 0 } }
})

reviewed('work', {
  title: '视频作品',
  page: `${MY_WORKS}?type=2`,
  waiting: () => heldWorks().filter(({ rejection }) => !rejection),
  member: ({ authorId }) => authorId,
  facts: ({ title, paragraphs, picture, video }) => ({ 标题: title, 描述: paragraphs.join(), 封面: [picture], 视频: video }),
  pass(work) {
    take(heldWorks(), work)
    allWorks().unshift(work)
  },
  reject: (work, reason) => void (work.rejection = reason),
})
