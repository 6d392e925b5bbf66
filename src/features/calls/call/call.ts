import { onScopeDispose, reactive, shallowRef, watch } from 'vue'
import { RECONNECTING, TAP_FOR_SOUND } from '@/features/kit/roomEntry/talkingPage'
import type { PlatformError } from '@/platform/basics'
import { type CallEnding, callEndings, type CallKind, calls } from '@/platform/calls'
import { device } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { createAudio } from '@/platform/media'
import { usePage } from '@/platform/pages'
import { settings } from '@/platform/settings'

export const VIDEO = 1
export const VOICE = 2
const RING_BACK_AFTER = 800

export type CallStage = 'idle' | 'invited' | 'dialling' | 'accepted' | 'talking' | 'over'

const endingToasts: Partial<Record<CallEnding, [text: string, ms: number]>> = {
  cancelled: ['对方取消了通话', 2000],
  noAnswer: ['无人接听', 1500],
  timeout: ['呼叫超时', 2000],
  busy: ['用户忙线中', 4000],
  rejected: ['对方拒绝了你的通话请求', 2000],
  lost: ['通话已中断', 2000],
}

interface Listener {
  connected(): void
  ended(how: CallEnding, before: CallStage): void
}

/** A page's end of a call: its stage, its devices and its tones. The call ends with the page. */
export function useCall(firstKind: CallKind, listener: Listener) {
  const page = usePage()
  const ringBack = Object.assign(createAudio(), { loop: true })
  const call = reactive({
    stage: 'idle' as CallStage,
    kind: firstKind,
    muted: false,
    loudspeaker: true,
    camera: false,
    front: true,
    peerVideo: false,
    ownView: shallowRef<HTMLElement | null>(null),
    peerView: shallowRef<HTMLElement | null>(null),
  })
  const isOpen = () => call.stage !== 'idle' && call.stage !== 'over'

  function begin(stage: CallStage, kind: CallKind) {
    const video = kind === VIDEO
    Object.assign(call, { stage, kind, muted: false, loudspeaker: video, camera: video, front: true, peerVideo: false })
  }

  /** Calls by voice or video, whichever the last call on this page was. */
  async function dial(userId: string, { ringsBack = true } = {}) {
    begin('dialling', call.kind)
    if (ringsBack)
      page.later(
        RING_BACK_AFTER,
        () => call.stage === 'dialling' && Object.assign(ringBack, { src: settings.ringBackTone }).play(),
      )
    await calls.call(userId, call.kind).catch(({ message }: PlatformError) => {
      if (isOpen()) end('ended')
      void toast(message)
    })
  }

  /** False where this member's invitation isn't waiting. */
  function present(userId: string | undefined) {
    const invitation = calls.ringing()
    if (!invitation || invitation.userId !== userId) return false
    begin('invited', invitation.kind)
    return true
  }

  function accept() {
    call.stage = 'accepted'
    calls.accept()
  }

  function end(how: CallEnding) {
    const before = call.stage
    Object.assign(call, { stage: 'over', camera: false, peerVideo: false })
    ringBack.stop()
    const [text, ms] = endingToasts[how] ?? []
    void toast(text, { ms })
    listener.ended(how, before)
  }

  const hangup = () => (isOpen() ? calls.hangup() : call.stage === 'idle' && end('ended'))

  function noMicrophone({ message }: PlatformError) {
    call.muted = true
    void toast(message)
  }

  function noCamera({ message }: PlatformError) {
    call.camera = false
    void toast(message)
  }

  function switchMute() {
    call.muted = !call.muted
    calls.mute(call.muted).catch(noMicrophone)
  }

  // Before the listeners, which end with the page too: the page still hears of this ending.
  onScopeDispose(() => isOpen() && calls.hangup())
  for (const how of callEndings) calls.on(how, () => isOpen() && end(how))
  calls.on('connected', () => {
    if (!isOpen()) return
    call.stage = 'talking'
    ringBack.stop()
    listener.connected()
  })
  calls.on('peerVideo', on => (call.peerVideo = on))
  calls.on('noMicrophone', noMicrophone)
  calls.on('noCamera', noCamera)
  calls.on('reconnecting', () => toast(RECONNECTING, { momentary: true }))
  calls.on('autoplayBlocked', () => toast(TAP_FOR_SOUND, { ms: 4000 }))
  calls.on('toVoice', () => {
    Object.assign(call, { kind: VOICE, camera: false, peerVideo: false, loudspeaker: false })
    void toast(device.playsSofter() ? '已切到语音通话,请使用听筒接听' : '已切到语音通话')
  })

  watch([() => call.camera && call.ownView, () => call.front], ([view, front]) =>
    calls.camera(view || null, front).catch(noCamera),
  )
  watch([isOpen, () => call.peerView], ([open, view]) => open && calls.remote(view))
  watch([isOpen, () => call.loudspeaker], ([open, loud]) => {
    ringBack.earpiece = !loud
    if (open) calls.loudspeaker(loud)
  })

  return Object.assign(call, { isOpen, dial, present, accept, hangup, switchMute, end })
}

export type Call = ReturnType<typeof useCall>
