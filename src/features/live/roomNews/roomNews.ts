import { computed, reactive } from 'vue'
import { quietly } from '@/core/answers'
import { keepCurrent } from '@/core/current'
import { currentMember } from '@/core/session'
import { useSponsor } from '@/features/money/checkout/sponsor'
import { roomUserCard } from '@/features/live/talk/api'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import type { MemberLiveStatus } from './api'
import { enterShow, roomIdOf, runningShow } from './shows'

/** The page was opened from inside the room. */
const FROM_ROOM = 9

/** One anchor's room, as its news page knows it from its address and from the servers. */
export function useRoomNews() {
  const page = usePage<'/pages/live_broadcast/LiveNews/LiveNews'>()
  const { roomId = '', member_id = '', from_member_id = member_id, is_live, past } = page.query
  const room = reactive({
    id: roomId,
    ownerId: member_id,
    /** Whoever has come for a recording finds it without the coming lives above it. */
    onlyPast: !!past,
    isOwner: computed(() => !!member_id && same(currentMember()?.id, member_id)),
    /** Whether whoever looks at it is a sponsor: it shows in the links that they share. */
    isSponsor: useSponsor(),
    /** The running show; whether there is one is known once it has been asked for. */
    live: undefined as MemberLiveStatus | undefined,
    state: 'loading' as 'loading' | 'ready',

    async look() {
      const live = await quietly(runningShow(member_id))
      Object.assign(room, { live, state: 'ready', ...(live && { id: roomIdOf(live) }) })
    },

    enter() {
      if (same(is_live, FROM_ROOM)) return toast('你已在直播间')
      if (room.live) return enterShow(room.live, { member_id, from_member_id, isSponsor: room.isSponsor })
    },
  })

  keepCurrent(room.look)
  // Whoever comes by a shared link may not know the anchor: the page's title names them.
  page.onLoad(async () => {
    const anchor = await quietly(roomUserCard({ id: member_id, roomnumber: String(roomId), member_id }))
    if (anchor?.data?.name) page.setTitle(`${anchor.data.name}的直播动态`)
  })

  return room
}

export type RoomNews = ReturnType<typeof useRoomNews>
