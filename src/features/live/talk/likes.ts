import { signedIn } from '@/core/session'
import { throttle } from '@/core/taps'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { encode, type Person } from '@/features/live/group/protocol'
import type { Fields } from '@/platform/im/types'
import type { Chat } from './chat'

export interface LikeRules {
  /** The others' likes show one by one, not only with a notice. */
  showsEach?: boolean
  heartsForOthers?: boolean
}

const NOTICE_EVERY = 3000
const HEART_EVERY = 300

export class Likes extends RoomPart {
  count = 0
  /** Rises by one for each heart that should float. */
  hearts = 0
  /** The anchor's last count, and the others' likes since. */
  private heard = 0

  constructor(
    group: RoomGroup,
    /** The anchor's page keeps the count, which all others follow. */
    private role: 'anchor' | 'viewer',
    private rules: LikeRules,
    private chat?: Chat,
  ) {
    super(group)
    group.hear('praise', ({ from }) => from.userId !== group.myId && this.received(from))
    if (role === 'anchor') return
    group.when('joined', ({ fields }) => this.follow(fields))
    group.hear('fields', ({ fields }) => this.follow(fields))
  }

  like() {
    if (!signedIn() || (this.role === 'anchor' && this.group.state !== 'inside')) return
    this.count++
    this.hearts++
    if (this.role === 'viewer') this.group.tell(encode.praise())
  }

  private floatHeart = throttle(() => this.hearts++, HEART_EVERY)

  private announce = throttle(({ userId, nickName }: Person) => {
    if (this.role === 'viewer') this.count = this.heard
    if (this.chat) this.chat.footer = { userID: userId, userName: nickName, content: '给主播点赞了' }
  }, NOTICE_EVERY)

  private received(from: Person) {
    const { showsEach, heartsForOthers } = this.rules
    this.heard++
    if (this.role === 'anchor') this.count++
    else if (showsEach) this.count = this.heard
    if (heartsForOthers) this.floatHeart()
    this.announce(from)
  }

  private follow({ LiveRoomLikes }: Fields) {
    if (LiveRoomLikes !== undefined) this.count = this.heard = Number(LiveRoomLikes) || 0
  }
}
