import { effectScope, h, onScopeDispose, onWatcherCleanup, render, watch } from 'vue'
import { emitter } from './basics'
import { events } from './events'
import { http } from './http'
import PushBanner from './PushBanner.vue'
import { readJson } from './routes'
import { withZone } from './serverClock'
import { settings } from './settings'
import { getTokenStorage, hasToken } from './storage'

export interface PushNotice {
  title: string
  content: string
  /** What a tap opens: a route, or a record with one. */
  payload: string | { pages?: string }
  /** A route that opens as soon as the notice arrives. */
  url: string
  /** Shows nothing: some of the member's own records have changed. */
  silent?: true
}

const SHOWN_FOR = 6000
const RETRY = 5000

const { on, emit } = emitter<{ click: [PushNotice]; received: [PushNotice] }>()
let removeBanner = () => {}

/** Notices that came while the line was cut are lost, so the member's own records are read again. */
const lineIsBack = () => events.emit('own_records_stale')

function arrive(notice: PushNotice) {
  removeBanner()
  const holder = document.body.appendChild(document.createElement('div'))
  const timer = setTimeout(push.clearAll, SHOWN_FOR)
  removeBanner = () => {
    clearTimeout(timer)
    render(null, holder)
    holder.remove()
  }
  function onOpen() {
    removeBanner()
    emit('click', notice)
  }
  render(h(PushBanner, { title: notice.title, content: withZone(notice.content), onOpen }), holder)
  emit('received', notice)
}

function listenAs(token: string) {
  const life = effectScope(true)
  let retry: ReturnType<typeof setTimeout> | undefined
  let socket: ReturnType<typeof http.socket>
  const open = (again = false) =>
    life.run(() => {
      socket = http.socket(settings.pushSocket)
      socket.send(token)
      if (again) socket.onOpen(lineIsBack)
      socket.onClose(() => (retry = setTimeout(open, RETRY, true)))
      socket.onText(text => {
        const notice = readJson<PushNotice>(text)
        if (notice?.silent) events.emit('own_records_stale')
        else if (notice) arrive(notice)
      })
    })
  open()
  return () => {
    life.stop()
    clearTimeout(retry)
    socket.close()
  }
}

export const push = {
  on,

  /** For whoever is logged in. Ends with the calling scope. */
  connect() {
    addEventListener('online', lineIsBack)
    onScopeDispose(() => removeEventListener('online', lineIsBack))
    if (!settings.pushSocket) return
    watch(getTokenStorage, token => hasToken() && onWatcherCleanup(listenAs(token)), { immediate: true })
    onScopeDispose(push.clearAll)
  },

  clearAll: () => removeBanner(),

  /** Browsers show it only on an installed app. */
  badge: (count: number) => void navigator.setAppBadge?.(count).catch(() => {}),
}
