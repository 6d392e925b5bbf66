/** How a group learns that its chain has changed. */
import { quietly, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { recordRewrite, recordTip } from '@/features/chat/groups/api'
import { askIm } from '@/features/chat/groups/reading'
import { parseCustom, writeTip } from '@/features/kit/sending/cards'
import { pushNotice } from '@/features/kit/sending/send'
import { conversationIdOf, toGroup } from '@/features/kit/sending/targets'
import { PlatformError, same } from '@/platform/basics'
import { events } from '@/platform/events'
import { im, ImCode, type ImMessage } from '@/platform/im'
import type { SolitaireChain } from './api'
import { cardOf } from './rules'

const SEARCHED_MESSAGES = 100

/** A line that couldn't be sent, as by a muted member, is left out: the entry stands all the same. */
export async function postChainTip(group_id: string, text: string) {
  const { data: message } = await askIm(() => im.send(im.custom(toGroup(group_id), writeTip(text))))
  if (!message) return
  events.emit('updeta_datas', { message, online_in: 369369 })
  void quietly(recordTip({ group_id, MsgContent: text }))
}

export function isCardOf(chainId: Numeric, message: ImMessage) {
  const card = message.type === 'TIMCustomElem' ? parseCustom(message) : undefined
  return card?.type === 'wordChain' && same(card.id, chainId)
}

/** After a reload the page has lost the message that its card handed over. */
async function findCard(chain: SolitaireChain) {
  const { messageList } = await im.history(conversationIdOf(toGroup(chain.group_id)), undefined, SEARCHED_MESSAGES)
  const message = messageList.find(one => isCardOf(chain.id, one))
  if (!message) throw new PlatformError(ImCode.invalid, '消息不存在')
  return message
}

/** True when the card in the chat shows the chain as it is now; else the person has been told. */
export async function rewriteCard(handed: ImMessage | undefined, chain: SolitaireChain) {
  async function rewrite() {
    const message = handed ? (im.find(handed.ID) ?? handed) : await findCard(chain)
    return im.modify({ ...message, type: 'TIMCustomElem', payload: cardOf(chain) })
  }
  const answer = await askIm(rewrite, { otherwise: '接龙已保存，但群里的卡片未能更新' })
  if (!succeeded(answer) || !answer.data) return false
  const { ID, to, payload } = answer.data
  void quietly(recordRewrite({ group_id: to, MsgContent: JSON.stringify(payload), info: JSON.stringify(answer.data), ID }))
  pushNotice(answer.data)
  return true
}
