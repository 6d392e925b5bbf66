import type { Component } from 'vue'
import type { PopupName } from '@/features/live/room/popups'
import type { LiveRoom } from '@/features/live/room/room'

/** Popups that share their state: one component draws them all, from the first opening of any until the page ends. */
export interface Family {
  popups: PopupName[]
  code(): Promise<{ default: Component }>
  /** Where it is likely to be opened, its code is fetched ahead. Without this, in every room. */
  expectedIn?(room: Parts): unknown
}

type Parts = Pick<Partial<LiveRoom>, 'fanGroups'> & { goods: { sells: unknown } } & {
  [Part in Exclude<keyof LiveRoom, 'goods' | 'fanGroups'>]?: unknown
}
/** What a viewer's room usually has. */
const VIEWERS: Parts = { entry: true, gifts: true, luckyBag: true, goods: { sells: true } }

/** Fetches the code of a viewer's popups before anybody enters a room. */
export async function fetchViewersPopups() {
  for (const { code, expectedIn } of families) if (!expectedIn || expectedIn(VIEWERS)) await code()
}

export const families: Family[] = [
  { popups: ['More_Modal', 'Modal_all'], code: () => import('./RoomMenu.vue') },
  { popups: ['giftModal'], code: () => import('./GiftPanel.vue'), expectedIn: room => room.entry && room.gifts },
  { popups: ['user_Modal', 'user_Modal_H5', 'member_Modal'], code: () => import('@/features/live/people/RoomPeople.vue') },
  {
    popups: [
      'introduce_Modal',
      'zhuti_Modal',
      'definition_Modal',
      'charge_Modal',
      'password_Modal',
      'pass_mess_Modal',
      'SetAudience',
      'identity_settings_Modal',
    ],
    code: () => import('@/features/live/settings/RoomSettings.vue'),
    expectedIn: room => room.show,
  },
  {
    popups: ['shoppingCart_Modal', 'shoppingCart_newModal'],
    code: () => import('@/features/live/cart/Carts.vue'),
    expectedIn: room => room.goods.sells || room.show,
  },
  { popups: ['order_Modal'], code: () => import('@/features/live/cart/RoomPurchase.vue'), expectedIn: room => room.entry },
  { popups: ['top-up'], code: () => import('@/features/live/cart/TopUp.vue'), expectedIn: room => room.entry },
  {
    popups: ['Modal_Coupon', 'Modal_Z_Coupon', 'sign_in', 'user_massage_box'],
    code: () => import('@/features/live/vouchers/RoomCoupons.vue'),
  },
  { popups: ['qun_Modal'], code: () => import('./FanGroupList.vue'), expectedIn: room => room.fanGroups?.list.length },
  { popups: ['orValue_code_Modal'], code: () => import('./PointsEarned.vue'), expectedIn: () => false },
  { popups: ['qr_code_Modal'], code: () => import('./MissingQrCode.vue'), expectedIn: () => false },
  {
    popups: ['AudienceLianMai'],
    code: () => import('@/features/live/linking/MicHostPopups.vue'),
    expectedIn: room => room.micHost,
  },
  {
    popups: ['Modal_user_Lianmai', 'Modal_use_wo_Lianmai'],
    code: () => import('@/features/live/linking/MicGuestPopups.vue'),
    expectedIn: room => room.micGuest,
  },
  {
    popups: ['AnchorLianMai', 'Modal_Anchor_Lianmai', 'AnchorClone', 'Anchor_Modal'],
    code: () => import('@/features/live/linking/CoHostingPopups.vue'),
    expectedIn: room => room.coHosting,
  },
  {
    popups: ['luckybag', 'lucky-bag-box', 'dd_lq', 'chak_jiang'],
    code: () => import('@/features/live/bags/LuckyBagPopups.vue'),
    expectedIn: room => room.luckyBag,
  },
  { popups: ['Modal_Preview'], code: () => import('@/features/live/previews/PreviewPopup.vue'), expectedIn: room => room.show },
]
