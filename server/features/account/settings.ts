import { cancelAccount } from '@/features/account/settings/api'
import { forMembers } from '@server/frame'
import { takeDown } from '@server/world/account/departures'
import { leftoversOf } from '@server/world/account/leftovers'
import { type Member, newMember } from '@server/world/account/members'
import { leaveNumber } from '@server/world/account/persons'

// The empty record stays, since orders and comments of others still point to it.
function forget(member: Member) {
  const { id, logins } = member
  leaveNumber(member)
  const empty = { head_img: '', mobile: '', passwordDigest: '', pinDigest: '', logins: logins + 1, gone: true }
  Object.assign(member, newMember(id, '已注销用户', empty))
}

forMembers(cancelAccount, (_, member) => {
  const lists = leftoversOf(member)
  if (lists.length) return { error_code: 1, error_msg: '账号内还有未处理的内容，暂时不能注销', response_data: { lists } }
  takeDown(member)
  forget(member)
})
