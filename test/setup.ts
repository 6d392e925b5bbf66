import '../public/settings.js'

Object.assign(globalThis, { localServer: true })
