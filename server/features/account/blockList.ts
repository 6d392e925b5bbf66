import { block, blockedMembers, isBlocked, unblock } from '@/features/kit/people/api'
import { forMembers, refuse } from '@server/frame'
import { refreshScreensOf } from '@server/messaging/pushes'
import * as blocks from '@server/world/account/blocks'
import { type Member, memberById } from '@server/world/account/members'
import { isLeft } from '@server/world/counselling/consultationSteps'
import { consultationsOf } from '@server/world/counselling/consultations'
import { needsInServiceBetween } from '@server/world/counselling/needs'
import { dismissStrangers } from '@server/world/calls/meetings'
import { allRooms } from '@server/world/live/lives'

forMembers(blockedMembers, (_, member) => ({
  data: [...blocks.blockedBy(member.id)].map(id => ({ to_member_id: id, nickname: memberById(id)?.nickname })),
}))

forMembers(isBlocked, ({ to_member_id }, member) =>
  blocks.blockedBy(member.id).has(Number(to_member_id)) ? {} : refuse('未屏蔽'),
)

/** Sends each of the two out of the other's lives, unless they have paid for them, and refreshes their open pages. */
function part(...pair: [Member, Member]) {
  for (const { id } of pair) {
    for (const room of allRooms().filter(({ anchorId }) => anchorId === id)) dismissStrangers(room)
    refreshScreensOf(id)
  }
}

/** Somebody who has paid this member for a talk that isn't over. */
const isServed = (counsellor: Member, client: Member) =>
  consultationsOf(counsellor).some(order => order.clientId === client.id && isLeft(order)) ||
  needsInServiceBetween(counsellor, client.id).some(need => need.member === client.id)

forMembers(block, ({ to_member_id }, member) => {
  const other = memberById(to_member_id)
  if (!other || other === member) return refuse('无法屏蔽该用户')
  blocks.block(member.id, other.id)
  part(member, other)
  const left = `已屏蔽，${blocks.SECONDS_TO_UNBLOCK / 60}分钟后结束与对方的咨询，并退还未使用的费用`
  return { msg: isServed(member, other) ? left : '已屏蔽' }
})

forMembers(unblock, ({ to_member_id }, member) => {
  const other = memberById(to_member_id)
  if (!other) return refuse('该用户不存在')
  blocks.blockedBy(member.id).delete(other.id)
  for (const { id } of [member, other]) refreshScreensOf(id)
  return { msg: '已解除屏蔽' }
})
