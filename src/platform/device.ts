import { endsWithScope, type LocalFile, type Off, PlatformError, randomId } from './basics'
import { onLocalServer, settings } from './settings'
import { storage } from './storage'

let volume = 1

/** A browser has no device id: this one is made once and kept. */
async function id() {
  if (!storage.get('device_id')) storage.set('device_id', randomId())
  return String(storage.get('device_id'))
}

function handOver() {
  device.handsOver = true
  setTimeout(() => (device.handsOver = false), 1000)
}
const HANDED_OVER = 'a[href^="tel:"], a[href^="mailto:"]'
globalThis.document?.addEventListener('click', ({ target }) => (target as Element).closest?.(HANDED_OVER) && handOver(), true)

function openOutside(url: string) {
  if (!/^(https?:\/\/|tel:|mailto:)/i.test(url)) return false
  const isPage = /^http/i.test(url)
  if (!isPage) handOver()
  open(url, isPage ? '_blank' : '_self', 'noopener,noreferrer')
  return true
}

/** Without https a browser offers no clipboard, but still copies a selection. */
function copySelected(text: string) {
  const field = Object.assign(document.createElement('textarea'), { value: text, readOnly: true })
  field.style.cssText = 'position:fixed;top:0;opacity:0'
  document.body.append(field)
  field.select()
  const copied = document.execCommand?.('copy') === true
  field.remove()
  return copied
}

/** Only styles know the edges that a notch or a home bar covers. */
const inset = (edge: 'top' | 'bottom') => parseFloat(getComputedStyle(document.body).getPropertyValue(`--safe-${edge}`)) || 0

/** A question that has just closed takes a step in the browser's history, and that step would cancel the leaving. */
const leave = (how: () => void) => void setTimeout(how, 200)

export const device = {
  /** The id of this tab, until its page is loaded again. */
  tab: randomId(),

  /** A setting that changes business rules; `?device=ios` in the address overrides it for development. */
  get platform(): 'android' | 'ios' {
    const asked = new URLSearchParams(location.search).get('device')
    return asked === 'ios' || asked === 'android' ? asked : settings.device
  },
  get version() {
    return settings.version
  },
  get build() {
    return settings.build
  },

  /** In px; `width` is that of the app's column, which is 750 rpx. */
  window: () => ({
    width: Math.min(innerWidth, 480),
    height: innerHeight,
    screenWidth: screen.width,
    screenHeight: screen.height,
    statusBar: inset('top'),
    safeBottom: inset('bottom'),
    pixelRatio: devicePixelRatio,
  }),

  onKeyboard(fn: (height: number) => void): Off {
    const view = window.visualViewport
    const tell = () => view && fn(Math.max(0, Math.round(innerHeight - view.height * view.scale)))
    view?.addEventListener('resize', tell)
    return endsWithScope(() => view?.removeEventListener('resize', tell))
  },

  id,
  /** Empty where no push can reach this phone. */
  pushId: async () => (onLocalServer() ? `local-${await id()}` : ''),

  keepAwake(): Off {
    let lock: Promise<WakeLockSentinel | void> | undefined
    // The browser takes the lock back whenever the app goes to the back.
    const hold = () => {
      if (!document.hidden) lock = navigator.wakeLock?.request().catch(() => {})
    }
    hold()
    document.addEventListener('visibilitychange', hold)
    return endsWithScope(() => {
      document.removeEventListener('visibilitychange', hold)
      void lock?.then(held => held?.release())
    })
  },

  /** 0 to 1. A browser can't reach the phone's own volume: this is that of the app's audio players. */
  volume: (next = volume) => (volume = Math.min(1, Math.max(0, next))),
  /** Whether a page can play more softly. On an iPhone only its keys can, so nothing there stands in for the earpiece. */
  playsSofter: () => Object.assign(document.createElement('audio'), { volume: 0.5 }).volume !== 1,
  vibrate: () => void (navigator.userActivation?.hasBeenActive && navigator.vibrate?.(200)),

  network(): 'wifi' | 'other' | 'none' {
    if (!navigator.onLine) return 'none'
    return (navigator as { connection?: { type?: string } }).connection?.type === 'cellular' ? 'other' : 'wifi'
  },

  /** The person has asked the browser to load no more than it must. */
  savesData: () => !!(navigator as { connection?: { saveData?: boolean } }).connection?.saveData,

  async copy(text: string) {
    try {
      await navigator.clipboard.writeText(text)
      return true
    } catch {
      return copySelected(text)
    }
  },

  async dial(number: string) {
    const digits = String(number).replace(/[^\d+,]/g, '')
    return /\d/.test(digits) && openOutside(`tel:${digits}`)
  },

  /** Takes http, https, tel and mailto only. */
  openOutside,
  /** The phone is just taking a number or a mail address. */
  handsOver: false,

  /** False where no App Store id is set. */
  openAppStore() {
    if (settings.appStoreId) open(`itms-apps://apps.apple.com/cn/app/id${encodeURIComponent(settings.appStoreId)}`, '_self')
    return !!settings.appStoreId
  },

  /** A browser runs nothing of the package: the restart that follows loads the new release from the app's own address. */
  async install(file: LocalFile) {
    if (!file.size) throw new PlatformError('install', '安装升级包失败')
  },
  exit: () => leave(() => location.replace('about:blank')),
  restart: () => leave(() => location.reload()),
}
