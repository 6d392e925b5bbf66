import { block, blockedMembers, isBlocked, unblock } from '@/features/kit/people/api'
import { forMembers, refuse } from '@server/frame'
import { refreshScreensOf } from '@server/messaging/pushes'
import * as blocks from '@server/world/account/blocks'
import { setFollowing } from '@server/world/account/follows'
import { type Member, memberById } from '@server/world/account/members'
import { dismissStrangers } from '@server/world/calls/meetings'
import { allRooms } from '@server/world/live/lives'

forMembers(blockedMembers, (_, member) => ({
  data: [...blocks.blockedBy(member.id)].map(id => ({ to_member_id: id, nickname: memberById(id)?.nickname })),
}))

forMembers(isBlocked, ({ to_member_id }, member) =>
  blocks.blockedBy(member.id).has(Number(to_member_id)) ? {} : refuse('未屏蔽'),
)

/** What they had of each other ends, and their open pages follow. What they have paid each other for goes on, unless its counsellor has blocked the client. */
function part(...pair: [Member, Member]) {
  for (const [one, other] of [pair, pair.toReversed()]) {
    setFollowing(one!.id, other!.id, false)
    setFollowing(one!.id, other!.id, false, 'shop')
    for (const room of allRooms().filter(({ anchorId }) => anchorId === one!.id)) dismissStrangers(room)
    refreshScreensOf(one!.id)
  }
}

forMembers(block, ({ to_member_id }, member) => {
  const other = memberById(to_member_id)
  if (!other || other === member) return refuse('无法屏蔽该用户')
  blocks.block(member.id, other.id)
  part(member, other)
  return { msg: '已屏蔽' }
})

forMembers(unblock, ({ to_member_id }, member) =>
  blocks.blockedBy(member.id).delete(Number(to_member_id)) ? { msg: '已解除屏蔽' } : refuse('该用户未被屏蔽'),
)
