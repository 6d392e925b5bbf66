import * as api from '@/features/live/commerce/api'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { records } from '@server/messaging/records'
import { hasCart } from '@server/world/live/offers'

forMembers(api.lookCondition, (_, member) => {
  const { open, unopened, unqualified } = api.CartCondition
  return { code: hasCart(member) ? open : member.verify_types.length ? unopened : unqualified }
})

// The groups that an anchor shows on their page.
answer(api.fanGroups, fields => {
  const shown = [...records().groups.values()].filter(group => group.ownerID === fields.member_id && group.fields.person === '1')
  const rows = shown.map(({ groupID, name, avatar, members }) => ({
    number: groupID,
    name,
    faceurl: avatar,
    count: members.size,
  }))
  return { ...paged(rows, fields), txt: '主播的粉丝群' }
})

forMembers(api.joinFanGroup, ({ group_id }, member) => {
  const group = records().groups.get(group_id)
  if (group?.fields.person !== '1') return refuse('该群聊不存在')
  if (group.members.has(String(member.id))) return { code: api.ALREADY_ADMITTED }
})
