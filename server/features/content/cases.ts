import { caseInfo, CaseUse, NO_PIN, unlockCase } from '@/features/content/cases/api'
import { caseTalks } from '@/features/content/comments/api'
import { FavouriteKind } from '@/features/mine/lists/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { isFavourite } from '@server/world/account/favourites'
import { isFollowing } from '@server/world/account/follows'
import { type Member, memberById } from '@server/world/account/members'
import { type Case, caseById } from '@server/world/content/articles'
import { commentsOn } from '@server/world/content/comments'
import { caseRow } from '@server/world/content/rows'
import { pinRefusal } from '@server/world/money/wallet'
import { state } from '@server/world/state'
import { caseLikes, GONE, talkRow } from './comments'
import { countRead } from './reading'

examples({ '/pages/home/article/case-item': { query: { ids: 102 }, visitors: true } })

/** "member:case" */
const bought = state(() => new Set<string>())
const isOpenTo = (one: Case, viewer?: Member) =>
  !one.points || one.authorId === viewer?.id || bought().has(`${viewer?.id}:${one.id}`)

answer(caseInfo, ({ case_id, type }, viewer) => {
  const one = caseById(case_id)
  if (!one) return GONE
  if (same(type, CaseUse.editing) && one.authorId !== viewer?.id) return refuse('只能编辑自己的案例')
  countRead(one, viewer)
  const open = isOpenTo(one, viewer)
  const [case_diagnosis, case_analysis, case_opinion] = open ? one.sections : []
  return {
    data: {
      ...caseRow(one),
      member_id: one.authorId,
      is_follow: isFollowing(viewer?.id, one.authorId) ? 1 : 2,
      case_type: one.classId,
      case_tags: String(one.classId),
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

forMembers(unlockCase, ({ case_id, pay_password }, member) => {
  const one = caseById(case_id)
  if (!one) return GONE
  if (!member.pinDigest) return refuse('您未设置密码', NO_PIN)
  const refusal = pinRefusal(member, pay_password)
  if (refusal || isOpenTo(one, member)) return refusal
  if (member.integral < one.points) return refuse('您的Davoder不足')
  member.integral -= one.points
  memberById(one.authorId)!.integral += one.points
  bought().add(`${member.id}:${one.id}`)
})
