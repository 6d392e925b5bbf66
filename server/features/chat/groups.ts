/** The mirror's group endpoints. They work on the messaging service's own records, so both roads meet the same rights. */
import type { Endpoint } from '@/core/endpoints'
import * as api from '@/features/chat/groups/api'
import { changeOf, PROFILE_FIELDS } from '@/features/chat/groups/profileFields'
import { tipText } from '@/features/chat/groups/tips'
import { TIP, writeTip } from '@/features/kit/sending/cards'
import type { Content } from '@/platform/im/types'
import { forMembers, type Sent } from '@server/frame'
import { invalid, refusing } from '@server/messaging/accounts'
import { clear, sayInGroup } from '@server/messaging/chats'
import * as groups from '@server/messaging/groups'
import { records } from '@server/messaging/records'
import { examples } from '@server/routeList'

const asOwner = (more: object = {}) => ({ query: { groupID: 'circle-1', ...more }, as: '13800000002' })

examples({
  '/TUIKit/TUI-Group/create-group/create': { as: '13800000002' },
  '/TUIKit/TUI-Group/Group-members/Group-members': asOwner({ memberCount: 6, role: 'Owner' }),
  '/TUIKit/TUI-Personal/TUI-Personal': asOwner({ conversationID: 'GROUPcircle-1', type: 'GROUP' }),
  '/TUIKit/TUI-Personal/announcement': asOwner({ type: 2 }),
  '/TUIKit/TUI-Personal/Management': asOwner({ type: 2 }),
  '/TUIKit/TUI-Personal/users': asOwner({ type: 2 }),
  '/TUIKit/TUI-Personal/item': asOwner({ type: 2 }),
  '/TUIKit/TUI-Personal/Groupavatar': asOwner({ role: 'Owner' }),
  '/TUIKit/GroupApplication/GroupApplication': asOwner(),
})

/** `me` is the caller as messaging knows them. */
const onTheService = <Fields, Payload>(
  to: Endpoint<Fields, Payload>,
  run: (fields: Sent<NoInfer<Fields>>, me: string) => Partial<NoInfer<Payload>> | void,
) => forMembers(to, (fields, member) => refusing(() => run(fields, String(member.id))))

onTheService(api.createGroup, ({ Name, FaceUrl, person }, me) => ({
  number: groups.create(me, { name: Name, avatar: FaceUrl, fields: { person } }).groupID,
}))

onTheService(api.editGroup, (sent, me) => {
  const field = PROFILE_FIELDS.find(name => sent[name]) ?? invalid('没有要修改的内容')
  groups.update(me, sent.group_id, changeOf(field, sent[field]))
})

onTheService(api.dissolveGroup, ({ group_id }, me) => groups.dismiss(me, group_id))
onTheService(api.leaveGroup, ({ group_id }, me) => groups.quit(me, group_id))
onTheService(api.removeMember, ({ group_id, member_id }, me) => groups.expel(me, group_id, [member_id]))

onTheService(api.editMember, ({ group_id, member_id, Role, gnickname, is_call }, me) => {
  if (Role === 'Admin' || Role === 'Member') return groups.setRole(me, group_id, member_id, Role)
  if (member_id !== me) invalid('没有操作权限')
  if (is_call) groups.mute(me, group_id, is_call === '2')
  else groups.setNameCard(me, group_id, gnickname)
})

/** Checks that these members are in the group. Letting them in, and telling it in the chat, is the messaging service's part. */
function confirmEntry(me: string, groupID: string, userIds: string) {
  const { members } = groups.enteredBy(me, groupID)
  if (!userIds.split(',').every(userId => members.has(userId))) invalid('该用户不在群中')
}
onTheService(api.membersEntered, ({ group_id, stuff_id }, me) => confirmEntry(me, group_id, stuff_id))
onTheService(api.recordJoinTips, ({ group_id, to_member_all }, me) => confirmEntry(me, group_id, to_member_all))

function lineOf({ type, payload }: Content) {
  if (type === 'TIMGroupTipElem') return tipText(payload)
  return type === 'TIMCustomElem' && payload.data === TIP ? payload.description : ''
}

/** A page may know a member by an older nickname. */
const withoutName = (tip: string) => tip.replace(/^".*?"/, '')

/** Mostly repeats a tip that the messaging service has posted itself. Only a leader may add another one. */
onTheService(api.recordTip, ({ group_id, MsgContent }, me) => {
  const deed = withoutName(MsgContent).trim() || invalid('内容不能为空')
  const told = records().messages.filter(({ to, content }) => to === group_id && withoutName(lineOf(content)).trim() === deed)
  if (told.some(({ from }) => from === me)) return
  groups.ledBy(me, group_id)
  if (!told.length) sayInGroup(me, group_id, { type: 'TIMCustomElem', payload: writeTip(MsgContent) })
})

onTheService(api.clearGroupHistory, ({ group_id }, me) => clear(me, `GROUP${group_id}`))
onTheService(api.clearPairHistory, ({ to_account }, me) => clear(me, `C2C${to_account}`))
