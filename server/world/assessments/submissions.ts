/** Answered tests: their scores, the invitations that unlock their reports, and who may read them. */
import type { Question } from '@/features/assessments/answering/questions'
import { same } from '@/platform/basics'
import { refreshScreensOf } from '../../messaging/pushes'
import { records } from '../../messaging/records'
import { CIRCLE } from '../../messaging/seed'
import { consultations } from '../counselling/consultations'
import { type Evaluation, evaluationById } from './evaluations'
import { areApart } from '../account/blocks'
import type { Member } from '../account/members'
import { DAY, daysAgo, nextId, state } from '../state'
import { hasBought } from './testOrders'

export interface Submission {
  id: number
  testId: number
  memberId: number
  /** Unix seconds. */
  at: number
  /** The chosen letters, in the order of the questions; empty where one was passed over. */
  answers: string[]
  score: number
  /** The unguessable name of its document. */
  documentName: string
  /** Who sent the test in a chat, or the share in a group that it answers. */
  inviterId?: number
  shareId?: number
}

export interface GroupShare {
  id: number
  testId: number
  groupID: string
  at: number
}

/** Somebody who came to a test through a member's invitation. */
export interface TestGuest {
  testId: number
  inviterId: number
  guestId: number
  at: number
  registered?: true
  loggedIn?: true
  /** Rises with each time that a guest opens an invitation. */
  lastOpened?: number
}

export const GUESTS_NEEDED = 2
export const WINDOW_DAYS = 3
export const SEEDED_SHARE = 601
/** The client's report that goes with a counselling order. */
export const COUNSELLED_REPORT = 504

/** 0 for a letter that the question doesn't offer. */
export const pointsOf = ({ option_json = [] }: Question, letter: unknown) =>
  option_json.findIndex(option => option.o_p === letter) + 1

export const testOf = ({ testId }: { testId: number }) => evaluationById(testId)!

function submissionOf(given: Omit<Submission, 'score' | 'documentName'>): Submission {
  const score = testOf(given).questions.reduce((sum, question, index) => sum + pointsOf(question, given.answers[index]), 0)
  return { ...given, score, documentName: `${crypto.randomUUID()}.doc` }
}

/** The newest first. */
export const submissions = state(() =>
  [
    { id: 501, memberId: 1, testId: 8, days: 1, letters: 'DCDBC' },
    { id: 502, memberId: 201, testId: 4, days: 1.5, letters: 'BBABCB', shareId: SEEDED_SHARE },
    { id: 503, memberId: 1, testId: 4, days: 1.8, letters: 'DCCBDC', shareId: SEEDED_SHARE },
    { id: 505, memberId: 105, testId: 1, days: 5, letters: 'ABABAABBAA', inviterId: 1 },
    { id: 506, memberId: 1, testId: 7, days: 12, letters: 'BBABA' },
    { id: 507, memberId: 2, testId: 201, days: 20, letters: 'CBAB' },
    { id: COUNSELLED_REPORT, memberId: 1, testId: 9, days: 21, letters: 'BCDCB' },
  ].map(({ days, letters, ...seed }) => submissionOf({ ...seed, at: daysAgo(days), answers: [...letters] })),
)

/** The newest first. */
export const groupShares = state<GroupShare[]>(() => [{ id: SEEDED_SHARE, testId: 4, groupID: CIRCLE, at: daysAgo(2) }])
export const groupShareById = (id: unknown) => groupShares().find(share => same(share.id, id))

export const testGuests = state<TestGuest[]>(() => [
  { testId: 8, inviterId: 1, guestId: 202, at: daysAgo(0.5), registered: true, loggedIn: true },
])

export function submit(author: Member, test: Evaluation, given: Pick<Submission, 'answers' | 'inviterId' | 'shareId'>) {
  const submission = submissionOf({ ...given, id: nextId(), testId: test.id, memberId: author.id, at: daysAgo(0) })
  submissions().unshift(submission)
  test.timesTaken++
  // The inviter and the group's owner may have their list of reports open: it is read again.
  const ownerId = records().groups.get(groupShareById(given.shareId)?.groupID ?? '')?.ownerID
  for (const reader of [given.inviterId, Number(ownerId)]) if (reader) refreshScreensOf(reader)
  return submission
}

export const submissionById = (id: unknown) => submissions().find(one => same(one.id, id))
export const submissionsOf = (memberId: number) => submissions().filter(one => one.memberId === memberId && !testOf(one).legacy)
export const latestSubmission = (memberId: number, testId: unknown) =>
  submissions().find(one => one.memberId === memberId && same(one.testId, testId))

export const windowEnd = ({ at }: Submission) => at + WINDOW_DAYS * DAY

/** The guests who came in time to help unlock the report. */
export const guestsOf = (submission: Submission) =>
  testGuests().filter(
    ({ testId, inviterId, at }) =>
      testId === submission.testId && inviterId === submission.memberId && at >= submission.at && at <= windowEnd(submission),
  )

const guestsMissing = (submission: Submission) => Math.max(0, GUESTS_NEEDED - guestsOf(submission).length)

export const isUnlocked = (submission: Submission) =>
  testOf(submission).sale !== 'after' || hasBought(submission.memberId, submission.testId) || !guestsMissing(submission)

export const mayStillInvite = (submission: Submission) => !isUnlocked(submission) && daysAgo(0) <= windowEnd(submission)

/** What its author is told of a locked report. */
export function shareNote(submission: Submission) {
  if (mayStillInvite(submission)) return `再邀请${guestsMissing(submission)}位好友，即可免费查看报告`
  return isUnlocked(submission) ? '' : '邀请时间已结束，支付后可查看报告'
}

export const ownsGroup = (member: Member, groupID = '') => same(records().groups.get(groupID)?.ownerID, member.id)

/**
 * Who may read a report besides its author: who invited them in a chat, the owner of the group in which the test was shared, and
 * the counsellor of an order that carries the report. A block shuts out the first two, who have no order.
 */
const READERS: ((reader: Member, submission: Submission) => boolean)[] = [
  (reader, { inviterId, memberId }) => inviterId === reader.id && !areApart(reader.id, memberId),
  (reader, { shareId, memberId }) =>
    !!shareId && ownsGroup(reader, groupShareById(shareId)?.groupID) && !areApart(reader.id, memberId),
  (reader, { id, memberId }) =>
    consultations().some(
      order => order.reportId === id && order.clientId === memberId && order.counsellorId === reader.id && order.paidAt,
    ),
]

/** The one rule of who reads a report. Its author does once it is unlocked, whatever else they are. */
export const mayRead = (reader: Member, submission: Submission) =>
  reader.id === submission.memberId ? isUnlocked(submission) : READERS.some(admits => admits(reader, submission))
