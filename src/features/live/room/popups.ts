import { computed, watch } from 'vue'
import type { Numeric } from '@/core/endpoints'
import { signedIn } from '@/core/session'
import type { LuckyBagWinners, RoomGoods, RoomGoodsItem } from '@/features/live/commerce/api'
import { Observable } from '@/features/live/group/observable'

/** The popups that are opened with something to show. */
export interface PopupPayloads {
  /** The card of the member with this id. */
  member_Modal: Numeric
  /** What an anchor can do with the co-host who has this user id. */
  Anchor_Modal: string
  /** The purchase of something from either cart. */
  order_Modal: { cart: 1 | 2; item: RoomGoods }
  /** A coupon was claimed or bought: its value, and the server's words. */
  sign_in: { price?: Numeric; txt?: string; bought?: boolean } | undefined
  /** The server's words on a coupon. */
  user_massage_box: string | undefined
  /** The points that sharing has earned. */
  orValue_code_Modal: Numeric
  /** The coins won from a lucky bag. */
  dd_lq: Numeric
  /** Who has won the last lucky bag. */
  chak_jiang: LuckyBagWinners
  /** Sharing an appointment, whose `content` is its time, or something that the room sells; else the show itself. */
  shareSheet: { title: string; content: string; link: string } | { product: RoomGoodsItem } | undefined
}

/** Those that need nothing but their name. */
interface PlainPopups {
  /** The anchor's menu of everything else, and a viewer's. */
  More_Modal: void
  Modal_all: void
  /** The look of the own picture. */
  beauty: void
  /** The question before the show ends. */
  endShow: void
  /** The pages that the anchor shows. */
  courseware: void
  /** The fan groups to join. */
  qun_Modal: void
  /** The gifts to send, and more coins for them. */
  giftModal: void
  'top-up': void
  /** All goods, and those that the anchor has put into the cart. */
  shoppingCart_Modal: void
  shoppingCart_newModal: void
  /** Sharing needs the member's payment codes, and one is missing. */
  qr_code_Modal: void
  /** The coupons that a viewer can have, and the vouchers that the anchor can hand out. */
  Modal_Coupon: void
  Modal_Z_Coupon: void
  /** Who watches; the second is the plainer one of the pages for the web view. */
  user_Modal: void
  user_Modal_H5: void
  /** The anchor's list of viewers to give a seat to. */
  AudienceLianMai: void
  /** For a viewer: the anchor invites them to a seat; their own application waits. */
  Modal_user_Lianmai: void
  Modal_use_wo_Lianmai: void
  /** For an anchor: other anchors to invite, an invitation from one, and those linked now. */
  AnchorLianMai: void
  Modal_Anchor_Lianmai: void
  AnchorClone: void
  /** The anchor fills a lucky bag; a viewer takes part in the running one. */
  luckybag: void
  'lucky-bag-box': void
  /** The show's set-up: introduction, topic, price, password, and the groups of people who may enter. */
  introduce_Modal: void
  zhuti_Modal: void
  charge_Modal: void
  password_Modal: void
  identity_settings_Modal: void
  /** How sharp the picture is sent. */
  definition_Modal: void
  /** Whose gift effects are shown. */
  SetAudience: void
  /** A viewer gives the room's password. */
  pass_mess_Modal: void
  /** The announced shows, and a form for another. */
  Modal_Preview: void
}

export type PopupName = keyof PopupPayloads | keyof PlainPopups

type PayloadOf<Name extends PopupName> = Name extends keyof PopupPayloads ? PopupPayloads[Name] : undefined
type Opening<Name extends PopupName> =
  undefined extends PayloadOf<Name> ? [payload?: PayloadOf<Name>] : [payload: PayloadOf<Name>]

/** All others are for members. */
const OPEN_TO_VISITORS: PopupName[] = ['Modal_all', 'courseware']

/** Which of a room's popups are open. Any component can open one by its name, whichever draws it. */
export class Popups extends Observable {
  names: PopupName[] = []
  /** Kept after the closing: a popup is still seen while it fades out. */
  private payloads: Partial<Record<PopupName, unknown>> = {}

  open<Name extends PopupName>(name: Name, ...[payload]: Opening<Name>) {
    if (!OPEN_TO_VISITORS.includes(name) && !signedIn()) return
    this.payloads = { ...this.payloads, [name]: payload }
    this.toggle(name, true)
  }

  close(...names: PopupName[]) {
    if (names.some(name => this.isOpen(name))) this.names = this.names.filter(name => !names.includes(name))
  }

  toggle(name: PopupName, open: boolean) {
    if (!open) this.close(name)
    else if (!this.isOpen(name)) this.names = [...this.names, name]
  }

  isOpen(name: PopupName) {
    return this.names.includes(name)
  }

  payload<Name extends keyof PopupPayloads>(name: Name) {
    return this.payloads[name] as PopupPayloads[Name] | undefined
  }

  /** Now if it is open, and at each opening for as long as the calling component lives. */
  whenOpened(name: PopupName, fn: () => unknown) {
    watch(
      () => this.isOpen(name),
      open => open && fn(),
      { immediate: true },
    )
  }

  /** For a popup's `v-model`. */
  model(name: PopupName) {
    return computed({ get: () => this.isOpen(name), set: open => this.toggle(name, open) })
  }
}
