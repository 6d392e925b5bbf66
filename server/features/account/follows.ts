import * as api from '@/features/kit/people/api'
import { levelOf } from '@/features/kit/people/levels'
import { forMembers, paged, refuse } from '@server/frame'
import { refusalTo } from '@server/world/account/blocks'
import { fansOf, type Followed, followedBy, isFollowing, setFollowing } from '@server/world/account/follows'
import { type Member, memberById } from '@server/world/account/members'
import { tagsOf } from '@server/world/counselling/counsellorRows'
import { counsellorById } from '@server/world/counselling/counsellors'
import { shopOf, shops } from '@server/world/stores/shops'
import { storeById } from '@server/world/stores/stores'

const KINDS: Record<string, Followed> = {
  [api.FollowKind.member]: 'member',
  [api.FollowKind.store]: 'store',
  [api.FollowKind.shop]: 'shop',
}
const FINDERS = { member: memberById, store: storeById, shop: shopOf }

function follow(fan: Member, id: number, following: boolean, kind: Followed = 'member') {
  if (following && !FINDERS[kind](id)) return refuse('关注的对象不存在')
  if (kind === 'member' && id === fan.id) return refuse('不能关注自己')
  const refusal = following && kind !== 'store' && refusalTo(fan.id, id)
  if (refusal) return refusal
  setFollowing(fan.id, id, following, kind)
}

forMembers(api.followSwitch, ({ type, id }, me) => {
  const kind = KINDS[type || api.FollowKind.member]
  return kind ? follow(me, +id, !isFollowing(me.id, +id, kind), kind) : refuse('参数错误')
})

forMembers(api.setFollow, ({ type, to_member_id }, me) => follow(me, +to_member_id, type === '1'))

const membersOf = (ids: number[]) => ids.flatMap(id => memberById(id) ?? [])

const linkedTo =
  (me: Member) =>
  ({ id, head_img, nickname, sex, sign, verify_types }: Member): api.LinkedMember => ({
    id,
    head_img,
    nickname,
    sex,
    content: sign,
    verify_types: verify_types.map(String),
    is_attention: Number(isFollowing(id, me.id) && isFollowing(me.id, id)),
  })

forMembers(api.myFollows, ({ type, ids, num }, me) => {
  const whole = <Row>(lists: Row[]) => ({ response_data: { count: lists.length, lists, ids: '' } })
  if (+type === api.FollowListType.stores) {
    const followed = followedBy(me.id, 'store').flatMap(id => storeById(id) ?? [])
    return whole(followed.map(({ id, picture, name, introduction }) => ({ id, thumb: picture, name, t_content: introduction })))
  }
  const people = membersOf(followedBy(me.id)).map(linkedTo(me))
  if (+type !== api.FollowListType.all) {
    return whole(people.filter(({ id }) => !!counsellorById(id) === (+type === api.FollowListType.counsellors)))
  }
  // The cursor names those already sent, so an unfollow between two pages skips nobody.
  const sent = ids ? ids.split(',') : []
  const lists = people.filter(({ id }) => !sent.includes(String(id))).slice(0, +num || 10)
  return { response_data: { count: people.length, lists, ids: [...sent, ...lists.map(({ id }) => id)].join() } }
})

forMembers(api.myShops, (_, me) => {
  const followed = followedBy(me.id, 'shop').flatMap(id => shopOf(id) ?? [])
  const shown = followed.length ? followed : shops().filter(({ ownerId }) => ownerId !== me.id)
  return {
    count: followed.length,
    lists: shown.map(({ ownerId, name }) => ({
      id: ownerId,
      member_id: ownerId,
      head_img: memberById(ownerId)?.head_img,
      shop_name: name,
      is_att: followed.length ? 1 : 2,
    })),
  }
})

function pageOf<Row>(rows: Row[], paging: { page: string; num: string }) {
  const { count, data } = paged(rows, paging)
  return { response_data: { count, lists: data } }
}

forMembers(api.myFans, (fields, me) => pageOf(membersOf(fansOf(me.id)).map(linkedTo(me)), fields))

function restRow({ id, head_img, nickname, sex }: Member): api.RestFollow {
  const counsellor = counsellorById(id)
  return {
    to_member_id: id,
    member_head_img: head_img,
    member_name: nickname,
    member_sex: sex,
    member_level_name: levelOf(counsellor?.grade),
    member_help_count: counsellor?.peopleHelped,
    member_tag_arr: counsellor ? tagsOf(counsellor) : [],
    is_attention: 1,
  }
}

forMembers(api.restFollows, (fields, me) => pageOf(membersOf(followedBy(me.id)).map(restRow), fields))
