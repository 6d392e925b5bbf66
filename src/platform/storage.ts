import { shallowReactive } from 'vue'

/** Synchronous; values keep their type. Reading is reactive: a template or `computed` follows later writes. */
export interface Store {
  get<T>(key: string): T | undefined
  set(key: string, value: unknown): void
  remove(key: string): void
}

function over(area: () => Storage): Store {
  const lastWrite = shallowReactive(new Map<string, symbol>())
  /** What the browser wouldn't take (storage full or switched off) lasts as long as the app runs. */
  const unsaved = new Map<string, string>()

  function write(key: string, text: string | null) {
    try {
      if (text === null) area().removeItem(key)
      else area().setItem(key, text)
      unsaved.delete(key)
    } catch {
      unsaved.set(key, text ?? 'null')
    }
    lastWrite.set(key, Symbol())
  }
  globalThis.addEventListener?.('storage', ({ key }) => key && lastWrite.set(key, Symbol()))

  return {
    get<T>(key: string) {
      lastWrite.get(key)
      try {
        return (JSON.parse(unsaved.get(key) ?? area().getItem(key) ?? 'null') as T) ?? undefined
      } catch {
        return undefined
      }
    },
    set: (key, value) => write(key, JSON.stringify(value ?? null)),
    remove: key => write(key, null),
  }
}

/** Survives restarts, shared by all tabs. */
export const storage = over(() => localStorage)
/** Lasts as long as the browser tab. */
export const tabStorage = over(() => sessionStorage)

export const getTokenStorage = () => String(storage.get('access_token') ?? '')
export const hasToken = () => !['', 'null', 'undefined'].includes(getTokenStorage())
