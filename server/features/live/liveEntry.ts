import * as api from '@/features/live/liveEntry/api'
import { answer, paged } from '@server/frame'
import { toolForm } from '@server/toolForm'
import { liveProducts, type Room, roomByNumber, rooms } from '@server/world/lives'
import { sayInRoom } from '@server/world/liveTalk'
import { isStreamActive } from '@server/world/meetings'
import { memberById } from '@server/world/members'

function liveEntry({ number, anchorId, title, cover, show }: Room): api.LiveEntry {
  const { nickname, head_img } = memberById(anchorId)!
  return {
    backcloth: cover,
    nickname,
    head_img,
    title,
    jumptype: show?.kind === 'interactive' ? 3 : 2,
    islive: show ? 1 : 2,
    member_id: anchorId,
    groupid: number,
    roomnumber: number,
  }
}

answer(api.liveList, fields => {
  const running = rooms().filter(room => room.show)
  const announced = fields.type === '1' ? [] : rooms().filter(room => !room.show && room.appointments.length)
  return paged([...running, ...announced].map(liveEntry), fields)
})

answer(api.streamState, ({ StreamName }) => ({ StreamState: isStreamActive(StreamName) ? 'active' : 'inactive' }))

answer(api.runningLiveProducts, () => ({
  data: liveProducts().flatMap(({ id, thumb, running }) => (running ? [{ id, thumb }] : [])),
}))

toolForm(
  '/local/live',
  'Say a text in a live room',
  {
    roomnumber: ['Room', 'LiveRoom10000102'],
    text: ['Text, or a control text such as {"type":"close","news":"直播内容违规"}', '欢迎来到直播间'],
  },
  ({ roomnumber, text }) => {
    const room = roomByNumber(roomnumber)
    if (!room) return 'No such room.'
    sayInRoom(room, text)
    return 'Said as the system account.'
  },
)
