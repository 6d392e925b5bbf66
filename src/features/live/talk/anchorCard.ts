import { quietly, reasonOf, saysLoggedOut, SILENT, signInAgain, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { signedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { followInRoom, roomUserCard, type RoomUserCard } from './api'
import type { Chat } from './chat'

const Change = { done: 1, needless: 3 }
const NUDGE_AFTER = 700

export const openHomepage = (member_id: Numeric) => pages.open('/pages/new_counsel/consult/consult_details', { member_id })

/** A member's card as the room knows them, for what is loaded on the side. A refusal is told. */
export async function cardOf(group: RoomGroup, id: Numeric) {
  const answer = await quietly(roomUserCard({ id, roomnumber: group.id, member_id: group.ownerId }))
  return answer && !group.isOver && succeeded(answer, { loggedOut: SILENT.loggedOut }) ? answer.data : undefined
}

/** Nothing when it has failed; the person has been told. */
export const setFollowing = oneAtATime(
  async (id: Numeric, follow: boolean) => {
    const answer = await followInRoom({ id, isFollow: follow ? 1 : 2 })
    const change = answer.data?.isChange
    if (same(change, Change.needless)) return 'needless'
    if (!same(change, Change.done)) return void (saysLoggedOut(answer) ? signInAgain(answer) : toast(reasonOf(answer)))
    events.emit('follow_switched', id)
    return 'changed'
  },
  id => String(id),
)

/** The anchor, as the header shows them. Their introduction opens the chat. */
export class AnchorCard extends RoomPart<{ introduced: [card: RoomUserCard] }> {
  card?: RoomUserCard = undefined

  constructor(
    group: RoomGroup,
    private chat?: Chat,
  ) {
    super(group)
    group.when('joined', ({ introduction }) => this.introduce(introduction))
    group.when(
      'over',
      events.on('follow_switched', id => same(id, group.ownerId) && this.load()),
    )
  }

  get following() {
    return !!Number(this.card?.is_follow)
  }

  /** True when the viewer has begun to follow. */
  async toggleFollow() {
    const { card, following } = this
    if (!signedIn() || !card || (await setFollowing(card.id, !following)) !== 'changed') return false
    this.card = { ...card, is_follow: following ? 0 : 1 }
    return !following
  }

  async load() {
    const card = await cardOf(this.group, this.group.ownerId)
    return card && (this.card = card)
  }

  private async introduce(content: string) {
    const card = await this.load()
    if (!card) return
    if (content) this.chat?.introduce(content, this.group.ownerId)
    this.timers.later('nudge', NUDGE_AFTER, () => this.chat?.nudge())
    this.emit('introduced', card)
  }
}
