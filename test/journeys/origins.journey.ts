/** The site at one origin, the servers at another, and the page for operators between them. */
import { readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { onTestFinished, test } from 'vitest'
import { CLIENT, COUNSELLOR, site } from './site'

/** The settings whose addresses belong to the servers, and not to the site itself. */
const OF_SERVERS = /^\/(rest|admin|push|sister|socket|local)\b/

/** Serves the site alone, as docs/servers.md says; the local server's files have no host in their addresses. */
async function startFront() {
  const policy = /Content-Security-Policy "(.+)"/.exec(readFileSync('docs/servers.md', 'utf8'))![1]!
  // Any socket, since Vite has one of its own while it serves the sources.
  const headers = {
    'content-security-policy': policy.replace('https://api.example.com wss://api.example.com', `${site.url} ws:`),
  }
  const settings = `${readFileSync('public/settings.js', 'utf8')}
    for (const [name, value] of Object.entries(settings))
      if (${OF_SERVERS}.test(value)) settings[name] = '${site.url}' + value`

  const front = createServer(async ({ url = '' }, response) => {
    if (url.startsWith('/settings.js')) return response.setHeader('content-type', 'text/javascript').end(settings)
    if (OF_SERVERS.test(url)) return response.writeHead(404).end()
    const file = await fetch(site.url + url)
    response.writeHead(file.status, { ...headers, 'content-type': file.headers.get('content-type') ?? '' })
    response.end(Buffer.from(await file.arrayBuffer()))
  })
  await new Promise<void>(listening => front.listen(0, '127.0.0.1', listening))
  onTestFinished(() => void front.close())
  return `http://127.0.0.1:${(front.address() as AddressInfo).port}`
}

test("with the servers at another origin, a booking reaches the counsellor's phone", async () => {
  const address = await startFront()
  async function open(as: string, route: string) {
    const phone = await site.open()
    await phone.page.addInitScript(
      login => {
        for (const [name, value] of Object.entries(login)) localStorage.setItem(name, JSON.stringify(value))
      },
      await site.loginOf(as),
    )
    await phone.page.goto(`${address}/index.html#${route}`)
    return phone
  }

  const counsellor = await open(COUNSELLOR, '/pages/min/order/saleOrder')
  await counsellor.sees('销售订单')
  const client = await open(CLIENT, '/pages/new_counsel/consult/consult_details?member_id=2&tab_index=3')
  await client.page.locator('.offer', { hasText: '初次咨询' }).getByText('立即咨询').tap()
  await client.page.getByRole('checkbox').tap()
  // No payment app can open there, so the coins are chosen.
  for (const text of ['立即下单', '立即付款']) await client.tap(text)
  for (const digit of '123456') await client.page.locator('.popup').getByRole('button', { name: digit, exact: true }).tap()
  await counsellor.page.getByText('林晓购买了您的咨询').waitFor()
})
