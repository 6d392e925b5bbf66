import { quietly, reasonOf, succeeded } from '@/core/answers'
import { currentMember } from '@/core/session'
import { useCamera } from '@/features/live/camera/camera'
import { streamAddresses } from '@/features/live/entry/api'
import { useAnchorRoom } from '@/features/live/room/anchorRoom'
import { PUSHER } from '@/features/live/room/hosts'
import { PUT_OUT } from '@/features/live/stage/media'
import { PlatformError } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { im } from '@/platform/im'
import { usePage } from '@/platform/pages'
import { settings } from '@/platform/settings'
import { streams } from '@/platform/streams'

const WELCOME = '欢迎来到直播间的宝宝，我的每场直播都是精心准备，希望给你带来欢笑，希望给你们展现不一样的直播间，关注我哦～'

/** The room of an anchor who pushes a stream, as the page's address names it. */
export function usePushing() {
  const page = usePage<'/pages/live_broadcast/livePusher/livePusher'>()
  const { roomId = '', flowNumber, backcloth, definition, roomtype, roomtypegroup, appointment_id } = page.query
  const pusher = streams.pusher()
  let address = ''

  /** Where to push to: asked for as soon as the page opens, and again at the start if that failed. */
  async function pushAddress() {
    if (address || !flowNumber) return address
    const answer = await streamAddresses({ type: 2, roomnumber: roomId, flowNumber })
    if (!succeeded(answer)) throw new PlatformError('refused', reasonOf(answer))
    return (address = answer.data?.rtmp ?? '')
  }
  void quietly(pushAddress())

  const room = useAnchorRoom(PUSHER, {
    roomId,
    flowNumber,
    sender: pusher,
    camera: useCamera(pusher, 'pusher', { clarities: Number(definition) || 0 }),
    async send() {
      const to = await pushAddress()
      if (!room.group.isOver) await pusher.push(to)
    },
    setup: {
      title: `${currentMember()?.nickname ?? ''}正在直播`,
      cover: backcloth || settings.liveCover,
      kindCover: backcloth ? undefined : settings.liveKindCover,
      introduction: WELCOME,
      roomtype,
      roomtypegroup,
      announced: appointment_id,
    },
  })

  pusher.on('busy', () => toast('请检查网络连接是否正常', { momentary: true }))
  pusher.on('disconnected', () => {
    void toast(PUT_OUT.lost)
    // Without any connection the server can't be told that the show ends.
    return im.ready ? room.leave() : room.interrupted()
  })
  pusher.on('closed', () => {
    void toast(PUT_OUT.closed, { at: 'top' })
    return room.leave()
  })
  // Another page of the anchor's sends the show, which goes on there.
  pusher.on('replaced', () => {
    void toast(PUT_OUT.kickedOut, { at: 'top' })
    room.exit()
  })
  page.onHide(() => room.isLive && pusher.pause())
  page.onShow(() => pusher.resume())

  return { room, preview: pusher.preview }
}
