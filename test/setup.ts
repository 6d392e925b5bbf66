import { setSafeTimers } from '@vitest/utils/timers'
import { vi } from 'vitest'
import '../public/settings.js'
import '../server/settings.js'
import { resetWorld } from '../server/world/state'
import './dom'

// The files of one worker share their modules, and some read the world while they load.
resetWorld()

// Without a listener Vue keeps each event for one that may come within three seconds, which never pass here.
Object.assign(globalThis, { __VUE_DEVTOOLS_GLOBAL_HOOK__: { emit() {} } })

// `vi.dynamicImportSettled()` begins with a timer of 0 ms, which takes Node 1 ms: a third of the time of all tests together.
vi.useRealTimers()
const { setTimeout, setImmediate } = globalThis
globalThis.setTimeout = ((act: () => void, ms?: number) => (ms ? setTimeout(act, ms) : setImmediate(act))) as typeof setTimeout
setSafeTimers()
globalThis.setTimeout = setTimeout
