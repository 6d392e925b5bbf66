import * as api from '@/features/account/credentials/api'
import { same } from '@/platform/basics'
import { forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { accountLinks, provenOwner, signedIn } from '@server/world/account/logins'
import { type Member, memberById } from '@server/world/account/members'
import { nextId } from '@server/world/state'

examples({ '/pages/min/setting/switchAccounts/switchAccounts': { as: '13800000002' } })

const { inReview, ready } = api.AccountSwitchStatus

/** A link waits until its account has passed the real-name gate, which a switch doesn't ask. */
const linksOf = (member: Member) =>
  [...accountLinks()]
    .filter(([, pair]) => pair.includes(member.id))
    .map(([id, pair]) => {
      const other = memberById(pair.find(one => one !== member.id))!
      return { id, other, status: other.gate === 'verified' ? ready : inReview }
    })
const linkOf = (member: Member, id: string) => linksOf(member).find(link => same(link.id, id))

forMembers(api.linkedAccounts, (_, member) => ({
  list: linksOf(member).map(({ id, status, other: { nickname, head_img, mobile } }) => ({
    id,
    status,
    nickname,
    head_img,
    mobile,
  })),
}))

forMembers(api.linkAccount, ({ mobile, code }, member) => {
  const other = provenOwner(mobile, code)
  if (!other) return refuse('手机号未注册或验证码错误')
  if (other === member) return refuse('不能添加当前登录的账号')
  if (linksOf(member).some(link => link.other === other)) return refuse('该账号已添加')
  accountLinks().set(nextId(), [member.id, other.id])
})

forMembers(api.unlinkAccount, ({ id }, member) =>
  linkOf(member, id) ? void accountLinks().delete(Number(id)) : refuse('账号不存在'),
)

forMembers(api.switchAccount, ({ id }, member) => {
  const link = linkOf(member, id)
  return link?.status === ready ? signedIn(link.other) : refuse('该账号不能切换')
})
