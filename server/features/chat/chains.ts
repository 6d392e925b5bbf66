/** What a group does together: word chains, and check-ins with a photo. */
import { formatTime } from '@/core/time'
import * as api from '@/features/chat/chains/api'
import { cardOf, KINDS, LONGEST_TITLE } from '@/features/chat/chains/rules'
import { groupCheckIns, recordRewrite } from '@/features/chat/groups/api'
import { parseCustom, writeCard } from '@/features/kit/sending/cards'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { invalid, refusing } from '@server/messaging/accounts'
import { modify, seenMessage } from '@server/messaging/chats'
import { enteredBy } from '@server/messaging/groups'
import { alsoSeed, CIRCLE, CIRCLE_MEMBERS, type Said } from '@server/messaging/seed'
import { isHeardIn } from '@server/messaging/records'
import { heardOf, messageFor } from '@server/messaging/views'
import { examples } from '@server/routeList'
import { type Member, memberById } from '@server/world/account/members'
import { checkIns } from '@server/world/chat/checkIns'
import { drop, nextId, state } from '@server/world/state'

interface Chain {
  id: number
  /** Empty until its initiator first asks for it in a group. */
  groupID: string
  initiator: number
  title: string
  type: string
  entries: { record_id: number; member_id: number; content: string }[]
}

const rollCall = (): Chain => ({
  id: 1,
  groupID: CIRCLE,
  initiator: 2,
  title: '今晚十点放松练习点名',
  type: '2',
  entries: [{ record_id: 1, member_id: 2, content: '到' }],
})

const chains = state(() => [rollCall()])

function recordOf({ id, groupID, initiator, title, type, entries }: Chain, me: number, memberIds: string[]): api.SolitaireChain {
  const hasJoined = (memberId: unknown) => entries.some(entry => same(entry.member_id, memberId))
  return {
    id,
    group_id: groupID,
    content: title,
    type,
    status: 1,
    member_id: initiator,
    name: memberById(initiator)?.nickname ?? '',
    join: entries.map(entry => {
      const { nickname = '', head_img = '' } = memberById(entry.member_id) ?? {}
      return { ...entry, nickname, head_img }
    }),
    join_count: entries.length,
    not_join_count: memberIds.filter(memberId => !hasJoined(memberId)).length,
    is_join: Number(hasJoined(me)),
  }
}

alsoSeed(() => {
  const { memberId, image } = checkIns()[0]!
  const photo = writeCard('watermark', '水印照片', { imageUrl: image, watermark_id: 1 })
  const talk: Said[] = [
    [String(memberId), CIRCLE, 21.6, { type: 'TIMCustomElem', payload: photo }],
    ['2', CIRCLE, 20, { type: 'TIMCustomElem', payload: cardOf(recordOf(rollCall(), 2, CIRCLE_MEMBERS)) }],
  ]
  return { talk }
})

examples({
  [api.CHAIN_PAGE]: { query: { group_id: CIRCLE, id: 1, type: 3 } },
  '/TUIKit/watermark-item': { query: { group_id: CIRCLE } },
})

const chainById = (id: string) => chains().find(chain => same(chain.id, id)) ?? invalid('接龙不存在')
const checkedReply = (text: string) => (text.trim() ? text : invalid('请输入接龙内容'))

function checkedTitle(text: string) {
  if (!text.trim()) invalid('请输入接龙标题')
  return text.length > LONGEST_TITLE ? invalid('接龙标题过长') : text
}

function chainFor(member: Member, id: string) {
  const chain = chainById(id)
  enteredBy(String(member.id), chain.groupID)
  return chain
}

const ownEntry = ({ entries }: Chain, member: Member, id: string) =>
  entries.find(entry => same(entry.record_id, id) && entry.member_id === member.id) ?? invalid('只能操作自己的接龙')

forMembers(api.createChain, ({ content, type, joinContent }, { id: member_id }) =>
  refusing(() => {
    if (!KINDS.some(kind => kind.type === type)) return refuse('接龙类型不正确')
    const title = checkedTitle(content)
    const entries = [{ record_id: nextId(), member_id, content: checkedReply(joinContent) }]
    const chain = { id: nextId(), groupID: '', initiator: member_id, title, type, entries }
    chains().push(chain)
    return { relay_id: chain.id }
  }),
)

forMembers(api.chainDetail, ({ relay_id, group_id }, member) =>
  refusing(() => {
    const me = String(member.id)
    const group = enteredBy(me, group_id)
    const chain = chainById(relay_id)
    if (chain.initiator === member.id) chain.groupID ||= group_id
    const isThere = chain.groupID === group_id && isHeardIn(group, String(chain.initiator), me)
    return isThere ? { data: heardOf(recordOf(chain, member.id, [...group.members.keys()]), group, me) } : refuse('接龙不存在')
  }),
)

/** One entry for each member: who joins again, as after a lost reply, rewords theirs. */
forMembers(api.joinChain, ({ relay_id, joinContent }, member) =>
  refusing(() => {
    const { entries } = chainFor(member, relay_id)
    const content = checkedReply(joinContent)
    const own = entries.find(entry => entry.member_id === member.id)
    if (own) own.content = content
    else entries.push({ record_id: nextId(), member_id: member.id, content })
  }),
)

forMembers(api.editChainEntry, ({ relay_id, record_id, joinContent, content }, member) =>
  refusing(() => {
    const chain = chainFor(member, relay_id)
    const title = content && chain.initiator === member.id ? checkedTitle(content) : chain.title
    ownEntry(chain, member, record_id).content = checkedReply(joinContent)
    chain.title = title
  }),
)

forMembers(api.deleteChainEntry, ({ relay_id, record_id }, member) =>
  refusing(() => {
    const chain = chainFor(member, relay_id)
    const own = ownEntry(chain, member, record_id)
    drop(chain.entries, one => one === own)
  }),
)

/** Two who join at once can overwrite each other's entry on the card, so it is written anew from the chain itself. */
forMembers(recordRewrite, ({ ID }, member) =>
  refusing(() => {
    const me = String(member.id)
    const message = messageFor(seenMessage(me, ID), me)
    const card = message.type === 'TIMCustomElem' ? parseCustom(message) : undefined
    const chain = chainById(card?.type === 'wordChain' ? card.id : '')
    if (chain.groupID !== message.to) return refuse('接龙不存在')
    const record = recordOf(chain, member.id, [...enteredBy(me, chain.groupID).members.keys()])
    modify(me, { ...message, type: 'TIMCustomElem', payload: cardOf(record) })
  }),
)

forMembers(groupCheckIns, ({ group_id, date, page, limit }, member) =>
  refusing(() => {
    const me = String(member.id)
    const group = enteredBy(me, group_id)
    const rows = checkIns()
      .filter(({ groupID, time }) => groupID === group_id && (!date || formatTime(time) === date))
      .filter(({ memberId }) => isHeardIn(group, String(memberId), me))
      .map(({ memberId, image, time }) => {
        const { nickname = '', head_img = '' } = memberById(memberId) ?? {}
        return { name: nickname, head_img, url_image: image, create_time: formatTime(time, 'YYYY-MM-DD HH:MM') }
      })
    return { ...paged(rows, { page, limit }), count_clock: rows.length }
  }),
)
