import { afterAll, afterEach, beforeEach, expect } from 'vitest'
import { startSite } from '../browser'

export * from '../browser'

/** Each file of journeys has a server and a world of its own; no journey may leave an error in a console. */
export const site = await startSite()

/** A second try meets the world as the first did. */
beforeEach(async ({ task }) => {
  if (!task.result?.retryCount) return
  await site.close()
  Object.assign(site, await startSite())
})
afterEach(async () => {
  await site.closePhones()
  expect(site.faults.splice(0)).toEqual([])
})
afterAll(() => site.close())
