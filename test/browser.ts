/** The app in headless Chromium at phone size, with a local server and a world of its own. */
import { fork } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { type BrowserContext, chromium, type Page, type Request } from 'playwright-core'
import { cramped } from './cramped.ts'
import { illegible } from './legibility.ts'
import { covered } from './reach.ts'

export * from './members.ts'

const REACHABLE = ':is(.page, .overlay):not([inert])'
/** A time zone in which it is this hour at the moment. */
function zoneAt(hour: number) {
  const behind = ((new Date().getUTCHours() - hour + 36) % 24) - 12
  return `Etc/GMT${behind < 0 ? '' : '+'}${behind}`
}

function findChromium() {
  // The first is twice as fast: the others draw a window's own controls for every tab, even when headless.
  const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome']
  const places = names.flatMap(name => (process.env.PATH ?? '').split(delimiter).map(folder => join(folder, name)))
  const found = process.env.CHROMIUM ?? places.find(place => existsSync(place))
  if (!found) throw Error('No Chromium on PATH: install it, or name it in CHROMIUM')
  return found
}

/** The production build where BUILT is set, else the sources. */
async function serve(zone: string) {
  const env = { ...process.env, PORT: '0', TZ: zone, HOST: '127.0.0.1', NODE_ENV: undefined }
  const server = fork('start.mjs', [process.env.BUILT ? '--built' : '--still'], { env, execArgv: [] })
  const url = await new Promise<string>((started, failed) => {
    server.once('message', address => started(String(address)))
    server.once('exit', code => failed(Error(`The server ended with ${code}`)))
  })
  return { url, stop: () => server.kill() }
}

const saveData = () => Object.defineProperty(navigator, 'connection', { value: { saveData: true } })

function phoneOf(page: Page, faults: string[]) {
  const sent: { method: string; path: string; fields: Record<string, string> }[] = []
  const underWay = new Set<Request>()
  page.on('pageerror', error => faults.push(`${page.url()}: ${error.stack}`))
  page.on('console', said => {
    // A failed request is told below, where its address is known.
    if (['error', 'warning'].includes(said.type()) && !/Failed to load resource|WebSocket|\[vite\]/.test(said.text()))
      faults.push(`${page.url()}: ${said.text()}`)
  })
  page.on('response', reply => reply.status() === 404 && faults.push(`404 ${new URL(reply.url()).pathname}`))
  page.on('request', request => {
    const { pathname, searchParams } = new URL(request.url())
    // The requests of a document that is left may never be heard of again.
    if (request.isNavigationRequest() && request.frame() === page.mainFrame()) underWay.clear()
    // A live stream never ends.
    if (request.resourceType() !== 'media' && !pathname.endsWith('.flv')) underWay.add(request)
    if (request.resourceType() !== 'fetch') return
    sent.push({
      method: request.method(),
      path: pathname,
      fields: Object.fromEntries([...searchParams, ...new URLSearchParams(request.postData() ?? '')]),
    })
  })
  const ended = (request: Request) => underWay.delete(request)
  page.on('requestfinished', ended).on('requestfailed', ended)

  const here = page.locator(REACHABLE)
  const reachable = page.locator(':not([inert], [inert] *)')
  /** By exact text, label or placeholder. */
  const find = (text: string) =>
    here
      .getByText(text, { exact: true })
      .or(here.getByLabel(text, { exact: true }))
      .or(here.getByPlaceholder(text, { exact: true }))
      .and(reachable)
      .filter({ visible: true })

  /** Until no request is under way and the short animations are over. */
  async function settle() {
    for (let calm = 0, turn = 0; calm < 6 && turn < 400; turn++) {
      await page.waitForTimeout(50)
      calm = underWay.size ? 0 : calm + 1
    }
  }

  /** Of several, the first in the topmost layer; or the `nth` of all. */
  async function target(text: string, nth?: number) {
    await find(text).first().waitFor()
    if (nth !== undefined) return find(text).nth(nth)
    for (const layer of ['.overlay *', '.popup :not([role=dialog])']) {
      const inLayer = find(text).and(page.locator(layer))
      if (await inLayer.count()) return inLayer.last()
    }
    return find(text).first()
  }

  return {
    page,
    find,
    settle,
    async tap(text: string, nth?: number) {
      await (await target(text, nth)).tap()
      await settle()
    },
    type: async (field: string, text: string) => (await target(field)).fill(text),
    /** Waits until the screen, a question or a toast holds the text. */
    sees: (text: string) => page.locator(`${REACHABLE}, .notice`).getByText(text).filter({ visible: true }).first().waitFor(),
    /** Waits until the route is on top. */
    reaches: (route: string) => page.locator(`.page.top:not([inert])[data-route="${route}"]`).waitFor(),
    route: () => page.locator('.page.top:not([inert])').getAttribute('data-route'),
    text: async () => (await here.allInnerTexts()).join('\n'),
    illegible: () => page.evaluate(illegible),
    covered: () => page.evaluate(covered),
    cramped: () => page.evaluate(cramped),
    requests: (end: string) => sent.filter(({ path }) => path.toLowerCase().endsWith(end.toLowerCase())),
    stored: (key: string) => page.evaluate(name => JSON.parse(localStorage.getItem(name) ?? 'null') as unknown, key),

    async swipe([x, y]: [number, number], [toX, toY]: [number, number]) {
      const session = await page.context().newCDPSession(page)
      const at = (part: number) => [{ x: x + (toX - x) * part, y: y + (toY - y) * part }]
      await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) })
      for (let step = 1; step <= 10; step++)
        await session.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(step / 10) })
      await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
      await settle()
    },
    async scroll(by: number) {
      await page.mouse.move(187, 500)
      await page.mouse.wheel(0, by)
      await settle()
    },
    /** Shows a component file, such as /scratch/Try.vue, as a page. Not in the production build. */
    async stage(file: string) {
      await page.evaluate(`import('/src/platform/pages.ts').then(({ pages, addScreens }) => {
        addScreens({ '/pages/customer_service/abc/abc': () => import('${file}') })
        pages.relaunch('/pages/customer_service/abc/abc')
      })`)
      await settle()
    },
    /** Into scratch/NAME.png; `height` shows more of a long page. */
    async picture(name: string, height?: number) {
      const size = page.viewportSize()!
      if (height) await page.setViewportSize({ ...size, height })
      await settle()
      await page.screenshot({ path: `scratch/${name}.png` })
      if (height) await page.setViewportSize(size)
      console.log(`scratch/${name}.png`)
    },
  }
}

