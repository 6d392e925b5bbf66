import { emitter } from './basics'

const KINDS = ['push', 'shortcut', 'miniProgram', 'spotlight'] as const
export interface LaunchArguments {
  kind: 'icon' | (typeof KINDS)[number]
  text: string
}

const { on, emit } = emitter<{ again: []; front: []; back: [] }>()

const QUESTION_COUNTS = 10_000

/** How many choosers and payment apps are open: they hide the document too, but the app hasn't been left. */
let errands = 0
let away = false

function follow() {
  if (document.hidden ? errands > 0 : !away) return
  away = document.hidden
  emit(away ? 'back' : 'front')
}
globalThis.document?.addEventListener('visibilitychange', follow)

export function rewriteSearch(change: (search: URLSearchParams) => void) {
  const url = new URL(location.href)
  change(url.searchParams)
  history.replaceState(history.state, '', url)
}

// The phone's shell tells the running app of a link, a shortcut or a push with this event.
globalThis.addEventListener?.('newintent', event => {
  const { kind, text } = (event as CustomEvent<LaunchArguments>).detail
  rewriteSearch(search => (search.set('launcher', kind), search.set('arguments', text)))
  emit('again')
})

/** Whoever starts the app names itself in the address: `/index.html?launcher=push&arguments=…`. */
export const launch = {
  on,

  /** Whether another app, or another tab, is in front. The document is asked too, in case it hasn't told of the return. */
  isAway: () => away && document.hidden,

  arguments(): LaunchArguments {
    const search = new URLSearchParams(location.search)
    return { kind: KINDS.find(kind => kind === search.get('launcher')) ?? 'icon', text: search.get('arguments') ?? '' }
  },

  clear: () => rewriteSearch(search => search.delete('arguments')),

  /** The shell keeps its own splash picture up until it hears this. */
  closeSplash: () => void dispatchEvent(new Event('splashclosed')),

  lockPortrait() {
    // Browsers allow it only to an installed app.
    const orientation = screen.orientation as { lock?(to: string): Promise<void> } | undefined
    orientation?.lock?.('portrait-primary').catch(() => {})
  },

  /** While `errand` runs, a hidden document causes neither hide nor show. */
  async stayInFront<T>(errand: Promise<T>) {
    errands++
    try {
      return await errand
    } finally {
      errands--
    }
  },

  /** The same for a question of the browser: it may stay unanswered while the person is elsewhere, so it counts for a moment only. */
  async whileAsked<T>(question: Promise<T>) {
    const moment = new Promise<void>(done => setTimeout(done, QUESTION_COUNTS))
    const counted = launch.stayInFront(Promise.race([question, moment])).catch(() => {})
    void Promise.all([moment, counted]).then(() => away || follow())
    return question
  },
}
