/** Phones with a camera and a microphone, and what really arrives at them. */
import type { Page } from 'playwright-core'
import type { Phone } from '../browser'

declare const connections: RTCPeerConnection[]
declare const captured: MediaStreamTrack[]

/** For `before`: grants the phone camera and microphone, and records what it connects and captures. */
export async function withDevices(page: Page) {
  await page.context().grantPermissions(['camera', 'microphone'])
  await page.addInitScript(`{
    globalThis.connections = []
    globalThis.captured = []
    globalThis.RTCPeerConnection = class extends RTCPeerConnection {
      constructor(...args) { super(...args); connections.push(this) }
    }
    const capture = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
    navigator.mediaDevices.getUserMedia = wanted => capture(wanted).then(stream => (captured.push(...stream.getTracks()), stream))
  }`)
}

/** How much sound and how many frames have arrived. They grow only while there is something to hear or to see. */
export const arrived = ({ page }: Phone) =>
  page.evaluate(async () => {
    const sum = { sound: 0, frames: 0 }
    for (const connection of connections.filter(one => one.connectionState === 'connected'))
      (await connection.getStats()).forEach(({ type, totalAudioEnergy = 0, framesDecoded = 0 }) => {
        if (type !== 'inbound-rtp') return
        sum.sound += totalAudioEnergy
        sum.frames += framesDecoded
      })
    return sum
  })

const AUDIBLE = 1e-4

/** Whether sound arrives within `ms`. The default is long enough for a beep of the fake microphone. */
export async function hears(phone: Phone, ms = 1500) {
  const before = await arrived(phone)
  await phone.page.waitForTimeout(ms)
  return (await arrived(phone)).sound - before.sound > AUDIBLE
}

export const hasHeard = async (phone: Phone) => (await arrived(phone)).sound > AUDIBLE

export const openDevices = ({ page }: Phone) =>
  page.evaluate(() => captured.filter(track => track.readyState === 'live').map(track => track.kind))

export const openConnections = ({ page }: Phone) =>
  page.evaluate(() => connections.filter(one => one.connectionState !== 'closed').length)

export const movingPictures = ({ page }: Phone) =>
  page.locator('video').evaluateAll((all: HTMLVideoElement[]) => all.filter(video => video.currentTime > 0.5).length)
