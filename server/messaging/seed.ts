import { type Content, Mark } from '@/platform/im/types'
import { cover } from '../samples/addresses'
import { daysAgo } from '../world/state'
import type { Group, Place, Records, Stored } from './records'

const CLIENT = '1'
const COUNSELLOR = '2'
const ANCHOR = '3'
export const CIRCLE = 'circle-1'
export const CIRCLE_MEMBERS = [COUNSELLOR, CLIENT, '101', '201', '202', '203']

/** `to` is a member or a group. */
export type Said = [from: string, to: string, hoursAgo: number, what: string | Content, unread?: true]

interface Seeds {
  groups?: Group[]
  talk?: Said[]
}

export const contentOf = (what: string | Content): Content =>
  typeof what === 'string' ? { type: 'TIMTextElem', payload: { text: what } } : what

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
  joinOption: 'FreeAccess',
  fields: {},
  live: false,
  members: new Map(),
  applicants: new Set(),
  ...own,
})

export const membersOf = (ownerID: string, ...others: string[]): Group['members'] =>
  new Map([ownerID, ...others].map(userId => [userId, { role: userId === ownerID ? 'Owner' : 'Member', nameCard: '' }]))

function sleepCircle(): Seeds {
  const members = membersOf(COUNSELLOR, ...CIRCLE_MEMBERS)
  members.set('101', { role: 'Admin', nameCard: '' })
  const circle = newGroup(CIRCLE, '好好睡觉互助小组', COUNSELLOR, {
    avatar: cover(3, 'group'),
    introduction: '一起练习放松，慢慢找回好睡眠。',
    notification: '请尊重彼此的隐私，不转发群里的内容。',
    createTime: daysAgo(40),
    joinOption: 'NeedPermission',
    fields: { person: '1' },
    members,
    applicants: new Set(['206']),
  })
  return {
    groups: [circle],
    talk: [
      [COUNSELLOR, CIRCLE, 30, '本周的小练习：每天记下一件让你觉得还不错的小事。'],
      [CLIENT, CIRCLE, 28, '今天下班路上看到了很好看的晚霞。'],
    ],
  }
}

const firstChats = (): Seeds => ({
  talk: [
    [CLIENT, COUNSELLOR, 74, '苏老师您好，我最近总是睡不好，想和您聊一聊。'],
    [COUNSELLOR, CLIENT, 73.8, '你好，林晓。谢谢你愿意说出来。这样的情况大概持续多久了？'],
    [CLIENT, COUNSELLOR, 73.5, '两个多月了，一躺下脑子里全是工作的事。'],
    [COUNSELLOR, CLIENT, 73.2, '听起来很辛苦。今晚可以试试，睡前把惦记的事写在纸上，留给明天。'],
    [CLIENT, COUNSELLOR, 26, '试了两晚，入睡好像快了一点。'],
    [ANCHOR, CLIENT, 5, '周三晚八点的直播讲“睡前放松”，有空欢迎来听。', true],
    [COUNSELLOR, CLIENT, 1.1, '真为你高兴，一点点变化也很重要。', true],
    [COUNSELLOR, CLIENT, 1, '下次见面时，我们再一起看看你写下的内容。', true],
  ],
})

const sources = [firstChats, sleepCircle]

/** For a feature's own groups and messages; call it as the feature's file loads. */
export const alsoSeed = (source: () => Seeds) => void sources.push(source)

export function seeded(): Records {
  const seeds = sources.map(source => source())
  const groups = new Map(seeds.flatMap(one => one.groups ?? []).map(group => [group.groupID, group]))
  const talk = seeds.flatMap(one => one.talk ?? []).sort((a, b) => b[2] - a[2])

  const places: Records['places'] = new Map()
  function list(userId: string, conversationID: string, read?: number) {
    const own = places.get(userId) ?? new Map<string, Place>()
    const readUpTo = read ?? own.get(conversationID)?.readUpTo ?? 0
    own.set(conversationID, { listed: true, clearedUpTo: 0, readUpTo, receiptUpTo: readUpTo })
    places.set(userId, own)
  }

  const messages = talk.map(([from, to, hours, what, unread], index): Stored => {
    const position = index + 1
    const group = groups.get(to)
    for (const userId of group?.members.keys() ?? [from, to]) {
      const conversationID = group ? `GROUP${to}` : `C2C${userId === from ? to : from}`
      list(userId, conversationID, unread && userId !== from ? undefined : position)
    }
    const kind = group ? 'GROUP' : 'C2C'
    const time = daysAgo(hours / 24)
    return { position, ID: `seeded-${position}`, kind, from, to, time, content: contentOf(what), mark: Mark.keep }
  })

  return { position: messages.length, messages, places, groups }
}
