import '../public/settings.js'
import '../server/settings.js'
import './dom'

// Without a listener Vue keeps each event for one that may come within three seconds, which never pass here.
Object.assign(globalThis, { __VUE_DEVTOOLS_GLOBAL_HOOK__: { emit() {} } })
