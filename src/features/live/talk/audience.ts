import { listOf, quietly, SILENT, succeeded } from '@/core/answers'
import { currentMember } from '@/core/session'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import type { Person } from '@/features/live/group/protocol'
import type { Fields } from '@/platform/im/types'
import { settings } from '@/platform/settings'
import { roomAudience, type RoomAudienceEntry } from './api'
import type { Chat } from './chat'

export interface AudienceRules {
  /** The list is read anew whenever somebody comes or goes, not only while the header has room. */
  keepsUp?: boolean
  /** When the member's own arrival is told under the chat, in milliseconds after the first list. */
  greetings: { after: number; withoutBadges?: boolean }[]
  nudgeAfter?: number
}

/** How many faces a header shows. */
export const FACES_SHOWN = 3
const ENTERED = '进入直播间'

/** The pictures for a member's badge codes. */
export const badgesOf = (level: RoomAudienceEntry['level']) =>
  listOf(level).flatMap(code => settings.levelBadges[Number(code) - 1] ?? [])

export class Audience extends RoomPart {
  list: RoomAudienceEntry[] = []
  /** The people who have come since the show began. */
  visits = 0
  /** The first list has been answered: the member counts as in the room. */
  greeted = false
  /** Only those whose names hold this are listed. */
  keywords = ''
  /** Those who are counted, where this page counts. */
  private counted = new Set<string>()
  /** The count goes on from an earlier one, which includes the people who are found in the room at first. */
  private goesOn = false

  constructor(
    group: RoomGroup,
    /** The anchor's page counts the people, which all others follow. */
    private role: 'anchor' | 'viewer',
    private rules: AudienceRules,
    private chat?: Chat,
  ) {
    super(group)
    group.when('firstLook', () => this.refresh())
    group.hear('entered', ({ members }) => this.entered(members))
    if (rules.keepsUp) group.hear('left', () => this.refresh())
    if (role === 'anchor') return
    group.when('joined', ({ fields }) => this.follow(fields))
    group.hear('fields', ({ fields }) => this.follow(fields))
  }

  async refresh() {
    const { id, broadcast } = this.group
    void this.group.checkMembers()
    const { kind: type, recordId: record_id, appointmentId: appointment_id } = broadcast
    const { keywords } = this
    const asked = { type, roomnumber: id, record_id, appointment_id, keywords: keywords || undefined }
    const answer = await quietly(roomAudience(asked))
    if (this.group.isOver || keywords !== this.keywords) return
    if (answer && succeeded(answer, { loggedOut: SILENT.loggedOut })) this.list = listOf(answer.list)
    this.count(this.list.map(({ userid }) => String(userid)))
    this.greet()
  }

  /** Starts the count at `visits`, which is above 0 for a show that its anchor comes back to. */
  countFrom(visits: number) {
    this.visits = visits
    this.goesOn = visits > 0
    this.counted.clear()
  }

  private count(userIds: string[]) {
    if (this.role !== 'anchor') return
    const fresh = userIds.filter(id => id !== this.group.ownerId && !this.counted.has(id))
    fresh.forEach(id => this.counted.add(id))
    if (!this.goesOn) this.visits += fresh.length
    this.goesOn = false
  }

  greet() {
    if (this.greeted) return
    this.greeted = true
    this.group.listen()
    const { chat } = this
    const { greetings, nudgeAfter } = this.rules
    const me = currentMember()
    if (!chat || !me) return
    for (const { after, withoutBadges } of greetings) {
      const notice = { userID: me.id, userName: me.nickname, content: ENTERED, level: withoutBadges ? undefined : me.level }
      this.timers.later(`greeting ${after}`, after, () => (chat.footer = notice))
    }
    if (nudgeAfter) this.timers.later('nudge', nudgeAfter, () => chat.nudge())
  }

  private entered(members: Person[]) {
    const { myId, ownerId } = this.group
    // A member hears of their own joining too; their greeting tells of that.
    const others = members.filter(({ userId }) => userId !== myId)
    if (!others.length) return
    // An anchor whose line is back may not be on air yet.
    const first = others.find(({ userId }) => userId !== ownerId)
    if (first && this.chat) this.chat.footer = { userID: first.userId, userName: first.nickName, content: ENTERED }
    this.count(others.map(({ userId }) => userId))
    if (this.rules.keepsUp || this.list.length < FACES_SHOWN) void this.refresh()
  }

  private follow({ personTime }: Fields) {
    if (personTime !== undefined) this.visits = Number(personTime) || 0
  }
}
