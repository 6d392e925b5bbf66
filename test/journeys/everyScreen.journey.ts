import { expect, test } from 'vitest'
import { CLIENT, site } from './site'

/** Lower than most phones, so that whatever sticks to an edge comes near the bars. */
const LOW = { width: 390, height: 600 }
/** A phone's window when its owner has enlarged the page to twice its size. */
const ENLARGED = { width: 195, height: 422 }
const ONLY_A_BAR = '/pages/home/miravelForward/miravelForward'

function storeOnly(values: object) {
  if (self !== top) return
  localStorage.clear()
  for (const [key, value] of Object.entries(values)) localStorage.setItem(key, JSON.stringify(value))
}

test('every screen of /routes opens without an error, is legible, and can be tapped', { timeout: 1_800_000 }, async () => {
  const list = await (await fetch(`${site.url}/routes`)).text()
  const rows = [...list.matchAll(/<tr>\s*<td><a href="[^#]*#([^"]+)".*?<td>(\d*)<\/td>\s*<\/tr>/gs)]
  const waiting = rows.map(([, route, as]) => ({ route: route!.replaceAll('&amp;', '&'), as: as || CLIENT }))
  expect(waiting).toContainEqual({ route: '/pages/login/new_login/login', as: CLIENT })

  // Each screen gets a new tab. In a shared one the last screen might still go back, which would break off the next opening.
  // An empty page opens these tabs, so that they share its process: this saves a quarter of the processor time.
  async function lane() {
    const { page } = await site.open()
    const opener = await page.context().newPage()
    await page.close()
    await opener.goto(`${site.url}/settings.js`)
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      // As one device: else the lanes would kick each other out.
      const stored = { ...(await site.loginOf(next.as)), device_id: 'one phone' }
      const [tab] = await Promise.all([opener.waitForEvent('popup'), opener.evaluate(() => void open())])
      const phone = await site.open(next.route, {
        tab,
        before: page => Promise.all([page.setViewportSize(LOW), page.addInitScript(storeOnly, stored)]),
      })
      const shown = async () => (await phone.text()).trim() || (await phone.page.locator('.page.top video').count())
      if (next.route !== ONLY_A_BAR) await expect.poll(shown, { message: next.route }).toBeTruthy()
      async function expectNone(look: () => Promise<string[]>) {
        let faults = await look()
        // On a busy machine a toast may still stand, or something come in.
        if (faults.length) await phone.page.waitForTimeout(3000)
        if (faults.length) faults = await look()
        expect.soft(faults, next!.route).toEqual([])
      }
      await expectNone(async () => [...(await phone.illegible()), ...(await phone.covered())])
      await phone.page.setViewportSize(ENLARGED)
      await expectNone(phone.cramped)
      await phone.page.close()
    }
  }
  // A lane that fails waits for the others, or they would walk on into the closing of their browsers.
  const lanes = await Promise.allSettled([lane(), lane(), lane(), lane()])
  expect(lanes.filter(({ status }) => status === 'rejected')).toEqual([])
})
