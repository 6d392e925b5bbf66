import { cancelAccount } from '@/features/account/settings/api'
import { forMembers } from '@server/frame'
import { accountLinks, socialAccounts } from '@server/world/account/logins'
import { newMember } from '@server/world/account/members'

// The empty record stays, since orders and comments of others still point to it.
forMembers(cancelAccount, (_, member) => {
  const { id, logins } = member
  Object.assign(
    member,
    newMember(id, '已注销用户', { head_img: '', mobile: '', passwordDigest: '', pinDigest: '', logins: logins + 1 }),
  )
  for (const [account, owner] of socialAccounts()) if (owner === id) socialAccounts().delete(account)
  for (const [link, pair] of accountLinks()) if (pair.includes(id)) accountLinks().delete(link)
})
