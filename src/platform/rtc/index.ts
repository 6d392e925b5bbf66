import { openDevice } from '../media/devices'
import { createMeshRoom } from './meshRoom'
import type { Rtc } from './types'

export { type Filter, FILTERS } from './filters'
export type * from './types'

const hasVideoCodec = (end?: Pick<typeof RTCRtpSender, 'getCapabilities'>) => !!end?.getCapabilities('video')?.codecs.length

/** The one place that chooses what carries sound and picture between people. */
export const rtc: Rtc = {
  room: createMeshRoom,

  support: async () => ({
    ok: !!globalThis.RTCPeerConnection && !!navigator.mediaDevices,
    encode: hasVideoCodec(globalThis.RTCRtpSender),
    decode: hasVideoCodec(globalThis.RTCRtpReceiver),
  }),

  async devices(device, ask) {
    const kind = device === 'camera' ? 'video' : 'audio'
    const opened = ask ? await openDevice(kind) : undefined
    try {
      const all = (await navigator.mediaDevices?.enumerateDevices()) ?? []
      return all.filter(one => one.kind === `${kind}input`).map(({ deviceId, label, groupId }) => ({ deviceId, label, groupId }))
    } finally {
      opened?.getTracks().forEach(track => track.stop())
    }
  },
}
