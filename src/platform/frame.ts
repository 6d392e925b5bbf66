import { endsWithScope, type Off } from './basics'

/**
 * What a page in a frame is allowed. Pages of other sites may use their own storage, which a player may need. One of ours may
 * not: with that right it could take itself out of the sandbox.
 */
export function sandboxFor(address: string) {
  const isOurs = new URL(address, location.href).origin === location.origin
  return `allow-scripts allow-forms allow-popups${isOurs ? '' : ' allow-same-origin'}`
}

/** A message's fields are whatever the other end says. */
type Heard = (data: Record<string, unknown>) => unknown

function listen(isFrom: (event: MessageEvent) => boolean, fn: Heard): Off {
  const heard = (event: MessageEvent) => isFrom(event) && event.data && typeof event.data === 'object' && fn(event.data)
  addEventListener('message', heard)
  return endsWithScope(() => removeEventListener('message', heard))
}

const opened = new WeakMap<HTMLIFrameElement, string>()
/** A sandbox takes a page's origin away, unless it is allowed to keep it. */
const hasOrigin = ({ sandbox }: HTMLIFrameElement) => !sandbox.length || sandbox.contains('allow-same-origin')

/** Another page in a frame of this one. */
export const frame = {
  open(view: HTMLIFrameElement, url: string) {
    opened.set(view, new URL(url, location.href).origin)
    view.src = url
  },

  post(view: HTMLIFrameElement, data: object) {
    view.contentWindow?.postMessage(data, opened.get(view) ?? location.origin)
  },

  /** Hears that frame alone, and only while it shows the origin with which it was opened. */
  on: (view: HTMLIFrameElement, fn: Heard) =>
    listen(({ source, origin }) => source === view.contentWindow && origin === (hasOrigin(view) ? opened.get(view) : 'null'), fn),
}

/** The other end: the page that frames this one, where it is one of ours. */
export const framedBy = {
  post: (data: object) => parent.postMessage(data, location.origin),
  on: (fn: Heard) => listen(({ source, origin }) => source === parent && origin === location.origin, fn),
}

/** The full address with which this page was opened. */
export const ownAddress = () => location.href
