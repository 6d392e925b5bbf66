import { app, connect } from './frame'
import './routeList'

import.meta.glob(['./features/**/*.ts', '!./features/**/*.test.ts'], { eager: true })

const localServer = { fetch: async (request: Request) => app.fetch(request), connect }

export type LocalServer = typeof localServer
export default localServer
