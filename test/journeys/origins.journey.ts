import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, site } from './site'

test("with the servers at another origin, a booking reaches the counsellor's phone", async () => {
  // The same machine under its other name.
  const servers = site.url.replace('127.0.0.1', 'localhost')
  const settings = `${readFileSync('public/settings.js', 'utf8')}
    for (const [name, value] of Object.entries(settings))
      if (/^.(rest|admin|push|sister|socket|local)\\b/.test(value)) settings[name] = '${servers}' + value`
  const asked = new Set<string>()
  async function before(page: Page) {
    await page.route(/settings\.js/, route => route.fulfill({ contentType: 'text/javascript', body: settings }))
    page.on('request', request => request.resourceType() === 'fetch' && asked.add(new URL(request.url()).origin))
    page.on('websocket', socket => socket.url().includes('/socket/') && asked.add(new URL(socket.url()).origin))
  }

  const counsellor = await site.open('/pages/min/order/saleOrder', { as: COUNSELLOR, before })
  const client = await site.open('/pages/new_counsel/consult/consult_details?member_id=2&tab_index=3', { as: CLIENT, before })
  await client.page.locator('.offer', { hasText: '初次咨询' }).getByText('立即咨询').tap()
  await client.page.getByRole('checkbox').tap()
  // No payment app can open there, so the coins are chosen.
  for (const text of ['立即下单', '立即付款']) await client.tap(text)
  for (const digit of '123456') await client.page.locator('.popup').getByRole('button', { name: digit, exact: true }).tap()
  await counsellor.page.getByText('林晓购买了您的咨询').waitFor()
  expect(asked).toEqual(new Set([servers, servers.replace('http', 'ws')]))
})
