import * as api from '@/features/kit/liveEntry/api'
import { answer } from '@server/frame'
import { toolForm } from '@server/toolForm'
import { isStreamActive } from '@server/world/calls/meetings'
import { liveProducts, roomByNumber } from '@server/world/live/lives'
import { sayInRoom } from '@server/world/live/talk'

answer(api.streamState, ({ StreamName }) =>
  isStreamActive(StreamName) ? { StreamState: 'active' } : { StreamState: 'inactive', txtx: '主播暂时不在直播中' },
)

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
