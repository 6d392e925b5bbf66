import { expect, test } from 'vitest'
import { CLIENT, type Phone, site } from './site'

const MINE = '/pages/min/index'
const BLOCK_LIST = '/pages/min/shield/shield'
const ACTIVITY = '/pages/home/bannerDetail/index?url=/sample/poster/1.svg'

async function typeAddress(phone: Phone, route: string) {
  await phone.page.evaluate(hash => (location.hash = hash), route)
  await phone.settle()
}

async function back(phone: Phone) {
  await phone.page.goBack()
  await phone.settle()
}

test('the back key closes a popup without pushing an entry, which would make the next press skip the whole app', async () => {
  const phone = await site.open(BLOCK_LIST, { as: CLIENT })
  await typeAddress(phone, ACTIVITY)
  await phone.tap('分享')
  await phone.page.evaluate(() => void (history.pushState = () => console.error('pushed without a tap')))
  await back(phone)
  expect([await phone.page.locator('.popup').count(), phone.page.url()]).toEqual([0, expect.stringContaining('bannerDetail')])
  await back(phone)
  await phone.reaches(BLOCK_LIST)
})

test('from a tab the back key leaves the app, also after a reload in the depth', async () => {
  const phone = await site.open(BLOCK_LIST, { as: CLIENT })
  await typeAddress(phone, ACTIVITY)
  await phone.page.reload()
  await phone.sees('分享')
  await typeAddress(phone, MINE)
  await back(phone)
  expect(phone.page.url()).toBe('about:blank')
})

test('a popup keeps the keyboard until Escape, and outlasts a double tap', async () => {
  const phone = await site.open(ACTIVITY, { as: CLIENT })
  const inPopup = () => phone.page.evaluate(() => !!document.activeElement?.closest('.popup'))
  await phone.find('分享').dblclick({ delay: 20 })
  await phone.settle()
  for (const key of [...Array<string>(12).fill('Tab'), ...Array<string>(12).fill('Shift+Tab')]) {
    await phone.page.keyboard.press(key)
    expect(await inPopup()).toBe(true)
  }
  await phone.page.keyboard.press('Escape')
  await phone.settle()
  expect(await phone.page.evaluate(() => document.activeElement?.textContent)).toBe('分享')
})

test.for(['/pages/min/userDetail/userNotebookDetail?open_type=2', '/pages/home/index'])(
  '%s scrolls by keyboard, wherever its column stands',
  async route => {
    const phone = await site.open(route)
    const scrolled = () =>
      phone.page.locator('.page.top [data-scroller]').evaluateAll(all => Math.max(...all.map(one => one.scrollTop)))
    await phone.page.keyboard.press('End')
    await expect.poll(scrolled).toBeGreaterThan(0)
  },
)
