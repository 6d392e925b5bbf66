import type { Numeric } from '@/core/endpoints'
import { refuse } from '../../frame'
import { refreshScreensOf } from '../../messaging/pushes'
import { type Member, memberByMobile, members, newMember, tokenOf } from './members'
import { whenGone } from './departures'
import { isSmsCode } from './sms'
import { daysAgo, nextId, state } from '../state'

/** The member behind each social account, by the value that its provider gives. */
export const socialAccounts = state(() => new Map([['bound', 1]]))

/** A member who has just come: no guide done, no PIN, no identity on file. */
export function enrol(own: Partial<Member>) {
  const id = nextId()
  const fresh = { guided: false, since: daysAgo(0), pinDigest: '', passwordDigest: '', gate: 'no identity' } as const
  const member = newMember(id, `用户${id}`, { ...fresh, ...own })
  members().push(member)
  return member
}

/** Those who have registered in a browser and never opened the app, by their id, with the ids of whoever has brought them. */
const yetToSignIn = state(() => new Map<number, Numeric[]>([[205, [2]]]))
export const isYetToSignIn = ({ id }: Member) => yetToSignIn().has(id)

const loginOf = (member: Member) => ({
  response_data: { access_token: tokenOf(member), member_id: member.id, head_img: member.head_img, nickname: member.nickname },
})

export function signedIn(member: Member) {
  yetToSignIn().get(member.id)?.forEach(refreshScreensOf)
  yetToSignIn().delete(member.id)
  return loginOf(member)
}

/** Why a number can't become a member's own, if it can't. */
export function numberRefusal(mobile: string, code: string) {
  if (!/^\d{6,15}$/.test(mobile)) return refuse('手机号格式不正确')
  if (!isSmsCode(code)) return refuse('验证码错误')
  if (memberByMobile(mobile)) return refuse('该手机号已注册')
}

/** The member whose number the code was sent to. */
export const provenOwner = (mobile: string, code: string) => (mobile && isSmsCode(code) ? memberByMobile(mobile) : undefined)

/** The pairs of members who may switch to each other, by the link's id. */
export const accountLinks = state(
  () =>
    new Map([
      [1, [2, 201]],
      [2, [2, 5]],
    ]),
)
/** Nobody switches to this account any more, nor from it. */
export function dropLinks({ id }: Member) {
  for (const [link, pair] of accountLinks()) if (pair.includes(id)) accountLinks().delete(link)
}

whenGone(member => {
  dropLinks(member)
  for (const [account, owner] of socialAccounts()) if (owner === member.id) socialAccounts().delete(account)
})
