import { afterAll, afterEach, beforeAll, beforeEach, expect } from 'vitest'
import { startSite } from '../browser'
import { site } from './site'

const start = async () => void Object.assign(site, await startSite())

/** Each file of journeys has a server and a world of its own; no journey may leave an error in a console. */
beforeAll(start)
/** A second try meets the world as the first did. */
beforeEach(async ({ task }) => {
  if (!task.result?.retryCount) return
  await site.close()
  await start()
})
afterEach(async () => {
  await site.closePhones()
  expect(site.faults.splice(0)).toEqual([])
})
afterAll(() => site.close())
