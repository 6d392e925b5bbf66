import { app, connect } from './frame'
import './routeList'

for (const [file, load] of Object.entries(import.meta.glob(['./features/*.ts', '!./features/*.test.ts']))) {
  await load().catch((error: unknown) => console.log(`SERVER FILE DID NOT LOAD: ${file}: ${String(error)}`))
}

const localServer = { fetch: async (request: Request) => app.fetch(request), connect }

export type LocalServer = typeof localServer
export default localServer
