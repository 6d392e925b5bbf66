import { app, catchUp, connect } from './frame'
import './routeList'

import.meta.glob(['./features/**/*.ts', '!./features/**/*.test.ts'], { eager: true })

const localServer = { fetch: async (request: Request) => app.fetch(request), connect, catchUp }

export type LocalServer = typeof localServer
export default localServer
