import { settings } from './settings'

export const device = {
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
  network: (): 'wifi' | 'other' | 'none' => (navigator.onLine ? 'wifi' : 'none'),
  exit: () => location.replace('about:blank'),
  restart: () => location.reload(),
}
