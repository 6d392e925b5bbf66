import * as api from '@/features/assessments/legacy/api'
import { answer, forMembers, paged, Refusal, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { classTitle, type Evaluation, evaluationById, legacyTests } from '@server/world/assessments/evaluations'
import { latestSubmission, mayRead, submit, testOf } from '@server/world/assessments/submissions'
import { hasBought } from '@server/world/assessments/testOrders'
import { chargeOf, evaluationRow } from './evaluations'
import { analysisOf, finishedAt, lettersIn, NOT_FOR_YOU, openTo, withAnswers } from './reports'
import { NO_TEST, orderTest, placed } from './testOrders'

examples({
  '/pages/home/components/appraisal/appraisal': { visitors: true },
  '/pages/home/components/appraisal/detailslist': { query: { id: 202, appraisaltype: 1 }, visitors: true },
  '/pages/home/components/appraisal/components/datiyemian': { query: { id: 201 } },
  '/pages/home/components/appraisal/reviewresults': { query: { id: 201 }, as: '13800000002' },
})

const saleOf = (test: Evaluation, member: Member | undefined) => ({
  is_charge: chargeOf(test),
  price: test.price,
  is_pay: Number(!!member && hasBought(member.id, test.id)),
})

answer(api.appraisalList, (paging, member) => {
  const { count, data } = paged(legacyTests(), paging)
  const lists = data.map(test => ({
    ...evaluationRow(test),
    ...saleOf(test, member),
    appraisal_type: test.branching ? 1 : 2,
  }))
  return { response_data: { count, lists } }
})

answer(api.appraisalOverview, ({ id }, member) => {
  const test = evaluationById(id)
  if (!test?.legacy) return NO_TEST
  const { title, summary: info, timesTaken: browse, questions, classId, measures } = test
  const is = Number(!!member && !!latestSubmission(member.id, id))
  const tag = [classTitle(classId), measures]
  return { response_data: { ...saleOf(test, member), id: test.id, title, info, browse, is, count: questions.length, tag } }
})

forMembers(api.orderAppraisal, ({ appraisal_id }, member) => placed(orderTest(member, evaluationById(appraisal_id))))

forMembers(api.submitAppraisal, ({ appraisal_id, content }, member) => {
  const test = openTo(member, appraisal_id)
  if (test instanceof Refusal) return test
  if (!test.legacy) return NO_TEST
  const answers = lettersIn(content, test)
  if (!answers.some(Boolean)) return refuse('请至少回答一道题')
  submit(member, test, { answers })
})

forMembers(api.appraisalResult, ({ appraisal_id }, member) => {
  const submission = latestSubmission(member.id, appraisal_id)
  if (!submission || !mayRead(member, submission)) return refuse('暂无测评结果', NOT_FOR_YOU)
  const test = testOf(submission)
  return {
    response_data: {
      appraisal_id: test.id,
      title: test.title,
      created_time: finishedAt(submission),
      analysis: analysisOf(submission),
      question: withAnswers(test, submission.answers),
    },
  }
})
