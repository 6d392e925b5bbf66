/**
 * Bluetooth low energy. A browser shows its own list of what is near, and only right after a tap; of a device it then
 * opens only services whose ids stand in the settings.
 */
import { PlatformError } from './basics'
import { launch } from './launch'
import { settings } from './settings'

interface Characteristic extends EventTarget {
  properties: { notify: boolean }
  value?: DataView
  startNotifications(): Promise<unknown>
}
interface Server {
  connect(): Promise<Server>
  disconnect(): void
  getPrimaryServices(): Promise<{ getCharacteristics(): Promise<Characteristic[]> }[]>
}
interface Found extends EventTarget {
  name?: string
  gatt: Server
}
interface Adapter {
  getAvailability(): Promise<boolean>
  requestDevice(wanted: { acceptAllDevices: true; optionalServices: (string | number)[] }): Promise<Found>
}

const adapter = () => (navigator as { bluetooth?: Adapter }).bluetooth

const deviceOf = (found: Found) => ({
  name: found.name ?? '',

  /** `lost` runs when the connection ends, also through `close`. */
  async connect(lost: () => unknown) {
    found.addEventListener('gattserverdisconnected', lost, { once: true })
    await found.gatt.connect()
  },

  /** Hears the first characteristic of the first service that can notify. False where there is none. */
  async listen(heard: (bytes: DataView) => unknown) {
    const [service] = await found.gatt.getPrimaryServices()
    const channel = (await service?.getCharacteristics())?.find(({ properties }) => properties.notify)
    if (!channel) return false
    channel.addEventListener('characteristicvaluechanged', () => channel.value && heard(channel.value))
    await channel.startNotifications()
    return true
  },

  close: () => found.gatt.disconnect(),
})

export type BleDevice = ReturnType<typeof deviceOf>

export const bluetooth = {
  /** Rejects where the phone has no Bluetooth, or it is off. */
  async open() {
    if (!(await adapter()?.getAvailability())) throw new PlatformError('unavailable', '蓝牙不可用')
  },

  /** The device that the person chooses; null when they leave the list. */
  async choose() {
    try {
      const optionalServices = settings.headsetServices
      return deviceOf(await launch.stayInFront(adapter()!.requestDevice({ acceptAllDevices: true, optionalServices })))
    } catch (error) {
      if ((error as Error).name === 'NotFoundError') return null
      throw new PlatformError('unavailable', '蓝牙不可用')
    }
  },
}
