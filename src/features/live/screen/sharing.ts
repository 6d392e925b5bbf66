import { quietly } from '@/core/answers'
import { currentMember } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { shareLink } from '@/features/kit/sharing/links'
import { LOGO, shareInApp, shareOutside } from '@/features/kit/sharing/share'
import type { ShareTarget } from '@/features/kit/sharing/targets'
import type { RoomGoodsItem } from '@/features/live/commerce/api'
import { PUSHED } from '@/features/live/group/group'
import type { PopupPayloads } from '@/features/live/room/popups'
import type { LiveRoom } from '@/features/live/room/room'
import { recordShare } from '@/features/live/talk/api'
import { feedback, toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { settings } from '@/platform/settings'

const IN_APP = 3
const OUTCOME_AFTER = 800
const NEWS = '/pages/live_broadcast/LiveNews/LiveNews'

const isPusher = (room: LiveRoom) => room.kind === PUSHED && room.role === 'anchor'

type Links = Record<'web' | 'inApp', string>

/** Where a share leads people outside the app, and inside it. */
const LINKS: Record<LiveRoom['sharing']['of'], (room: LiveRoom, from_member_id?: number) => Links> = {
  stream: (room, from_member_id) => ({
    web: shareLink('/pages/live_broadcast/livePlayer/H5_live', { roomId: room.id, is_live: 0, from_member_id }),
    inApp: shareLink(NEWS, {
      roomId: room.id,
      member_id: room.ownerId,
      from_member_id: isPusher(room) ? undefined : from_member_id,
    }),
  }),
  interactiveShow: ({ id: group_id, ownerId: member_id }, from_member_id) => ({
    web: shareLink('/pages/live_broadcast/trtcLiveRoom/H5trtcLiveRoom', { member_id, is_live: 0 }),
    inApp: shareLink('/pages/live_broadcast/meeting_detail/meeting_detail', { group_id, live_status: 1, from_member_id }),
  }),
  browserShow({ id: roomId, ownerId: HostID, sponsorId: share_id, group }) {
    const query = { roomId, member_id: 0, appointment_id: group.broadcast.appointmentId, HostID, share_id }
    return {
      web: shareLink('/pages/live_broadcast/pc_livePlayer/h5_livePlayer', query),
      inApp: shareLink('/pages/live_broadcast/pc_livePlayer/app_beginshow', query),
    }
  },
}

/** The card of a shared product. It has no `inApp` link of its own: in the app, it leads to the room that sells it. */
const productOf = ({ sponsorId: share_id }: LiveRoom, { type, item_id: id, nickname = '', title, head_img }: RoomGoodsItem) => ({
  label: `${nickname}分享给您一个商品`,
  title,
  img_src: head_img || LOGO,
  web: shareLink('/pages/live_broadcast/pc_livePlayer/order_settlement', { share_id, type, id }),
})

/** The card for the show, for something that it sells, or for one of the anchor's appointments. */
function contentOf(room: LiveRoom, shared: PopupPayloads['shareSheet']) {
  const me = currentMember()
  const { name = '', head_img } =
    room.role === 'anchor' ? { name: me?.nickname, head_img: me?.head_img } : (room.anchor.card ?? {})
  const show = {
    label: `正在直播中：${name}`,
    title: `${room.sharing.of === 'browserShow' ? me?.nickname : name}邀请你观看直播`,
    img_src: head_img || (isPusher(room) ? settings.liveSharePicture : LOGO),
    ...LINKS[room.sharing.of](room, me?.id),
  }
  if (shared && 'product' in shared) return { ...show, ...productOf(room, shared.product) }
  if (!shared || room.role !== 'anchor') return show
  return { ...show, label: shared.title, title: `直播时间：${shared.content}`, web: shared.link, inApp: shared.link }
}

/** The show as `recordShare` names it; a live from a browser has no id there. */
function showOf({ sharing, kind, recordId }: LiveRoom) {
  if (sharing.of === 'browserShow') return { objid: 0, type: 2 }
  return { objid: recordId, type: kind === PUSHED ? 2 : 1 }
}

/** Gives the share sheet's `select`. */
export function useRoomSharing(room: LiveRoom) {
  const page = usePage()
  const record = () => isPusher(room) || quietly(recordShare({ ...showOf(room), mode: 2 }))

  return oneAtATime(async (target: ShareTarget) => {
    const { web, inApp, ...card } = contentOf(room, room.popups.payload('shareSheet'))
    if (target.value === IN_APP) {
      void record()
      return void shareInApp({ ...card, href: inApp })
    }
    const toastBefore = feedback.toast
    const shared = await shareOutside(target, { ...card, href: web })
    if (shared) void record()
    // Where the link was only copied, the phone is saying so: nothing has been sent yet.
    if (shared && feedback.toast && feedback.toast !== toastBefore) return
    page.later(OUTCOME_AFTER, () => toast(shared ? '分享成功' : '分享失败'))
  })
}
