import { reactive, shallowRef, watch } from 'vue'
import { getUserSig } from '@/core/messaging'
import { RECONNECTING, TAP_FOR_SOUND } from '@/features/kit/roomEntry/talkingPage'
import type { PlatformError } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { im } from '@/platform/im'
import { rtc } from '@/platform/rtc'

export interface RoomParticipant {
  userId: string
  userName: string
  avatarUrl: string
  isVideoOn?: boolean
  isVoiceOn?: boolean
}

/** A room's sound and picture: the own devices, and the others who are there. */
export function useMeeting(roomId: string) {
  const media = rtc.room('meeting')
  media.look({ style: 1, smooth: 9, white: 9, ruddy: 5, sharp: true })
  const meeting = reactive({
    others: [] as RoomParticipant[],
    microphone: false,
    camera: false,
    front: true,
    loudspeaker: true,
    ownView: shallowRef<HTMLElement | null>(null),
  })

  const find = (userId: string) => meeting.others.find(other => other.userId === userId)

  /** Adds the member, or what has become known of them. */
  function note(userId: string, facts: Partial<RoomParticipant> = {}) {
    if (!find(userId)) meeting.others.push({ userId, userName: '', avatarUrl: '' })
    Object.assign(find(userId)!, facts)
  }

  media.on('entered', async ({ userId }) => {
    note(userId)
    const [profile] = await im.profiles([userId]).catch(() => [])
    if (profile && find(userId)) note(userId, { userName: profile.nick, avatarUrl: profile.avatar })
  })
  media.on('left', ({ userId }) => void (meeting.others = meeting.others.filter(other => other.userId !== userId)))
  media.on('audio', ({ userId, on }) => note(userId, { isVoiceOn: on }))
  media.on('video', ({ userId, on }) => note(userId, { isVideoOn: on }))
  media.on('reconnecting', () => toast(RECONNECTING, { momentary: true }))
  media.on('autoplayBlocked', () => toast(TAP_FOR_SOUND, { ms: 4000 }))

  const refused = (device: 'microphone' | 'camera') => (error: PlatformError) => {
    meeting[device] = false
    void toast(error.message)
  }
  const noMicrophone = refused('microphone')
  const noCamera = refused('camera')

  watch(
    () => meeting.microphone,
    on => {
      media.mute('microphone', !on)
      if (on) media.microphone({ lost: noMicrophone }).catch(noMicrophone)
    },
  )
  watch([() => meeting.camera, () => meeting.front], ([on, front]) =>
    media.camera(on ? { view: meeting.ownView, front, lost: noCamera } : null).catch(noCamera),
  )
  watch(() => meeting.loudspeaker, media.loudspeaker)

  return Object.assign(meeting, {
    on: media.on,
    show: media.show,
    async enter(stillWanted: () => boolean) {
      const signature = await getUserSig()
      if (stillWanted()) await media.enter({ roomId, userId: im.userId, signature, role: 'anchor' })
    },
    leave() {
      meeting.microphone = meeting.camera = false
      media.leave()
    },
  })
}

export type Meeting = ReturnType<typeof useMeeting>
