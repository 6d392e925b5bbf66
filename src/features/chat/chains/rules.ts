import { writeCard } from '@/features/kit/sending/cards'
import { CHAIN_PAGE, type SolitaireChain } from './api'

export const LONGEST_TITLE = 100

export const KINDS = [
  { name: '通用', type: '1', title: '', reply: '', placeholder: '请输入接龙内容' },
  { name: '点名', type: '2', title: '点名接龙', reply: '到', placeholder: '请输入点名回复内容' },
  { name: '报名', type: '3', title: '报名接龙', reply: '参加', placeholder: '请输入报名回复内容' },
] as const
export const GENERAL = KINDS[0]

export const cardOf = (chain: SolitaireChain) => writeCard('wordChain', chain.content, { ...chain, pageUrl: CHAIN_PAGE })

function shortened(text: string) {
  const characters = [...text]
  return characters.length > 5 ? `${characters.slice(0, 4).join('')}...` : text
}

export const chainTip = (nick: string, title: string, reply: string) =>
  `"${nick}"已参加群接龙(${shortened(title)})：${shortened(reply)}`

export const isChainTip = (text: string) => /^".*"已参加群接龙\(.{0,7}\)：.{0,7}$/su.test(text)
