/** The phone of a page test: the browser's side of choosers, permissions, position, clipboard and uploads. */
import { vi } from 'vitest'
import { frame } from '@/platform/frame'
import type { Verdict } from '@/platform/permissions'
import { capture, stubWebRtc } from './webRtc'

/** granted: already so. agrees: the person says yes when asked. A promise: the question stays up until it settles. */
type Answer = Verdict | 'agrees' | Promise<Verdict>
type Guarded = 'camera' | 'microphone' | 'location'

const fresh = () => ({
  permissions: { camera: 'granted', microphone: 'granted', location: 'granted' } as Record<Guarded, Answer>,
  /** WGS-84, in the middle of Beijing; null: none can be found. */
  position: { latitude: 39.9266, longitude: 116.4098 } as { latitude: number; longitude: number } | null,
  cellular: false,
  /** The files to pick, one list for each chooser that opens. Any further chooser is cancelled. */
  picks: [] as File[][],
  /** What each chooser that opened would accept. */
  choosers: [] as string[],
  copied: [] as string[],
  /** Addresses handed to the phone: links, numbers, maps. */
  opened: [] as string[],
  /** The names of the files saved. */
  saved: [] as string[],
  /** The addresses that a frame of the page was sent to. */
  framed: [] as string[],
})

/** Every start of the app resets it: set it after `startApp`, or in its `world`. */
export const phone = { ...fresh(), willChoose: (...files: File[]) => void phone.picks.push(files) }

export const file = (name: string, type: string, content = name) => new File([content], name, { type })
export const picture = (name = 'photo.jpg') => file(name, 'image/jpeg')

async function allows(name: Guarded) {
  const answer = await phone.permissions[name]
  phone.permissions[name] = answer === 'agrees' ? 'granted' : answer
  return phone.permissions[name] === 'granted'
}

const browser = {
  permissions: {
    async query({ name }: { name: string }) {
      const answer = phone.permissions[name === 'geolocation' ? 'location' : (name as Guarded)]
      return { state: answer === 'granted' ? 'granted' : answer === 'blocked' ? 'denied' : 'prompt' }
    },
  },
  mediaDevices: {
    /** Two cameras and a microphone. */
    enumerateDevices: async () =>
      ['前置摄像头', '外接摄像头', '麦克风'].map((label, place) => ({
        kind: place < 2 ? 'videoinput' : 'audioinput',
        deviceId: `device ${place}`,
        groupId: '',
        label,
      })),
    async getUserMedia({ video, audio }: MediaStreamConstraints) {
      const name = video ? 'camera' : 'microphone'
      if (await allows(name)) return capture(video ? 'video' : 'audio', video ?? audio)
      throw new DOMException(`Permission denied${phone.permissions[name] === 'off' ? ' by system' : ''}`, 'NotAllowedError')
    },
  },
  geolocation: {
    async getCurrentPosition(found: (position: object) => void, failed: (error: object) => void) {
      if (!(await allows('location'))) failed({ code: 1, PERMISSION_DENIED: 1 })
      else if (phone.position) found({ coords: phone.position })
      else failed({ code: 2, PERMISSION_DENIED: 1 })
    },
  },
  clipboard: { writeText: async (text: string) => void phone.copied.push(text) },
  connection: {
    get type() {
      return phone.cellular ? 'cellular' : 'wifi'
    },
  },
}

/** Goes by `fetch`, so that a test's moods and replies hold for uploads too. */
class Upload {
  upload: { onprogress?(progress: object): void } = {}
  onload?: () => void
  onerror?: () => void
  status = 0
  responseText = ''
  private url = ''
  open = (_: string, url: string) => (this.url = url)
  abort = () => this.onerror?.()
  async send(body: FormData) {
    this.upload.onprogress?.({ loaded: 1, total: 2 })
    const reply = await fetch(this.url, { method: 'POST', body }).catch(this.onerror)
    if (!reply) return
    this.status = reply.status
    this.responseText = await reply.text()
    this.onload?.()
  }
}

class Recorder {
  static isTypeSupported = () => true
  state = 'inactive'
  ondataavailable?: (event: { data: Blob }) => void
  onstop?: () => void
  start = () => (this.state = 'recording')
  stop() {
    this.state = 'inactive'
    this.ondataavailable?.({ data: new Blob(['sound'], { type: 'audio/mp4' }) })
    this.onstop?.()
  }
}

function clicked(event: Event) {
  const input = event.target
  if (!(input instanceof HTMLInputElement) || input.type !== 'file') return
  const files = phone.picks.shift() ?? []
  phone.choosers.push(input.accept)
  Object.defineProperty(input, 'files', { value: files })
  input.dispatchEvent(new Event(files.length ? 'change' : 'cancel'))
}

/** No frame loads anything here. In place of the local player page, its frame says that it has connected and plays. */
function spyOnFrames() {
  const { open } = frame
  return vi.spyOn(frame, 'open').mockImplementation((view, url) => {
    phone.framed.push(url)
    open(view, url)
    view.srcdoc = ''
    for (const type of [false, true]) setTimeout(says, 0, { type })
  })
}

/** A page in a frame of ours posts a message. */
export function says(data: object, origin = location.origin) {
  const source = document.querySelector('iframe')?.contentWindow
  dispatchEvent(new MessageEvent('message', { data, origin, source }))
}

/** Gives the spies, for restoring. Every picture measures 1200 by 900, and a canvas takes any stroke. */
export function stubPhone() {
  Object.assign(phone, fresh())
  for (const [name, value] of Object.entries(browser)) Object.defineProperty(navigator, name, { value, configurable: true })
  vi.stubGlobal('XMLHttpRequest', Upload)
  vi.stubGlobal('MediaRecorder', Recorder)
  vi.stubGlobal('open', (url: string) => void phone.opened.push(url))
  document.addEventListener('click', clicked)

  const stroke = () => ({ width: 0, addColorStop() {} })
  const brush = new Proxy({}, { get: () => stroke }) as never
  vi.stubGlobal('Path2D', function () {
    return brush
  })
  return [
    stubWebRtc(),
    spyOnFrames(),
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
      if (this.download) phone.saved.push(this.download)
      else HTMLElement.prototype.click.call(this)
    }),
    vi.spyOn(HTMLImageElement.prototype, 'naturalWidth', 'get').mockReturnValue(1200),
    vi.spyOn(HTMLImageElement.prototype, 'naturalHeight', 'get').mockReturnValue(900),
    vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(brush),
    vi
      .spyOn(HTMLCanvasElement.prototype, 'toBlob')
      .mockImplementation((done, type = 'image/png') => done(new Blob(['painted'], { type }))),
  ]
}
