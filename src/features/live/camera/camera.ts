import { reactive } from 'vue'
import type { PlatformError } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import type { CameraOptions, Look, Sender } from '@/platform/rtc'

const CLARITIES = ['标清画质', '高清画质', '超清画质', '蓝光画质']

export type Device = 'camera' | 'microphone'

interface Kind {
  /** What is in effect at first. Only one that names `sharp` offers the switch for it. */
  look: Partial<Look>
  /** The styles that can be chosen, by their value. */
  styles: string[]
  /** False for a computer, whose camera has no front and back: the own picture isn't mirrored. */
  front?: boolean
  /** Of the microphone, in per cent. */
  volume?: number
}

const KINDS = {
  pusher: { look: { style: 0, smooth: 9, white: 9, ruddy: 6, sharp: true }, styles: ['光滑', '自然', '磨皮'] },
  room: { look: { style: 1, smooth: 9, white: 9, ruddy: 5 }, styles: ['光滑', '自然'] },
  computer: { look: {}, styles: [], front: false, volume: 80 },
} satisfies Record<string, Kind>

type Settings = Required<Pick<CameraOptions, 'front' | 'mirror' | 'zoom' | 'clarity'>>

/** Why it failed, which the person has been told; empty if it worked. */
const failureOf = (attempt: Promise<unknown>) =>
  attempt.then(
    () => '',
    ({ message }: PlatformError) => toast(message).then(() => message),
  )

/** The own camera and microphone in a live room, as the controls show them: what is marked here is in effect. */
export function useCamera(sender: Sender, kind: keyof typeof KINDS, { clarities = 0 } = {}) {
  const { look, styles, front = true, volume = 100 }: Kind = KINDS[kind]
  const camera = reactive({
    /** The first opening is over, whatever came of it. */
    tried: false,
    /** Why the devices couldn't be opened the last time. */
    failure: '',
    front,
    mirror: false,
    zoom: 0,
    clarity: 0,
    torch: false,
    muted: false,
    /** The camera alone is turned off. */
    off: false,
    volume,
    /** The ids of the chosen devices; without one, the browser's first is used. */
    chosen: {} as Partial<Record<Device, string>>,
    /** The microphone has been opened. */
    hears: false,
    largestZoom: 0,
    look: { filter: null, strength: 0.5, reverb: 0, voice: 0, ...look } as Partial<Look>,
    styles,
    /** The levels that can be chosen, by their value. */
    clarities: CLARITIES.slice(0, clarities),
  })
  const settings = ({ front, mirror, zoom, clarity }: Settings = camera) => ({ front, mirror, zoom, clarity })
  const sound = () => ({ deviceId: camera.chosen.microphone, volume: camera.volume, lost: noMicrophone })
  /** From the first opening to `close`. At other times no control may turn a device on. */
  let wanted = false
  let resting = false
  /** Without a microphone, `camera.muted` is true all the same. */
  let mutedByChoice = false
  sender.look(camera.look)

  function noCamera({ message }: PlatformError) {
    camera.failure = message
    void toast(message)
  }

  function noMicrophone({ message }: PlatformError) {
    camera.muted = true
    void toast(message)
  }

  async function apply() {
    if (!wanted) return
    await sender.camera(camera.off || resting ? null : { ...settings(), deviceId: camera.chosen.camera, lost: noCamera })
    camera.largestZoom = sender.largestZoom()
    camera.failure = ''
  }

  /** What the phone can't do is taken back. */
  async function change(next: Partial<Settings>) {
    const before = settings()
    Object.assign(camera, next)
    if (!(await failureOf(apply()))) return
    Object.assign(camera, before)
    await failureOf(apply())
  }

  /** For settings that open the camera anew: its light is off then, and its zoom is back at the start. */
  function reopen(next: Partial<Settings>) {
    camera.torch = false
    return change({ ...next, zoom: 0 })
  }

  async function listen() {
    if (!wanted) return
    await sender.microphone(sound())
    camera.hears = wanted
    camera.muted = mutedByChoice
  }

  /** False: the person has been told why not, or it was closed meanwhile. Devices that are open stay so. */
  async function open({ withSound }: { withSound: boolean }) {
    wanted = true
    camera.failure = await failureOf(apply().then(() => (withSound ? listen() : undefined)))
    camera.tried = true
    return wanted && !camera.failure
  }

  return Object.assign(camera, {
    /** The own picture alone. A mere link can lead to it, so the microphone waits for a tap. */
    preview: () => open({ withSound: false }),
    open: () => open({ withSound: true }),

    /** Closes the camera for as long as nobody sees the own picture. */
    async rest(on: boolean) {
      if (on === resting) return
      resting = on
      camera.failure = await failureOf(apply())
    },

    close() {
      wanted = camera.torch = camera.hears = false
      void sender.camera(null)
      void sender.microphone(null)
    },

    /** Takes devices that are stuck anew. What is off or muted stays so. */
    async reopen() {
      if (!wanted) return false
      await Promise.all([sender.camera(null), sender.microphone(null)])
      return open({ withSound: camera.hears })
    },

    flip: () => reopen({ front: !camera.front }),
    setClarity: (clarity: number) => (clarity === camera.clarity ? undefined : reopen({ clarity })),
    toggleMirror: () => change({ mirror: !camera.mirror }),
    setZoom: (zoom: number) => change({ zoom }),

    async toggleTorch() {
      if (camera.front) return toast('后置才能使用闪光灯')
      const torch = !camera.torch
      if (wanted && !(await failureOf(sender.camera({ torch })))) camera.torch = torch
    },

    /** A microphone that was lost opens again, or stays muted. */
    async setMuted(muted: boolean) {
      camera.muted = mutedByChoice = muted
      sender.mute('microphone', muted)
      if (!muted && camera.hears) await listen().catch(noMicrophone)
    },

    /** Opens the microphone alone, for a test of it. */
    listen: () => failureOf(listen()),

    /** Takes effect at once where a device of this kind is open. */
    choose(device: Device, deviceId: string) {
      camera.chosen[device] = deviceId
      if (device === 'camera') return failureOf(apply())
      return camera.hears ? failureOf(listen()) : undefined
    },

    setVolume(volume: number) {
      camera.volume = volume
      return camera.hears ? failureOf(listen()) : undefined
    },

    async turnOff(off: boolean) {
      camera.off = off
      camera.torch = false
      // A camera that won't open again stays off.
      if ((await failureOf(apply())) && !off) camera.off = true
    },

    restyle(next: Partial<Look>) {
      Object.assign(camera.look, next)
      sender.look(next)
    },
  })
}

export type Camera = ReturnType<typeof useCamera>
