import { getCurrentScope, onScopeDispose } from 'vue'

export type Off = () => void

/** `path` is usable as a `src`, and keeps the file in memory until `releaseFile`. */
export interface LocalFile {
  path: string
  name: string
  size: number
  type: string
  blob: Blob
}

/** A failure of the phone or the connection. Its message may be shown as it is. */
export class PlatformError extends Error {
  override name = 'PlatformError'
  code: number | string
  constructor(code: number | string, message: string) {
    super(message)
    this.code = code
  }
}

/** Ids, codes and flags arrive as number or as text: 1 equals "1". */
export const same = (a: unknown, b: unknown) => a != null && b != null && String(a) === String(b)

/** Works over plain http too, where a browser has no `randomUUID`. */
export const randomId = () => crypto.getRandomValues(new Uint32Array(3)).join('-')

const addresses = new WeakMap<Blob, string>()

/** The file gets its address only when `path` is read: most files are just uploaded or saved. */
export const localFile = (blob: Blob, name: string): LocalFile => ({
  get path() {
    const address = addresses.get(blob) ?? URL.createObjectURL(blob)
    addresses.set(blob, address)
    return address
  },
  name,
  size: blob.size,
  type: blob.type,
  blob,
})

/** Gives a file an address of its own while `use` runs. */
export async function withAddress<Result>({ blob }: LocalFile, use: (address: string) => Promise<Result>) {
  const address = URL.createObjectURL(blob)
  try {
    return await use(address)
  } finally {
    URL.revokeObjectURL(address)
  }
}

/** Frees the address of a file that has been shown. Its next `path` is a new one. */
export function releaseFile({ blob }: LocalFile) {
  URL.revokeObjectURL(addresses.get(blob) ?? '')
  addresses.delete(blob)
}

/** Gives the address of the file that a component shows or hands on. It ends with the component, or with its next file. */
export function useFileAddress() {
  let held: LocalFile | undefined
  const release = () => held && releaseFile(held)
  onScopeDispose(release)
  return (file: LocalFile) => {
    if (file !== held) release()
    held = file
    return file.path
  }
}

/** Called in a component's setup, `off` also runs when the component ends. */
export function endsWithScope(off: Off): Off {
  if (getCurrentScope()) onScopeDispose(off)
  return off
}

/** Named events; `Events` gives the arguments of each. */
export function emitter<Events extends { [K in keyof Events]: unknown[] }>() {
  const handlers: { [K in keyof Events]?: Set<(...args: Events[K]) => unknown> } = {}
  return {
    on<K extends keyof Events>(this: void, name: K, fn: (...args: Events[K]) => unknown): Off {
      ;(handlers[name] ??= new Set()).add(fn)
      return endsWithScope(() => handlers[name]?.delete(fn))
    },
    emit<K extends keyof Events>(this: void, name: K, ...args: Events[K]) {
      for (const fn of [...(handlers[name] ?? [])]) fn(...args)
    },
    clear(this: void, name: keyof Events) {
      delete handlers[name]
    },
  }
}
