import { inCny } from '@/core/money'
import { formatTime } from '@/core/time'
import { finishedTests, type MyEvaluationEntry, unfinishedTests } from '@/features/assessments/myTests/api'
import { forMembers, paged } from '@server/frame'
import type { Member } from '@server/world/account/members'
import { classTitle } from '@server/world/assessments/evaluations'
import { isOpen, mayCancel, mayFinish, readingFacts, type ReadingOrder, readings } from '@server/world/assessments/readings'
import { isUnlocked, shareNote, submissionsOf, testOf } from '@server/world/assessments/submissions'
import { hasBought, waitingOrders } from '@server/world/assessments/testOrders'
import { chargeOf } from './evaluations'

type Dated = MyEvaluationEntry & { created_time: string }

function testRow(member: Member, testId: number, at: number | undefined): Dated {
  const test = testOf({ testId })
  const { title, picture, classId } = test
  return {
    appraisal_id: testId,
    title,
    thumb: picture,
    class_id: classId,
    class_name: classTitle(classId),
    created_time: formatTime(at, 'YYYY-MM-DD HH:MM'),
    is_charge: chargeOf(test),
    is_pay: Number(hasBought(member.id, testId)),
    order_id: '0',
  }
}

const readingRow = (order: ReadingOrder): Dated => ({
  ...readingFacts(order),
  class_id: 0,
  is_charge: 2,
  is_pay: 1,
  price: inCny(order.fen),
  is_affirm: Number(mayFinish(order)),
  is_cancel: Number(mayCancel(order)),
})

const readingsOf = (member: Member) => readings().filter(order => order.member === member.id)

function newestFirst(rows: Dated[], paging: { page: string; num: string }) {
  rows.sort((a, b) => b.created_time.localeCompare(a.created_time))
  const { count, data } = paged(rows, paging)
  return { response_data: { count, list: data } }
}

forMembers(finishedTests, (fields, member) => {
  const tests = submissionsOf(member.id).map(submission => ({
    ...testRow(member, submission.testId, submission.at),
    id: submission.id,
    is_active: Number(isUnlocked(submission)),
    share_txt: shareNote(submission),
  }))
  const finished = readingsOf(member).filter(({ detail }) => detail.finished)
  return newestFirst([...finished.map(readingRow), ...tests], fields)
})

forMembers(unfinishedTests, (fields, member) => {
  const tests = waitingOrders(member.id).map(({ sn, paidAt, detail }) => ({ ...testRow(member, detail.testId, paidAt), sn }))
  return newestFirst([...readingsOf(member).filter(isOpen).map(readingRow), ...tests], fields)
})
