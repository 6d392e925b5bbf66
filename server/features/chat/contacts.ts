/** Finding members and groups, and what the contact pages ask of the main API. */
import * as api from '@/features/chat/groups/api'
import { publicGroups } from '@/features/kit/people/api'
import { same } from '@/platform/basics'
import { encrypt } from '@/platform/routes'
import { actor, answer, forMembers, paged, refuse } from '@server/frame'
import { type Group, isPublic, isRoom, records } from '@server/messaging/records'
import { alsoSeed, membersOf, newGroup } from '@server/messaging/seed'
import { examples } from '@server/routeList'
import { cover } from '@server/samples/addresses'
import { isShown } from '@server/world/account/blocks'
import { friendsOf, isFollowing } from '@server/world/account/follows'
import { type Member, currentMembers } from '@server/world/account/members'
import { NEIGHBOUR_IDS } from '@server/world/account/townsfolk'
import { couponOf, heldCoupons } from '@server/world/money/coupons'
import { daysAgo } from '@server/world/state'

const share_data = { label: '优惠券商城', title: '好券限时领', type: 1, href: encrypt('/pages/min/index') }

examples({
  '/TUIKit/my_group/my_group': { query: { member_id: 3 }, visitors: true },
  '/TUIKit/TUI-Conversation/search/search': { query: { isType: 9, share_data } },
})

alsoSeed(() => ({
  groups: [
    newGroup('circle-2', '正念冥想小班', '3', {
      avatar: cover(1, 'group'),
      introduction: '十二人小班，每晚十分钟。',
      createTime: daysAgo(90),
      fields: { person: '1' },
      maxMemberCount: 12,
      members: membersOf('3', ...NEIGHBOUR_IDS.slice(0, 11).map(String)),
    }),
    newGroup('circle-3', '周三晚安读书会', '3', {
      avatar: cover(5, 'group'),
      introduction: '每周三共读一章，欢迎旁听。',
      createTime: daysAgo(20),
      fields: { person: '1', GroupInvitation: 'true' },
      members: membersOf('3', '102', '205', '208'),
    }),
  ],
}))

/** The groups that a search can find. Where a block stands between owner and searcher, only members find the group. */
const chatGroups = () =>
  [...records().groups.values()].filter(
    group => !isRoom(group) && (isShown(group.ownerID) || group.members.has(String(actor()?.id))),
  )

answer(publicGroups, ({ member_id, groupid, page, limit }, member) => {
  const isLinked = (group: Group) => group.groupID === groupid && !group.client
  const shown = chatGroups().filter(group => group.ownerID === member_id && (isPublic(group) || isLinked(group)))
  const rows = shown.map(({ groupID, name, avatar, members, applicants }) => ({
    group_id: groupID,
    Name: name,
    FaceUrl: avatar,
    is_exist: Number(members.has(String(member?.id))),
    waits: Number(applicants.has(String(member?.id))),
  }))
  return paged(rows, { page, limit: limit || String(rows.length) })
})

/** Of the groups that one isn't in, only public ones are found. */
function groupLists(me: string, groups: Group[]): api.GroupLists {
  const rows = (fits: (group: Group) => boolean) =>
    groups.filter(fits).map(({ groupID, name, avatar, ownerID, members, applicants }) => ({
      number: groupID,
      nickname: name,
      head_img: avatar,
      member_id: ownerID,
      qun: members.has(me) ? api.Qun.joined : api.Qun.notJoined,
      waits: Number(applicants.has(me)),
    }))
  return {
    my_chat: rows(group => group.ownerID === me),
    add_chat: rows(group => group.ownerID !== me && group.members.has(me)),
    wei_chat: rows(group => !group.members.has(me) && isPublic(group)),
  }
}

const holds = (name: string, keywords: string) => name.toLowerCase().includes(keywords.trim().toLowerCase())

function userRows(people: Member[], { keywords, group_id }: Record<'keywords' | 'group_id', string>, me: Member) {
  const group = records().groups.get(group_id)
  return people
    .filter(({ id, nickname }) => holds(nickname, keywords) && isShown(id))
    .map(({ id, nickname, head_img }) => ({
      member_id: id,
      nickname,
      head_img,
      is_gzh: Number(isFollowing(me.id, id)),
      is_into: group?.members.has(String(me.id)) ? Number(group.members.has(String(id))) : undefined,
    }))
}

forMembers(api.contacts, (sent, member) => {
  const me = String(member.id)
  const friendIds = friendsOf(member.id)
  const friends = currentMembers().filter(({ id }) => friendIds.includes(id))
  const near = chatGroups().filter(group => group.members.has(me) || friendIds.includes(Number(group.ownerID)))
  return { ...paged(userRows(friends, sent, member), sent), ...groupLists(me, near) }
})

forMembers(api.searchContacts, (sent, member) => {
  if (!sent.keywords.trim()) return refuse('请输入搜索内容')
  const named = chatGroups().filter(({ name }) => holds(name, sent.keywords))
  return { ...paged(userRows(currentMembers(), sent, member), sent), ...groupLists(String(member.id), named) }
})

forMembers(api.takeGivenCoupon, ({ id }, member) => {
  // A repeat after a lost reply: the coupon is marked already.
  if (heldCoupons().some(coupon => same(coupon.id, id) && coupon.owner === member.id && coupon.given)) return
  const coupon = couponOf(member, id)
  if (!coupon) return refuse('优惠券不存在或已失效')
  coupon.given = true
})
