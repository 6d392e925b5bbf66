/** The room of an anchor at a computer: they are in it, and hear it, before the live begins. */
import { quietly, succeeded } from '@/core/answers'
import { loginToMessaging } from '@/core/messaging'
import type { TabMember } from '@/features/account/signIn/tabLogin'
import { useCamera } from '@/features/live/camera/camera'
import { enterInteractiveRoom } from '@/features/live/entry/api'
import type { LivePreview } from '@/features/live/previews/api'
import { AnchorRoom } from '@/features/live/room/anchorRoom'
import { CONSOLE } from '@/features/live/room/hosts'
import { useRoom } from '@/features/live/room/room'
import { useRoomPage } from '@/features/live/room/roomPage'
import type { Courseware } from '@/features/live/show/courseware'
import { PUT_OUT, tellPoorLine, useMedia } from '@/features/live/stage/media'
import { MicHost } from '@/features/live/stage/micHost'
import { Stage } from '@/features/live/stage/stage'
import type { ConsoleSession } from './session'
import { PlatformError } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { ImCode } from '@/platform/im'

export class ConsoleRoom extends AnchorRoom {
  /** Why the anchor isn't in the room. */
  failure = ''
  /** The room's group was there before. */
  isUsed = false
  declare readonly courseware: Courseware
  declare stage: Stage
  declare micHost: MicHost

  override get isLive() {
    return this.show.state === 'live' || this.show.state === 'ending'
  }

  override open() {
    void this.camera.preview()
    void this.prepare()
  }

  async prepare() {
    const { group, show, chat, courseware } = this
    this.failure = ''
    try {
      const more = { avatar: show.cover, fields: CONSOLE.show.fields }
      const { profile, existed } = await withLoading('加载中', group.create(show.title, more))
      this.isUsed = existed
      await show.findRunning()
      group.moveIn(profile)
    } catch (error) {
      if (!(error instanceof PlatformError)) throw error
      if (group.isOver) return
      if (error.code !== ImCode.groupIdTaken) return void (this.failure = error.message)
      // The room belongs to another member.
      void toast('请重新登陆账号')
      return void this.leavePage()
    }
    const { appointmentId } = group.broadcast
    const entry = await quietly(enterInteractiveRoom({ groupid: 0, cipher: '', appointment_id: appointmentId }))
    if (entry) succeeded(entry)
    void chat.loadHistory()
    await courseware.load()
    if (courseware.inUse.length) void courseware.show()
  }

  /** The live goes on: within two minutes its anchor can come back to it. */
  override abandon() {
    this.group.leave()
  }
}

/** The room of the console that a component stands in. */
export const useConsole = () => useRoom() as ConsoleRoom

export function useConsoleRoom(live: LivePreview, member: TabMember, session: ConsoleSession) {
  const { roomnumber, appointment_id: appointmentId, timing_day = '', timing_his = '' } = live
  const media = useMedia()
  const login = () => loginToMessaging(member.id).done
  const address = { roomId: roomnumber, anchorId: member.id, appointmentId, login, staysWithoutRoom: true }
  const roomPage = useRoomPage(CONSOLE, address)
  const { page, group } = roomPage
  const stage = new Stage(group, media)
  const studio = {
    camera: useCamera(media, 'computer'),
    sender: { stopSending: () => stage.stepDown() },
    enter: () => stage.enter('audience'),
    send: async () => media.setRole('anchor'),
    setup: {
      title: live.appointment_title,
      cover: live.thumb,
      time: timing_day + timing_his,
      roomtype: live.roomtype,
      roomtypegroup: live.roomtypegroup,
    },
  }
  const room = Object.assign(new ConsoleRoom(group, CONSOLE, studio, session.signOut), {
    stage,
    micHost: new MicHost(group, stage),
  })

  tellPoorLine(media, () => room.isLive)
  stage.on('putOut', how => {
    // This page is ending the live. Should the server's answer be lost, this event is enough to know that it is over.
    if (room.show.state === 'ending' && how === 'closed') return group.leave()
    void toast(PUT_OUT[how])
    if (how !== 'closed' || !room.isLive) return room.show.interrupted()
    // Its anchor has ended it on their phone.
    group.leave()
    room.show.state = 'over'
  })
  page.onShow(() => room.cameToFront())
  page.onHide(() => room.wentOutOfSight())
  session.runs(room)
  return roomPage.host(room, () => room.abandon())
}
