import '../public/settings.js'
import './dom'

// Without a listener Vue keeps each event for one that may come within three seconds, which never pass here.
Object.assign(globalThis, { localServer: true, __VUE_DEVTOOLS_GLOBAL_HOOK__: { emit() {} } })
