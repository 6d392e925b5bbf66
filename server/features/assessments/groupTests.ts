import * as api from '@/features/assessments/groupTests/api'
import { forMembers, paged, refuse } from '@server/frame'
import { records } from '@server/messaging/records'
import { CIRCLE } from '@server/messaging/seed'
import { examples } from '@server/routeList'
import { isShown } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { evaluationById } from '@server/world/assessments/evaluations'
import {
  type GroupShare,
  groupShareById,
  groupShares,
  ownsGroup,
  SEEDED_SHARE,
  type Submission,
  submissions,
  testOf,
} from '@server/world/assessments/submissions'
import { daysAgo, nextId } from '@server/world/state'
import { finishedAt, NOT_FOR_YOU } from './reports'
import { NO_TEST } from './testOrders'

const OWNER = '13800000002'
const OWNER_ONLY = refuse('仅群主可以查看群测评', NOT_FOR_YOU)

examples({
  '/pages/NewEvaluation/q-cp/q-cp': { query: { group_id: CIRCLE }, as: OWNER },
  '/pages/NewEvaluation/q-user/q-user': { query: { chat_appraisal_id: SEEDED_SHARE }, as: OWNER },
  '/pages/NewEvaluation/QR-code/QR-code': { query: { id: CIRCLE } },
  '/pages/NewEvaluation/joinGroup/joinGroup': { query: { from_member_id: 2, groupID: CIRCLE }, visitors: true },
})

forMembers(api.shareInGroup, ({ appraisal_id, group_id }, member) => {
  const test = evaluationById(appraisal_id)
  if (!test) return NO_TEST
  if (!records().groups.get(group_id)?.members.has(String(member.id))) return refuse('你不在该群中')
  const id = nextId()
  groupShares().unshift({ id, testId: test.id, groupID: group_id, at: daysAgo(0) })
  return { chat_appraisal_id: id }
})

const answersTo = (share: GroupShare) => submissions().filter(one => one.shareId === share.id && isShown(one.memberId))

function shareRow(share: GroupShare) {
  const { title, picture } = testOf(share)
  const takers = new Set(answersTo(share).map(one => one.memberId))
  return { id: share.id, title, thumb: picture, addtime: finishedAt(share), browse: takers.size }
}

function answerRow(submission: Submission): api.GroupAnswer {
  const { id: member_id, nickname, head_img } = memberById(submission.memberId)!
  const addtime = finishedAt(submission)
  return { member_id, nickname, head_img, addtime, appraisal_id: submission.testId, question_id: submission.id }
}

forMembers(api.groupShareList, (fields, member) => {
  if (!ownsGroup(member, fields.group_id)) return OWNER_ONLY
  const shares = groupShares().filter(share => share.groupID === fields.group_id)
  return paged(shares.map(shareRow), fields)
})

forMembers(api.groupAnswerList, (fields, member) => {
  const share = groupShareById(fields.chat_appraisal_id)
  return share && ownsGroup(member, share.groupID) ? paged(answersTo(share).map(answerRow), fields) : OWNER_ONLY
})