export type Phone = ReturnType<typeof phoneOf>

interface Opening {
  /** The mobile number of the member who is signed in. */
  as?: string
  stored?: Record<string, unknown>
  /** The address's own arguments: `device`, `launcher`, `arguments`. */
  search?: Record<string, string>
  /** A second tab in the browser of this phone. */
  beside?: Phone
  /** An empty tab that is open already. */
  tab?: Page
  /** Fetches the screens of the main road ahead of time. Other phones save data, and with it this machine's time. */
  warmsUp?: true
  /** Runs before the app loads: for routing requests, granting permissions, measuring. */
  before?: (page: Page) => unknown
}

/** `hour`: that of the phones and of the server. At noon no journey meets midnight. */
export async function startSite({ hour = 12 } = {}) {
  const zone = zoneAt(hour)
  const args = ['--disable-gpu', '--disable-quic', '--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream']
  const [{ url, stop }, browser] = await Promise.all([serve(zone), chromium.launch({ executablePath: findChromium(), args })])
  /** Uncaught errors, console errors and missing files of every phone. */
  const faults: string[] = []

  /** Speaks to the local server as the app would. */
  async function post<T = Record<string, unknown>>(path: string, fields: Record<string, string> = {}) {
    return (await (await fetch(url + path, { method: 'POST', body: new URLSearchParams(fields) })).json()) as T
  }

  async function loginOf(mobile: string) {
    const login = { mobile, type: '1', code: '888888' }
    const { access_token } = (await post<{ response_data: { access_token: string } }>('/rest/2.0/user/user/login', login))
      .response_data
    const record = await post<{ response_data: { lists: object } }>('/rest/2.0/user/user/user_info', { access_token })
    return { access_token, userInfo: record.response_data.lists, ishasLogin: '1' }
  }

  async function newBrowser(o: Opening): Promise<BrowserContext> {
    const stored = { ...(o.as && (await loginOf(o.as))), ...o.stored }
    const localStorage = Object.entries(stored).map(([name, value]) => ({ name, value: JSON.stringify(value) }))
    const context = await browser.newContext({
      viewport: { width: 375, height: 760 },
      deviceScaleFactor: 1.5,
      isMobile: true,
      hasTouch: true,
      locale: 'zh-CN',
      timezoneId: zone,
      storageState: { cookies: [], origins: [{ origin: url, localStorage }] },
    })
    context.setDefaultTimeout(60_000)
    if (!o.warmsUp) await context.addInitScript(saveData)
    return context
  }

  return {
    url,
    faults,
    post,
    loginOf,
    /** One more person's phone, on a route with its query; an empty one starts the app as its icon does. */
    async open(route = '', o: Opening = {}) {
      const page = o.tab ?? (await (o.beside?.page.context() ?? (await newBrowser(o))).newPage())
      const phone = phoneOf(page, faults)
      await o.before?.(page)
      await page.goto(`${url}/index.html${o.search ? `?${new URLSearchParams(o.search)}` : ''}${route && `#${route}`}`)
      await page.locator('.page.top').first().waitFor()
      await phone.settle()
      return phone
    },
    closePhones: () => Promise.all(browser.contexts().map(context => context.close())),
    async close() {
      await browser.close()
      stop()
    },
  }
}

export type Site = Awaited<ReturnType<typeof startSite>>
