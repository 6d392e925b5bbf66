import '../public/settings.js'
import './dom'

Object.assign(globalThis, { localServer: true })
