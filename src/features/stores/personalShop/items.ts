/** Where the things of a shop lead, and in whose name they are bought and shared. */
import type { Numeric } from '@/core/endpoints'
import { currentMember, signedIn } from '@/core/session'
import { MEMBERSHIP } from '@/features/kit/routes/openers'
import { PACKAGE, SERVICE } from '@/features/kit/routes/openProfile'
import { shareLink } from '@/features/kit/sharing/links'
import type { ShareData } from '@/features/kit/sharing/share'
import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'
import { type ShopItemRow, SmallShopItemType as Type } from './api'

export const MEMBERSHIP_CARD = '/static/memberships/grade-1.svg'

interface Kind {
  route: Route
  /** The query with which its screen opens. */
  query(row: ShopItemRow): object
  share(row: ShopItemRow): ShareData
}

const offer = (route: Route): Kind => ({
  route,
  query: ({ id }) => ({ id }),
  share: ({ title, head_img }) => ({ title, label: title, img_src: head_img }),
})

const KINDS: Record<number, Kind> = {
  [Type.service]: offer(SERVICE),
  [Type.package]: offer(PACKAGE),
  [Type.course]: {
    route: '/pages/course/courseDetail/index',
    query: ({ id, project_type }) => ({ open_id: id, project_type }),
    share: ({ title, cover_thumb }) => ({ title, label: title, img_src: cover_thumb }),
  },
  [Type.rights]: {
    route: '/pages/min/qy/qy',
    query: ({ id }) => ({ member_id: id, istype: 2 }),
    share: ({ nickname, head_img }) => ({ title: '好友邀请你查看权益', label: nickname, img_src: head_img }),
  },
  [Type.live]: {
    route: '/pages/live_broadcast/livePlayer/H5_live',
    query: ({ roomnumber, is_live, appointment_id, flownumber }) => ({
      roomId: roomnumber,
      is_live,
      appointment_id,
      flownumber,
    }),
    share: ({ nickname, roomtitle, roombg }) => ({ title: `${nickname}邀请你观看直播`, label: roomtitle, img_src: roombg }),
  },
  [Type.membership]: {
    route: MEMBERSHIP,
    query: () => ({}),
    share: () => ({ title: '注册Quarnivox大会员！', label: '好友邀请您注册VIP', img_src: MEMBERSHIP_CARD }),
  },
}
export const isKnownKind = (kind: Numeric | undefined) => Object.hasOwn(KINDS, String(kind))

/** What the links of a shop carry: its owner, who counts as the sender too. */
export const inNameOf = (id: Numeric | undefined) => ({ small_shop_id: id, from_member_id: id, make: 'make' })

/** Opens it as a purchase through the `visited` shop, or one's own; `undefined` where it can only be shared or is one's own. */
export function openerOf(row: ShopItemRow, kind: number, visited?: Numeric) {
  const { route, query } = KINDS[kind]!
  const me = currentMember()?.id
  if (!visited && (kind === Type.live || kind === Type.membership || (kind === Type.rights && same(row.id, me)))) return undefined
  const through = kind === Type.rights ? inNameOf(row.id) : { small_shop_id: visited ?? me }
  const target = { ...query(row), ...through }
  return () => pages.open(route, target)
}

/** A link to a thing of a shop. What it sells counts for the sharer's own shop. */
export function sharedItem(row: ShopItemRow, kind: number): ShareData | undefined {
  if (!signedIn()) return undefined
  const { route, query, share } = KINDS[kind]!
  const me = currentMember()?.id
  const through = kind === Type.live ? { small_shop_id: me } : inNameOf(me)
  // The page of the memberships has its own name for who has sent the link.
  const sender = kind === Type.membership ? { from_user_id: me } : {}
  return { ...share(row), href: shareLink(route, { ...query(row), ...through, ...sender }) }
}
