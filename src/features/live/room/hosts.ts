/** All that differs between the pages that host a live room. */
import { listOf } from '@/core/answers'
import { CART_CERTIFICATION, type GoodsRules } from '@/features/live/commerce/goods'
import type { LuckyBagRules } from '@/features/live/commerce/luckyBags'
import { LiveEntryCode } from '@/features/live/entry/api'
import { browserRoad, type EntryRoad, interactiveRoad, PUSHED_CODES, pushedRoad } from '@/features/live/entry/roads'
import { type Broadcast, type GroupRules, INTERACTIVE, PUSHED } from '@/features/live/group/group'
import type { CoursewareRules } from '@/features/live/show/courseware'
import { browserShow, interactiveShow, pushedShow } from '@/features/live/show/roads'
import type { ShowRules } from '@/features/live/show/show'
import { browserRoomLines, roomLines } from '@/features/live/talk/api'
import type { AudienceRules } from '@/features/live/talk/audience'
import type { ChatRules } from '@/features/live/talk/chat'
import type { LikeRules } from '@/features/live/talk/likes'

/** What a host leaves out, its room doesn't have. */
export interface Host {
  role: 'anchor' | 'viewer'
  kind: Broadcast['kind']
  sharing: {
    /** What a share leads to. */
    of: 'stream' | 'interactiveShow' | 'browserShow'
    /** The viewers' menu offers it. */
    inMenu?: boolean
  }
  group: GroupRules
  chat: ChatRules
  likes: LikeRules
  audience: AudienceRules
  goods: GoodsRules
  /** A page for the web view: its popups lack the two controls that need the phone. */
  webView?: boolean
  gifts?: boolean
  luckyBag?: LuckyBagRules
  announcements?: boolean
  courseware?: CoursewareRules
  fanGroups?: { is_group?: 1 }
  /** From the word that the member has signed in elsewhere to their leaving. Left out, the page sees to it. */
  leavesAfterKickOut?: number
  /** What ends the show for this member: the group's dismissal, or the service knowing the room no longer. */
  endsWhen?: 'dismissed' | 'gone'
}

export interface ViewerHost extends Host {
  role: 'viewer'
  entry: EntryRoad
  /** The lists of rooms are told how many were online when the viewer left. */
  tellsOnline?: boolean
  /** A viewer whose page comes back passes the entry again. */
  entersAnew?: boolean
  /** Somebody who hasn't signed in may watch. Whoever then does passes the entry again. */
  visitors?: boolean
  /** The end of the show leads back to where the viewer has come from. */
  endsByGoingBack?: boolean
}

export interface AnchorHost extends Host {
  role: 'anchor'
  show: ShowRules
  /** From the server's begin to the open gate and the opening vouchers. */
  vouchersAfter?: number
  /** A start that can't send leaves the page after so long; else the set-up stays. */
  leavesAfterFailure?: number
}

const pushedChat: ChatRules = {
  lookup: ({ origin, text }, { recordId }) => ({ content: text, record_id: origin === 'own' ? recordId : undefined }),
}
/** What was said before somebody came, or before an anchor's page was loaded anew. */
const history: ChatRules['history'] = (page, GroupId, { kind, recordId, appointmentId }) =>
  roomLines({ type: kind, GroupId, record_id: recordId, page, content: 10, appointment_id: appointmentId })

export const PLAYER: ViewerHost = {
  role: 'viewer',
  kind: PUSHED,
  sharing: { of: 'stream' },
  group: {
    timetable: { firstLook: 1000, pollFrom: 5000, pollEvery: 4000, ready: 6000 },
    gated: ['close', 'luckybag', 'luckybag_draw', 'coupons', 'gift', 'AudienceEffectsChecked'],
    quitsWhenAway: true,
  },
  entry: pushedRoad(),
  chat: { ...pushedChat, history },
  likes: {},
  audience: { greetings: [{ after: 1000 }], nudgeAfter: 1500 },
  goods: { carousel: true },
  gifts: true,
  luckyBag: { takesPart: true },
  announcements: true,
  courseware: {},
  fanGroups: {},
  leavesAfterKickOut: 100,
  tellsOnline: true,
  endsWhen: 'dismissed',
}

/** The same room in a browser, where share links lead. */
export const WEB_PLAYER: ViewerHost = {
  ...PLAYER,
  webView: true,
  visitors: true,
  group: {
    timetable: { firstLook: 2000, pollFrom: 5000, pollEvery: 6000, ready: 4000 },
    gated: ['close', 'luckybag', 'luckybag_draw', 'coupons'],
    quitsWhenAway: true,
  },
  entry: pushedRoad(
    { ...PUSHED_CODES, [LiveEntryCode.unreadable]: 'refused', [LiveEntryCode.signInToPay]: 'signIn', [-2]: 'signIn' },
    { visitors: true },
  ),
  chat: pushedChat,
  likes: { showsEach: true },
  gifts: false,
  leavesAfterKickOut: undefined,
  tellsOnline: false,
}

