import { computed, reactive } from 'vue'
import { isOk, quietly } from '@/core/answers'
import { currentMember } from '@/core/session'
import { sponsorState } from '@/features/money/checkout/api'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { getMemberLiveStatus, LiveSource, type MemberLiveStatus } from './api'

const ON_AIR = 2
/** The page was opened from inside the room. */
const FROM_ROOM = 9

/** One anchor's room, as its news page knows it from its address and from the servers. */
export function useRoomNews() {
  const page = usePage()
  const { roomId = '', member_id = '', from_member_id = member_id, is_live } = page.query
  const room = reactive({
    id: roomId,
    ownerId: member_id,
    isOwner: computed(() => !!member_id && same(currentMember()?.id, member_id)),
    /** Whether whoever looks at it is a sponsor: it shows in the links that they share. */
    isSponsor: false,
    /** The running show, from the first time that one was found; it stays while the page is open. */
    live: undefined as MemberLiveStatus | undefined,

    enter() {
      if (!room.live) return
      const { type, appointment_id, user_id, member_id: owner } = room.live
      if (same(is_live, FROM_ROOM)) return toast('你已在直播间')
      if (same(type, LiveSource.interactive))
        return pages.open('/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom', { type: 2, roomId: room.id, member_id })
      if (same(type, LiveSource.pushed))
        return pages.open('/pages/live_broadcast/livePlayer/livePlayer', {
          roomId: room.id,
          is_live: 0,
          member_id,
          from_member_id,
        })
      return pages.open('/pages/live_broadcast/pc_livePlayer/app_beginshow', {
        roomId: room.id,
        member_id: 0,
        appointment_id,
        HostID: user_id,
        share_id: room.isSponsor ? owner : '0',
        from_member_id,
      })
    },
  })

  async function learnLive() {
    const answer = await quietly(getMemberLiveStatus({ member_id }))
    if (!answer || !isOk(answer) || !same(answer.data?.is_live, ON_AIR)) return
    const live = answer.data!
    if (!Object.values(LiveSource).some(source => same(source, live.type))) return
    room.live = live
    room.id = same(live.type, LiveSource.pushed) ? live.roomnumber : live.groupid
  }
  page.onShow(learnLive)
  void quietly(sponsorState()).then(answer => (room.isSponsor = !!answer && isOk(answer)))

  return room
}

export type RoomNews = ReturnType<typeof useRoomNews>
