import { device } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { settings } from '@/platform/settings'

/** The full address, as another app needs it: one that begins with a slash lies beside the browser edition. */
export const outsideAddress = (address: string) => (address.startsWith('/') ? settings.baseurl + address : address)

/** Hands a package's or a store's address to the browser. */
export function download(address = '') {
  if (!device.openOutside(outsideAddress(address))) void toast('暂无下载地址')
}
