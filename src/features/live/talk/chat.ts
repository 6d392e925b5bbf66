import { isOk, listOf, quietly, succeeded } from '@/core/answers'
import type { Answer, Numeric } from '@/core/endpoints'
import { signedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import type { Broadcast, RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { PlatformError } from '@/platform/basics'
import { hideKeyboard, toast, withLoading } from '@/platform/feedback'
import { ImCode } from '@/platform/im/types'
import { keepLine, type LineLookup, muteRoom, type RoomChatRow } from './api'

export type ChatRow = RoomChatRow & { id: string }

/** The line under the rows, for what needs no row of its own. */
export interface FooterNotice {
  userID: Numeric
  userName?: string
  content: string
  level?: Numeric[]
}

export interface ChatLine {
  /** `system`: the page's own word on a change in the room. */
  origin: 'own' | 'received' | 'system'
  id: string
  writerId: string
  text: string
}

export interface ChatRules {
  /** What the lookup of a line carries beyond what every page sends. */
  lookup(line: ChatLine, broadcast: Broadcast): Partial<LineLookup>
  /** Page 1 holds the latest lines. */
  history?(page: number, roomId: string, broadcast: Broadcast): Promise<Answer<{ data: RoomChatRow[] }>>
  /** Only people's lines and the word on mute-all: neither official texts nor the room's introduction. */
  peopleOnly?: boolean
  /** A line goes out without the blanks around it. */
  trims?: boolean
}

const systemRow = (id: string, userName: string, content: string): ChatRow => ({
  id,
  userName,
  content,
  cmd: 'say',
  msg_type: 'system',
})

const HOUSE_RULES: ChatRow = {
  ...systemRow(
    'house rules',
    '小Quarni',
    'Quarnivox禁止未成年直播或打赏，严禁主播诱导未成年人消费。如直播间出现违法、色情低俗、抽烟喝酒、诱导欺诈等行为，请及时举报。如主播在推广商品或服务中引导私下交易，以交友相亲等方式诱导打赏、私下转账或推广此类服务，请谨慎判断，以防财产或人身损失。行车过程中直播存在安全风险，请勿分散主播注意力。',
  ),
  cmd: 'prompt',
}

const SPEECHLESS: Record<string, string> = {
  [ImCode.muted]: '你已被禁言',
  [ImCode.noRight]: '进入直播后才能发言',
  // The room of a live that waits for its anchor doesn't exist yet.
  [ImCode.roomGone]: '主播还没有来，暂时不能聊天',
}

/** What is said in a room. A line shows once the server has told who its writer is. */
export class Chat extends RoomPart {
  rows: ChatRow[] = [HOUSE_RULES]
  footer?: FooterNotice = undefined
  draft = ''
  /** Rises whenever the list should go to its newest row. */
  nudges = 0
  /** Rises whenever the input should take the keyboard. */
  focusRequests = 0
  allMuted = false
  hasOlder = true
  /** The last page of the history that was asked for. */
  private oldestPage = 1
  /** The viewer was away while others may have talked. */
  private mayLack = false

  constructor(
    group: RoomGroup,
    private rules: ChatRules,
  ) {
    super(group)
    group.when('returning', () => (this.mayLack = true))
    group.when('reconnected', () => {
      this.mayLack = true
      void this.loadHistory()
    })
    group.when('joined', profile => (this.allMuted = profile.muteAllMembers))
    group.hear('line', ({ id, text, from }) => this.lookUp({ origin: 'received', id, text, writerId: from.userId }))
    group.hear('comment_del', ({ id }) => (this.rows = this.rows.filter(row => row.id !== id)))
    group.hear('official', ({ id, text, from }) => {
      if (!rules.peopleOnly) this.append({ ...systemRow(id, 'Quarnivox', text), userID: from.userId })
    })
    group.hear('MuteAllMember', ({ id, on }) => {
      this.allMuted = on
      const text = on ? '本群已开启群成员禁言' : '本群已关闭群成员禁言'
      if (rules.peopleOnly) void this.lookUp({ origin: 'system', id, text, writerId: group.myId })
    })
  }

  /** Sends the draft; true when it has gone out, and only then does it leave the input. */
  send = oneAtATime(async () => {
    const text = this.draft
    if (!text.trim()) {
      this.draft = ''
      return false
    }
    if (!signedIn() || !(await this.say(this.rules.trims ? text.trim() : text))) return false
    if (this.draft.startsWith(text)) this.draft = this.draft.slice(text.length)
    hideKeyboard()
    return true
  })

  /** True, or the person has been told why not. */
  async say(text: string) {
    try {
      void this.lookUp({ origin: 'own', id: await this.group.say(text), text, writerId: this.group.myId })
      return true
    } catch (error) {
      if (!(error instanceof PlatformError)) throw error
      void toast(SPEECHLESS[error.code] ?? error.message)
      return false
    }
  }

  prefill(text: string) {
    this.draft = text
    this.focusRequests++
  }

  nudge() {
    this.nudges++
  }

  append(row: ChatRow) {
    if (!this.has(row)) this.rows = [...this.rows, row]
  }

  /** The anchor mutes the room, whose notice then reaches this page too. A refusal is told. */
  async muteAll(on: boolean) {
    const muting = muteRoom({ group_id: this.group.id, MuteAllMember: on ? 'On' : 'Off' })
    if (succeeded(await withLoading('加载中', muting))) this.allMuted = on
  }

  introduce(content: string, userID: Numeric) {
    if (this.rules.peopleOnly) return
    this.append({ id: 'introduction', userID, userName: '温馨提示', content, cmd: 'anchor', msg_type: 'user' })
  }

  loadOlder = oneAtATime(async () => {
    if (await this.loadHistory(this.oldestPage + 1)) this.oldestPage++
  })

  /** The latest lines go below what is shown, older pages above it. True when they have come. */
  async loadHistory(page = 1) {
    const asking = this.rules.history?.(page, this.group.id, this.group.broadcast)
    const answer = asking && (await quietly(asking))
    this.group.heed(answer)
    if (!answer || !isOk(answer)) return false
    const sent = listOf(answer.data).map((row, place) => ({ ...row, id: String(row?.id || `history ${page} ${place}`) }))
    const fresh = sent.filter(row => !this.has(row))
    this.hasOlder = sent.length > 0
    // More has been said than fits a page: what was there would stand before a gap.
    const isGap = page === 1 && this.mayLack && sent.length > 0 && fresh.length === sent.length
    if (isGap) Object.assign(this, { rows: [HOUSE_RULES], oldestPage: 1 })
    if (page === 1) this.mayLack = false
    this.rows = page === 1 ? [...this.rows, ...fresh] : [...fresh, ...this.rows]
    return true
  }

  private has({ id }: ChatRow) {
    return this.rows.some(row => row.id === id)
  }

  private async lookUp(line: ChatLine) {
    const { origin, id, text, writerId } = line
    const { broadcast } = this.group
    const answer = await quietly(
      keepLine({
        mode: origin === 'received' ? 0 : 1,
        type: broadcast.kind,
        GroupId: this.group.id,
        member_id: writerId,
        msgid: id,
        appointment_id: broadcast.appointmentId,
        ...this.rules.lookup(line, broadcast),
      }),
    )
    this.group.heed(answer)
    if (!answer?.data || !isOk(answer)) return
    const { id: userID, nickname: userName, cmd, level, avatar, time } = answer.data
    const row = { id, userID, userName, cmd, level, avatar, time, content: text, isHost: origin === 'own' }
    this.append({ ...row, msg_type: origin === 'system' ? 'system' : 'user' })
  }
}
