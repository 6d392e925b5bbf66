import * as api from '@/features/points/invitation/api'
import { routeText } from '@/platform/routes'
import { answer, forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import * as world from '@server/world/points/invitations'

/** How many places the grid has at least. It grows with more invitees. */
const SLOTS = 6
examples({ '/pages/vote/vote-item': { query: { id: world.RUNNING_DRIVE }, as: '13800000002', visitors: true } })

const GONE = refuse('活动不存在')
const { ended, open, signedUp } = api.InvitationState

answer(api.invitationActivity, ({ id: asked }, member) => {
  const drive = world.driveById(asked)
  if (!drive) return GONE
  drive.views++
  const invitees = world.inviteesIn(drive.id, member?.id).map(({ member: { id, head_img, nickname }, signedIn }) => ({
    member_id: id,
    head_img,
    nickname,
    is_login: Number(signedIn),
  }))
  const empty = Array.from({ length: Math.max(0, SLOTS - invitees.length) }, () => ({ member_id: 0, nickname: '邀请好友' }))
  return {
    response_data: {
      id: drive.id,
      title: drive.title,
      image: drive.picture,
      tttt: drive.winners ?? '',
      type: drive.course ? api.WITH_COURSE : 1,
      url: drive.course ? routeText(drive.course.page, drive.course.query) : '',
      state: world.isOver(drive) ? ended : world.takesPart(drive, member?.id) ? signedUp : open,
      end_time: drive.ends,
      thumb2: drive.details ?? '',
      rule: drive.rule,
      views: drive.views,
      signup: world.participantsOf(drive).length,
      tips: drive.tips,
      invitee: [...invitees, ...empty],
    },
  }
})

forMembers(api.joinInvitation, ({ id: asked }, member) => {
  const drive = world.driveById(asked)
  if (!drive) return GONE
  if (world.isOver(drive)) return refuse('活动已结束')
  if (world.takesPart(drive, member.id)) return refuse('您已报名该活动')
  world.join(drive, member)
})
