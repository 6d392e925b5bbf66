import { daysAgo } from '../world/state'
import type { Group, Place, Records, Stored } from './records'

const CLIENT = '1'
const COUNSELLOR = '2'
const ANCHOR = '3'
const CIRCLE = 'circle-1'

/** From, to, hours ago, the words, and whether they still wait to be read. */
const talk: [string, string, number, string, unread?: true][] = [
  [CLIENT, COUNSELLOR, 74, '苏老师您好，我最近总是睡不好，想和您聊一聊。'],
  [COUNSELLOR, CLIENT, 73.8, '你好，林晓。谢谢你愿意说出来。这样的情况大概持续多久了？'],
  [CLIENT, COUNSELLOR, 73.5, '两个多月了，一躺下脑子里全是工作的事。'],
  [COUNSELLOR, CLIENT, 73.2, '听起来很辛苦。今晚可以试试，睡前把惦记的事写在纸上，留给明天。'],
  [COUNSELLOR, CIRCLE, 30, '本周的小练习：每天记下一件让你觉得还不错的小事。'],
  [CLIENT, CIRCLE, 28, '今天下班路上看到了很好看的晚霞。'],
  [CLIENT, COUNSELLOR, 26, '试了两晚，入睡好像快了一点。'],
  [ANCHOR, CLIENT, 5, '周三晚八点的直播讲“睡前放松”，有空欢迎来听。', true],
  [COUNSELLOR, CLIENT, 1.1, '真为你高兴，一点点变化也很重要。', true],
  [COUNSELLOR, CLIENT, 1, '下次见面时，我们再一起看看你写下的内容。', true],
]

export const newGroup = (groupID: string, name: string, ownerID: string, own: Partial<Group> = {}): Group => ({
  groupID,
  name,
  ownerID,
  avatar: '',
  introduction: '',
  notification: '',
  createTime: daysAgo(0),
  maxMemberCount: own.live ? 100_000 : 200,
  muteAllMembers: false,
  fields: {},
  live: false,
  needsApproval: false,
  members: new Map(),
  applicants: new Set(),
  ...own,
})

export function seeded(): Records {
  const circle = newGroup(CIRCLE, '好好睡觉互助小组', COUNSELLOR, {
    avatar: '/sample/icon/moon-stars-fill.svg',
    introduction: '一起练习放松，慢慢找回好睡眠。',
    notification: '请尊重彼此的隐私，不转发群里的内容。',
    createTime: daysAgo(40),
    needsApproval: true,
    members: new Map([
      [COUNSELLOR, { role: 'Owner', nameCard: '' }],
      [CLIENT, { role: 'Member', nameCard: '' }],
    ]),
  })

  const places: Records['places'] = new Map([CLIENT, COUNSELLOR, ANCHOR].map(userId => [userId, new Map<string, Place>()]))
  function list(userId: string, conversationID: string, readUpTo?: number) {
    const own = places.get(userId)!
    own.set(conversationID, { listed: true, clearedUpTo: 0, readUpTo: readUpTo ?? own.get(conversationID)?.readUpTo ?? 0 })
  }

  const messages = talk.map(([from, to, hours, text, unread], index): Stored => {
    const position = index + 1
    if (to === CIRCLE) for (const userId of circle.members.keys()) list(userId, `GROUP${to}`, position)
    else {
      list(from, `C2C${to}`, position)
      list(to, `C2C${from}`, unread ? undefined : position)
    }
    const content = { type: 'TIMTextElem', payload: { text } } as const
    return {
      position,
      ID: `seeded-${position}`,
      kind: to === CIRCLE ? 'GROUP' : 'C2C',
      from,
      to,
      time: daysAgo(hours / 24),
      content,
    }
  })

  return { position: messages.length, messages, places, groups: new Map([[CIRCLE, circle]]) }
}
