import { addCase, caseInfo, type CaseToSave, CaseUse, editCase, NO_PIN, unlockCase } from '@/features/content/cases/api'
import { caseTalks } from '@/features/content/comments/api'
import { FavouriteKind } from '@/features/mine/lists/api'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { answer, forMembers, paged, Refusal, refuse, type Sent } from '@server/frame'
import { examples } from '@server/routeList'
import { goneFor } from '@server/world/account/blocks'
import { isFavourite } from '@server/world/account/favourites'
import { isFollowing } from '@server/world/account/follows'
import { type Member, memberById } from '@server/world/account/members'
import { tellMember } from '@server/world/chat/notices'
import { allCases, ARTICLE_CLASSES, type Case, caseById, caseFor } from '@server/world/content/articles'
import { commentsOn } from '@server/world/content/comments'
import { rewardPublishing } from '@server/world/content/publishing'
import { caseRow } from '@server/world/content/rows'
import { counsellorById } from '@server/world/counselling/counsellors'
import { pinRefusal } from '@server/world/money/wallet'
import { movePoints } from '@server/world/points/ledger'
import { daysAgo, nextId } from '@server/world/state'
import { caseLikes, GONE, talkRow } from './comments'
import { countRead } from './reading'

examples({
  '/pages/home/article/case-item': { query: { ids: 102 }, visitors: true },
  '/pages/CreatorCenter/Releasecase/Releasecase': { query: { id: 101 }, as: '13800000002' },
})

const isOpenTo = (one: Case, viewer?: Member) =>
  !one.points || one.authorId === viewer?.id || (!!viewer && one.readers.has(viewer.id))

answer(caseInfo, ({ case_id, type }, viewer) => {
  const one = caseFor(viewer, case_id)
  if (!one) return goneFor(viewer, GONE, allCases().find(({ id }) => same(id, case_id))?.authorId)
  if (same(type, CaseUse.editing) && one.authorId !== viewer?.id) return refuse('只能编辑自己的案例')
  if (!same(type, CaseUse.editing)) countRead(one, viewer)
  const open = isOpenTo(one, viewer)
  const [case_diagnosis, case_analysis, case_opinion] = open ? one.sections : []
  return {
    data: {
      ...caseRow(one),
      member_id: one.authorId,
      is_follow: isFollowing(viewer?.id, one.authorId) ? 1 : 2,
      case_type: 1,
      case_tags: one.tagIds.join(),
      case_content: one.paragraphs.join('\n'),
      integral: one.points,
      is_buy: Number(open),
      case_diagnosis,
      case_analysis,
      case_opinion,
      is_likes: Number(caseLikes().has(`${viewer?.id}:${one.id}`)),
      is_saves: Number(isFavourite(viewer?.id, { kind: FavouriteKind.case, id: one.id })),
      shares: one.forwards,
    },
  }
})

answer(caseTalks, fields => {
  const isNamed = ({ id }: { id: number }) => Number(same(id, fields.new_id))
  const talks = commentsOn(Number(fields.case_id)).sort((a, b) => isNamed(b) - isNamed(a))
  return { data: paged(talks, fields).data.map(talkRow) }
})

forMembers(unlockCase, ({ case_id, pay_password, integral }, member) => {
  const one = caseById(case_id)
  if (!one) return GONE
  if (!member.pinDigest) return refuse('您未设置密码', NO_PIN)
  const refusal = pinRefusal(member, pay_password)
  if (refusal || isOpenTo(one, member)) return refusal
  if (integral && !same(integral, one.points)) return refuse(`价格已变为${one.points}Davoder，请确认后再查看`)
  const tooFew = movePoints(member, -one.points, `查看案例《${one.title}》`)
  if (tooFew) return tooFew
  movePoints(memberById(one.authorId)!, one.points, `案例《${one.title}》被查看`)
  one.readers.add(member.id)
  const text = `${member.nickname}查看了您的案例《${one.title}》，您获得${one.points}Davoder。`
  tellMember(one.authorId, { title: '案例被查看', text }, routeText('/pages/home/article/case-item', { ids: one.id }))
})

const MOST_POINTS = 9999

function caseFrom(sent: Sent<CaseToSave>) {
  const [title, description] = [sent.case_title.trim(), sent.case_content.trim()]
  const pictures = sent.case_img.split(',').filter(Boolean)
  const tagIds = ARTICLE_CLASSES.flatMap(({ id }) => (sent.case_tags.split(',').includes(String(id)) ? id : []))
  const points = Number(sent.integral)
  const sections: Case['sections'] = [sent.case_diagnosis.trim(), sent.case_analysis.trim(), sent.case_opinion.trim()]
  if (!title || !description || !sections[0] || !sections[1]) return refuse('案例信息不完整')
  if (!pictures.length || pictures.length > 9) return refuse('请上传1到9张案例图片')
  if (!tagIds.length) return refuse('请选择案例分类')
  if (!Number.isInteger(points) || points < 0 || points > MOST_POINTS) return refuse('Davoder输入错误')
  return {
    title,
    paragraphs: description.split('\n'),
    picture: pictures[0]!,
    pictures,
    classId: tagIds[0]!,
    tagIds,
    points,
    sections,
  }
}

forMembers(addCase, (fields, member) => {
  if (!counsellorById(member.id)) return refuse('请先完成咨询师认证')
  const written = caseFrom(fields)
  if (written instanceof Refusal) return written
  allCases().unshift({
    ...written,
    readers: new Set(),
    id: nextId(),
    authorId: member.id,
    views: 0,
    likes: 0,
    forwards: 0,
    published: daysAgo(0),
  })
  return { intdata: rewardPublishing(member) }
})

forMembers(editCase, (fields, member) => {
  const one = caseFor(member, fields.case_id)
  if (one?.authorId !== member.id) return refuse('只能编辑自己的案例')
  const written = caseFrom(fields)
  if (written instanceof Refusal) return written
  Object.assign(one, written, { rejection: undefined })
})
