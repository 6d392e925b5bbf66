/** Measured on the production build, after all journeys have left the machine. */
import { gzipSync } from 'node:zlib'
import type { ElementHandle, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { CLIENT, site } from './site'
import { FRAME_MS, framesDuring, workDuring } from './work'

const HOME = '/pages/home/index_new'
const LOGIN = '/pages/login/new_login/login'
const REGISTER = '/pages/login/new_login/register'
const BLOCK_LIST = '/pages/min/shield/shield'
const PROFILE = '/pages/new_counsel/consult/consult_details'
const FRAMES = 120
const MAIN_ROAD = [
  '/pages/home/search/search',
  '/pages/home/search/searchResult?defaultKeyword=焦虑',
  '/pages/home/MyConsultingRoom/MyConsultingRoom',
  '/pages/new_class/index',
  '/pages/home/index',
  '/pages/min/index',
  `${PROFILE}?member_id=2`,
  '/pages/counsel/onlineCounsel/onlineCounselDetail?id=1001',
  '/TUIKit/TUI-Conversation/conversation/conversation',
  '/TUIKit/TUI-Chat/chat?conversationID=C2C102',
  '/pages/min/order/index',
]

const heedCode = (page: Page, files: string[]) =>
  page.on('request', request => files.push(...(/\/assets\/.+/.exec(request.url()) ?? [])))

async function weightOf(files: string[]) {
  const sizes = await Promise.all(files.map(async file => gzipSync(await (await fetch(site.url + file)).text()).length))
  return sizes.reduce((sum, size) => sum + size, 0)
}

test('the launch page needs at most 70 KB, and start-up loads no other page', async () => {
  const html = await (await fetch(`${site.url}/index.html`)).text()
  const files = [...html.matchAll(/(?:src|href)="([^"]+\.(?:js|css))"/g)].map(([, file]) => file!)
  const total = await weightOf(files)
  console.log(`before the launch page: ${total} bytes in ${files.length} files`)
  expect(total).toBeLessThanOrEqual(70_000)

  // The launch page must show while all other files are held back. An advert keeps it from moving on at once.
  await fetch(`${site.url}/local/adverts/3`)
  const asked: string[] = []
  let shown = Promise.resolve()
  await site.open('', {
    before: async page => {
      shown = page.getByText('Quarnivox').first().waitFor()
      await page.route('**/assets/*', async route => {
        const { pathname } = new URL(route.request().url())
        asked.push(pathname)
        if (!files.includes(pathname)) await shown
        await route.continue()
      })
    },
  })
  await shown
  expect(asked.filter(file => /\/(login|shield|face|enshrine)-/.test(file))).toEqual([])
})

test.for(['/pages/min/my/myWallet', '/pages/min/roll_package/hud'])(
  'the home tab needs at most 135 KB in 35 files, and %s 15 more files',
  async route => {
    const files: string[] = []
    const phone = await site.open(HOME, {
      as: CLIENT,
      before: page => heedCode(page, files),
    })
    const home = files.splice(0)
    await phone.page.evaluate(hash => (location.hash = hash), route)
    await phone.reaches(route)
    await phone.settle()
    const weight = await weightOf(home)
    console.log(`the home tab: ${weight} bytes in ${home.length} files; ${route}: ${files.length} more`)
    expect(weight, home.join(' ')).toBeLessThanOrEqual(135_000)
    expect(home.length, home.join(' ')).toBeLessThanOrEqual(35)
    expect(files.length, files.join(' ')).toBeLessThanOrEqual(15)
  },
)

test('once the home tab has been looked at, the main road fetches no code', async () => {
  const files: string[] = []
  const phone = await site.open(HOME, { as: CLIENT, before: page => heedCode(page, files), warmsUp: true })
  await phone.page.waitForFunction(() => performance.getEntriesByName('warm').length)
  files.length = 0
  const fetched: Record<string, string[]> = {}
  for (const route of MAIN_ROAD) {
    await phone.page.evaluate(hash => (location.hash = hash), route)
    await phone.reaches(route.replace(/\?.*/, ''))
    if (route.startsWith(PROFILE)) await phone.tap('名片')
    await phone.settle()
    if (files.length) fetched[route] = files.splice(0)
  }
  expect(fetched).toEqual({})
})

test('on the way to the home tab no task holds the page up', async () => {
  const longest: number[] = []
  async function measureStart(page: Page) {
    const { tasks, waiting } = await workDuring({ page }, async () => {
      // Asked when the tab has been drawn. Looking for elements would itself work on the page's thread.
      const drawn = page.waitForResponse(/\/User\/isAddress/)
      await page.goto(`${site.url}/index.html#${HOME}`)
      await drawn
    })
    // Answers that a busy machine held up come together, and are drawn in one task.
    longest.push(Math.max(...tasks) / waiting)
  }
  for (let start = 0; start < 3; start++) await site.open(HOME, { as: CLIENT, before: measureStart })
  console.log(`the longest task of each start: ${longest.map(Math.round).join(', ')} ms`)
  // The longest task usually takes 20 ms, and 40 if the start isn't cut into several. The calmest start counts.
  expect(Math.min(...longest)).toBeLessThan(32)
})

test('a screen shows after at most 100 ms of work', async () => {
  const phone = await site.open(LOGIN)
  // Found beforehand: finding it works on the page's thread too.
  const button = (await phone.find('注册').elementHandle()) as ElementHandle<HTMLElement>
  const { total } = await workDuring(phone, () =>
    button.evaluate(async (button, route) => {
      button.click()
      while (!document.querySelector(`[data-route="${route}"] input`)) await new Promise(requestAnimationFrame)
    }, REGISTER),
  )
  console.log(`tap to screen: ${Math.round(total)} ms of work`)
  expect(total).toBeLessThan(100)
})

test('a list of 1,000 rows scrolls without dropping frames', async () => {
  const data = Array.from({ length: 1000 }, (_, id) => ({ to_member_id: id, nickname: `来访者${id}` }))
  const phone = await site.open(BLOCK_LIST, {
    as: CLIENT,
    before: page => page.route('**/getShieldList', route => route.fulfill({ json: { code: 1, data } })),
  })
  const { perFrame, late } = await framesDuring(phone, FRAMES, () =>
    phone.page.locator('.page.top [data-scroller]').evaluate(async (scroller, frames) => {
      for (let frame = 0; frame < frames; frame++) {
        await new Promise(requestAnimationFrame)
        scroller.scrollTop += 120
      }
    }, FRAMES),
  )
  console.log(`scrolling 1,000 rows: ${perFrame.toFixed(1)} ms of work a frame; ${late} of ${FRAMES} frames late`)
  expect(perFrame).toBeLessThan(FRAME_MS)
  expect(late).toBeLessThanOrEqual(6)
})
