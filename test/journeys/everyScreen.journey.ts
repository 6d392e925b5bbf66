import { expect, test } from 'vitest'
import { CLIENT, site } from './site'

test('every screen of /routes opens without an error', { timeout: 500_000 }, async () => {
  const list = await (await fetch(`${site.url}/routes`)).text()
  const rows = [...list.matchAll(/class="built">\s*<td><a href="[^#]*#([^"]+)".*?<td>(\d*)<\/td>\s*<\/tr>/gs)]
  const waiting = rows.map(([, route, as]) => ({ route: route!.replaceAll('&amp;', '&'), as: as || CLIENT }))
  expect(waiting).toContainEqual({ route: '/pages/login/new_login/login', as: CLIENT })

  // A new browser for each screen would take three times as long.
  async function lane() {
    const phone = await site.open()
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      // As one device: else the lanes would kick each other out.
      const stored = { ...(await site.loginOf(next.as)), device_id: 'one phone' }
      await phone.page.goto(`${site.url}/static/logo.svg`)
      await phone.page.evaluate(values => {
        localStorage.clear()
        for (const [key, value] of Object.entries(values)) localStorage.setItem(key, JSON.stringify(value))
      }, stored)
      await phone.page.goto(`${site.url}/index.html#${next.route}`)
      await expect.poll(async () => (await phone.text()).trim(), { message: next.route, timeout: 20_000 }).not.toBe('')
      await phone.settle()
    }
  }
  await Promise.all([lane(), lane(), lane(), lane()])
})
