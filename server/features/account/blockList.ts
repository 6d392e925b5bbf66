import { block, blockedMembers, isBlocked, unblock } from '@/features/kit/people/api'
import { forMembers, refuse } from '@server/frame'
import { blockedBy } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'

forMembers(blockedMembers, (_, member) => ({
  data: [...blockedBy(member.id)].map(id => ({ to_member_id: id, nickname: memberById(id)?.nickname })),
}))

forMembers(isBlocked, ({ to_member_id }, member) => (blockedBy(member.id).has(Number(to_member_id)) ? {} : refuse('未屏蔽')))

forMembers(block, ({ to_member_id }, member) => {
  const other = memberById(to_member_id)
  if (!other || other === member) return refuse('无法屏蔽该用户')
  blockedBy(member.id).add(other.id)
  return { msg: '已屏蔽' }
})

forMembers(unblock, ({ to_member_id }, member) =>
  blockedBy(member.id).delete(Number(to_member_id)) ? { msg: '已解除屏蔽' } : refuse('该用户未被屏蔽'),
)
