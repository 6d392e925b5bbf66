/** A lucky bag holds its anchor's coins from its publishing to its one draw. */
import { randomInt } from 'node:crypto'
import type { LuckyBag } from '@/features/live/commerce/api'
import { isFollowing } from '../account/follows'
import { type Room, roomOfRecord, type Show } from './lives'
import { sayInRoom } from './talk'
import { type Member, memberById } from '../account/members'
import { daysAgo, nextId, state } from '../state'
import { receive, spend } from '../money/wallet'

export interface BagTerms {
  /** Whole coins for each winner. */
  coins: number
  places: number
  seconds: number
  fansOnly?: boolean
  follow?: boolean
  share?: boolean
  /** The comment that must be posted, if any. */
  keyword?: string
}

export interface Bag extends BagTerms {
  id: number
  anchor: Member
  show: Show
  /** Unix seconds. */
  drawAt: number
  joined: Set<Member>
  /** From its draw on. */
  winners?: Member[]
}

export const luckyBags = state<Bag[]>(() => [])

export const runningBag = (room: Room) => luckyBags().find(bag => bag.show === room.show && !bag.winners)

export const noticeOf = ({ id, drawAt, keyword = '' }: Bag): LuckyBag => ({
  lucky_id: id,
  countdown: drawAt - daysAgo(0),
  comment_keyword: keyword,
})

/** Into the running show. Gives the refusal when the anchor has too few coins. */
export function publishBag(room: Room, terms: BagTerms) {
  const anchor = memberById(room.anchorId)!
  const refusal = spend(anchor, 'coins', terms.coins * terms.places * 100, { title: '发布福袋' })
  if (refusal) return refusal
  const bag: Bag = { ...terms, id: nextId(), anchor, show: room.show!, drawAt: daysAgo(0) + terms.seconds, joined: new Set() }
  luckyBags().push(bag)
  sayInRoom(room, { type: 'luckybag', news: noticeOf(bag) })
  // The viewers of a pushed show only wait for the result, and its anchor may be gone by then.
  setTimeout(drawDueBags, terms.seconds * 1000)
}

/** What a member has done of what a bag may ask. A comment counts from the bag's publishing on. */
export const deedsOf = ({ anchor, show, keyword, drawAt, seconds }: Bag, { id }: Member) => ({
  follows: isFollowing(id, anchor.id),
  shared: !!show.visits.get(id)?.shared,
  commented:
    !!keyword && show.lines.some(line => line.memberId === id && line.at >= drawAt - seconds && line.text.includes(keyword)),
})

/** Also after its show has ended: those who joined keep their chance. */
export function drawBag(bag: Bag) {
  if (bag.winners) return
  const { coins, places } = bag
  const lots = [...bag.joined]
  const winners = (bag.winners = Array.from(
    { length: Math.min(places, lots.length) },
    () => lots.splice(randomInt(lots.length), 1)[0]!,
  ))
  bag.show.wins.push(...winners.map(({ id }) => ({ memberId: id, coins, at: daysAgo(0) })))
  for (const winner of winners) receive(winner, 'coins', coins * 100, { title: '福袋中奖' })
  if (winners.length < places) receive(bag.anchor, 'coins', (places - winners.length) * coins * 100, { title: '福袋退回' })
  const room = roomOfRecord(bag.show.id)
  if (room) sayInRoom(room, { type: 'luckybag_draw', win_list: winners.map(({ id }) => ({ member_id: id, win_price: coins })) })
}

export function drawDueBags() {
  for (const bag of luckyBags()) if (bag.drawAt <= daysAgo(0)) drawBag(bag)
}