export const PUSHER: AnchorHost = {
  role: 'anchor',
  kind: PUSHED,
  sharing: { of: 'stream' },
  group: {
    timetable: { firstLook: 1000, pollFrom: 5000, pollEvery: 6000, ready: 12_000 },
    gated: ['close', 'coupons'],
    deafAtFirst: true,
  },
  show: { road: pushedShow, beginAfter: 1000, introducedByHand: true },
  chat: { ...pushedChat, history },
  likes: { heartsForOthers: true },
  audience: { greetings: [{ after: 0 }] },
  goods: { carousel: true, seller: { qualifyAt: '/pages/vipinfo/index/index' } },
  gifts: true,
  luckyBag: { draws: true, tellsRefusedDraw: true },
  announcements: true,
  courseware: {},
  fanGroups: { is_group: 1 },
  leavesAfterKickOut: 1000,
  vouchersAfter: 5000,
  leavesAfterFailure: 800,
}

const interactive = {
  kind: INTERACTIVE,
  sharing: { of: 'interactiveShow', inMenu: true },
  chat: { lookup: ({ origin, text }, { recordId }) => ({ record_id: recordId, content: origin === 'own' ? text : undefined }) },
  gifts: true,
  leavesAfterKickOut: 1000,
  endsWhen: 'gone',
} satisfies Partial<Host>

const interactiveGates = {
  gated: ['close', 'luckybag_draw', 'coupons', 'anchorSignal', 'viewerSignal', 'LianmaiChecked', 'AudienceEffectsChecked'],
  deafAtFirst: true,
} satisfies Partial<GroupRules>

const interactiveGreeting = { greetings: [{ after: 0 }, { after: 400, withoutBadges: true }], nudgeAfter: 1500 }

export const INTERACTIVE_VIEWER: ViewerHost = {
  ...interactive,
  role: 'viewer',
  group: { ...interactiveGates, timetable: { firstLook: 500, pollFrom: 500, pollEvery: 6000, ready: 4500 } },
  entry: interactiveRoad,
  likes: { heartsForOthers: true },
  audience: interactiveGreeting,
  goods: {},
  luckyBag: { draws: true, takesPart: true },
}

export const INTERACTIVE_ANCHOR: AnchorHost = {
  ...interactive,
  role: 'anchor',
  chat: { ...interactive.chat, history },
  group: { ...interactiveGates, timetable: { firstLook: 1000, pollFrom: 5000, pollEvery: 6000, ready: 9000 } },
  // Nobody is linked with the anchor yet, also where a show goes on.
  show: { road: interactiveShow, beginAfter: 0, fields: { LianmaiChecked: 'true', LianmaiAnchor: '[]' } },
  likes: { heartsForOthers: true },
  audience: { ...interactiveGreeting },
  goods: { seller: { qualifyAt: CART_CERTIFICATION, namesRoom: true } },
  luckyBag: { draws: true },
}

/** What the pages of a room have in common whose anchor sits at a computer. */
const browserRoom = {
  kind: INTERACTIVE,
  sharing: { of: 'browserShow' },
  chat: {
    lookup({ origin, text }, { recordId }) {
      if (origin === 'received') return { isHost: false, type_type: 'user' }
      if (origin === 'system') return { content: text, cmd: '2', type_type: 'system' }
      return { content: text, record_id: recordId, isHost: true, type_type: 'user' }
    },
    async history(page, GroupId, { kind, recordId, appointmentId }) {
      const asked = { type: kind, GroupId, record_id: recordId, page, num: 20, appointment_id: appointmentId }
      const answer = await browserRoomLines(asked)
      return { ...answer, data: listOf(answer.data).map(({ type = 'user', ...row }) => ({ ...row, msg_type: type })) }
    },
    peopleOnly: true,
  },
  courseware: { several: true },
  leavesAfterKickOut: 600,
} satisfies Partial<Host>

export const WEB_VIEWER: ViewerHost = {
  ...browserRoom,
  role: 'viewer',
  webView: true,
  group: { timetable: { firstLook: 500, pollFrom: 5000, pollEvery: 6000, ready: 0 }, gated: 'all' },
  entry: browserRoad,
  chat: { ...browserRoom.chat, trims: true },
  likes: { showsEach: true, heartsForOthers: true },
  audience: { keepsUp: true, greetings: [] },
  goods: { explained: true },
  entersAnew: true,
  endsByGoingBack: true,
}

export const APP_VIEWER: ViewerHost = { ...WEB_VIEWER, webView: false }

/** The anchor at the computer. */
export const CONSOLE: AnchorHost = {
  ...browserRoom,
  role: 'anchor',
  chat: {
    ...browserRoom.chat,
    lookup(line, broadcast) {
      const fields = browserRoom.chat.lookup(line, broadcast)
      return line.origin === 'own' ? { ...fields, cmd: 'anchor' } : fields
    },
  },
  group: {
    timetable: { firstLook: 800, pollFrom: 5000, pollEvery: 6000, ready: 1000 },
    gated: 'all',
    ignores: ['close', 'coupons', 'barrage'],
    ownOnly: true,
  },
  show: {
    road: browserShow,
    beginAfter: 0,
    asksFirst: true,
    fields: { LianmaiChecked: 'true' },
  },
  likes: { showsEach: true },
  audience: { keepsUp: true, greetings: [] },
  goods: {},
}
