import { device } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { settings } from '@/platform/settings'

/** Hands a package's or a store's address to the browser. One that begins with a slash lies beside the browser edition. */
export function download(address = '') {
  if (!device.openOutside(address.startsWith('/') ? settings.baseurl + address : address)) void toast('暂无下载地址')
}
