import { computed, watch } from 'vue'
import type { Numeric } from '@/core/endpoints'
import type { LuckyBagWinners, RoomGoods } from '@/features/live/commerce/api'
import { Observable } from '@/features/live/group/observable'

/** The popups that are opened with something to show. */
export interface PopupPayloads {
  /** The member whose card it is. */
  member_Modal: Numeric
  /** The co-host's user id. */
  Anchor_Modal: string
  order_Modal: { cart: 1 | 2; item: RoomGoods }
  /** A coupon that was claimed or bought: its value, and the server's words. */
  sign_in: { price?: Numeric; txt?: string; bought?: boolean } | undefined
  /** The server's words. */
  user_massage_box: string | undefined
  /** Points earned. */
  orValue_code_Modal: Numeric
  /** Coins won. */
  dd_lq: Numeric
  chak_jiang: LuckyBagWinners
  /** An appointment; without one, the show itself is shared. */
  shareSheet: { title: string; content: string } | undefined
}

export type PopupName =
  | keyof PopupPayloads
  | 'beauty'
  | 'endShow'
  | 'courseware'
  | 'More_Modal'
  | 'Modal_all'
  | 'giftModal'
  | 'top-up'
  | 'qun_Modal'
  | 'shoppingCart_Modal'
  | 'shoppingCart_newModal'
  | 'qr_code_Modal'
  | 'Modal_Coupon'
  | 'Modal_Z_Coupon'
  | 'user_Modal'
  | 'user_Modal_H5'
  | 'AudienceLianMai'
  | 'Modal_user_Lianmai'
  | 'Modal_use_wo_Lianmai'
  | 'AnchorLianMai'
  | 'Modal_Anchor_Lianmai'
  | 'AnchorClone'
  | 'luckybag'
  | 'lucky-bag-box'
  | 'introduce_Modal'
  | 'zhuti_Modal'
  | 'definition_Modal'
  | 'SetAudience'
  | 'charge_Modal'
  | 'password_Modal'
  | 'pass_mess_Modal'
  | 'identity_settings_Modal'
  | 'Modal_Preview'

type PayloadOf<Name extends PopupName> = Name extends keyof PopupPayloads ? PopupPayloads[Name] : undefined
type Opening<Name extends PopupName> =
  undefined extends PayloadOf<Name> ? [payload?: PayloadOf<Name>] : [payload: PayloadOf<Name>]

/** Which of a room's popups are open. Whoever wants one names it; who draws it is somebody else. */
export class Popups extends Observable {
  names: PopupName[] = []
  /** Kept after the closing: a popup is still seen while it fades out. */
  private payloads: Partial<Record<PopupName, unknown>> = {}

  open<Name extends PopupName>(name: Name, ...[payload]: Opening<Name>) {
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
