import * as api from '@/features/live/liveEntry/api'
import { answer, paged } from '@server/frame'
import { liveProducts, type Room, rooms } from '@server/world/lives'
import { memberById } from '@server/world/members'

const liveEntry = ({ number, anchorId, title, cover, onAir }: Room): api.LiveEntry => ({
  backcloth: cover,
  nickname: memberById(anchorId)?.nickname,
  title,
  jumptype: 2,
  islive: onAir ? 1 : 2,
  member_id: anchorId,
  groupid: number,
  roomnumber: number,
})

answer(api.liveList, fields =>
  paged(
    rooms()
      .filter(room => room.onAir || fields.type !== '1')
      .map(liveEntry),
    fields,
  ),
)

answer(api.streamState, ({ StreamName }) => ({
  StreamState: rooms().some(room => room.number === StreamName && room.onAir) ? 'active' : 'inactive',
}))

answer(api.runningLiveProducts, () => ({
  data: liveProducts().flatMap(({ id, thumb, running }) => (running ? [{ id, thumb }] : [])),
}))
