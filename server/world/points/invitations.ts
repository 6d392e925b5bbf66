/** Activities in which members bring new members: who registers by a participant's link counts for that participant. */
import { same } from '@/platform/basics'
import type { Route } from '@/platform/pageTable'
import { cover } from '../../samples/addresses'
import { isYetToSignIn } from '../account/logins'
import { type Member, memberById } from '../account/members'
import { tellMember } from '../chat/notices'
import { daysAgo, SEEDS_FROM, state, tenOClock } from '../state'

export interface InvitationDrive {
  id: number
  title: string
  picture: string
  /** A second picture, with details. */
  details?: string
  rule: string
  tips: string
  /** Words about earlier winners. */
  winners?: string
  /** The course that it advertises. */
  course?: { page: Route; query: object }
  views: number
  /** Unix seconds. */
  begins: number
  ends: number
}

export const RUNNING_DRIVE = SEEDS_FROM.points
const ENDED_DRIVE = RUNNING_DRIVE + 1
const RULE = [
  '1. 报名后，把你的专属链接分享给朋友。',
  '2. 朋友通过链接注册，就会出现在你的邀请列表里。',
  '3. 活动结束后，从邀请满三位好友的参与者中抽取获奖者。',
].join('\n')

export const invitationDrives = state((): InvitationDrive[] => [
  {
    id: RUNNING_DRIVE,
    title: '带一位朋友，来这里坐坐',
    picture: cover(7),
    rule: RULE,
    tips: '邀请满三位好友，即可参与抽奖',
    winners: '上一期获奖名单已公布',
    course: { page: '/pages/course/courseDetail/index', query: { open_id: 1, project_type: 2 } },
    views: 1286,
    begins: tenOClock(1),
    ends: tenOClock(-12),
  },
  {
    id: ENDED_DRIVE,
    title: '冬日互助计划',
    picture: cover(12),
    details: cover(13),
    rule: RULE,
    tips: '感谢每一位带来朋友的人',
    views: 3420,
    begins: tenOClock(60),
    ends: tenOClock(30),
  },
])
export const driveById = (id: unknown) => invitationDrives().find(drive => same(drive.id, id))
export const isOver = ({ ends }: { ends: number }) => ends <= daysAgo(0)

/** Who takes part in which activity, in the order in which they came. */
const participants = state(() => [
  ...[2, 204, 207, 211, 103].map(memberId => ({ driveId: RUNNING_DRIVE, memberId })),
  ...[1, 2, 206].map(memberId => ({ driveId: ENDED_DRIVE, memberId })),
])
export const participantsOf = (drive: InvitationDrive) => participants().filter(({ driveId }) => driveId === drive.id)
export const takesPart = (drive: InvitationDrive, memberId: unknown) =>
  participantsOf(drive).some(one => same(one.memberId, memberId))
export const join = (drive: InvitationDrive, { id }: Member) => void participants().push({ driveId: drive.id, memberId: id })

const invitations = state(() => [
  { driveId: RUNNING_DRIVE, inviterId: 2, memberId: 204, at: daysAgo(0.8) },
  { driveId: RUNNING_DRIVE, inviterId: 2, memberId: 205, at: daysAgo(0.5) },
  { driveId: RUNNING_DRIVE, inviterId: 204, memberId: 209, at: daysAgo(0.4) },
  { driveId: RUNNING_DRIVE, inviterId: 204, memberId: 210, at: daysAgo(0.2) },
  { driveId: ENDED_DRIVE, inviterId: 1, memberId: 203, at: daysAgo(50) },
])

/** Whom a participant has brought into the activity, the first of them first. `signedIn`: since their registration. */
export const inviteesIn = (driveId: unknown, inviterId: unknown) =>
  invitations().flatMap(one => {
    const member = same(one.driveId, driveId) && same(one.inviterId, inviterId) && memberById(one.memberId)
    return member ? [{ member, signedIn: !isYetToSignIn(member), at: one.at }] : []
  })

/** At registration. A link of somebody who doesn't take part, or to something else, is no reason to turn the newcomer away. */
export function countInvitation(driveId: string, inviterId: string, newcomer: Member) {
  const drive = driveById(driveId)
  if (!drive || isOver(drive) || !takesPart(drive, inviterId)) return
  invitations().push({ driveId: drive.id, inviterId: Number(inviterId), memberId: newcomer.id, at: daysAgo(0) })
  tellMember(
    Number(inviterId),
    { title: drive.title, text: `您邀请的好友${newcomer.nickname}已注册。` },
    `/pages/vote/vote-item?id=${drive.id}`,
  )
}
