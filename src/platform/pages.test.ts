import { CLIENT, showPart, startApp } from '@test/app'
import { expect, test, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import Popup from '@/ui/Popup.vue'
import { noAnswer } from './http'
import { modal, toast, withLoading } from './feedback'
import { expectScreens, pages, usePage } from './pages'
import { HOME, LOGIN, pageTable, type Route } from './pageTable'
import { encrypt, prase, readRoute } from './routes'

const A = '/pages/min/shield/shield'
const B = '/pages/face/face'
const MINE = '/pages/min/index'

test('every route of the table has its screen, and no other file stands among them', () => {
  const files = Object.keys(import.meta.glob('/src/{pages,TUIKit,website,components}/**/*'))
  expect(files.sort()).toEqual(
    Object.keys(pageTable)
      .map(route => `/src${route}.vue`)
      .sort(),
  )
})

test.for(['/pages/min/setting/Index', `${A}/`, 'https://example.org', 'javascript:alert(1)', 'constructor', '', undefined])(
  'the text %s opens nothing',
  async text => {
    const app = await startApp(B)
    expect(pages.go(text)).toBe(false)
    expect([app.routes(), app.toast()]).toEqual([[B], text ? '该内容暂时无法打开' : undefined])
  },
)

test('arguments arrive as they were sent', async () => {
  const app = await startApp(B, {}, { as: CLIENT })
  await app.open(A, { text: 'a&b=c#%中&amp;', row: { id: 1 }, none: null, half: '😀'.slice(0, 1) })
  expect(app.query()).toEqual({ text: 'a&b=c#%中&amp;', row: '{"id":1}', half: '\uFFFD' })
  expect(readRoute('/x?a=1&amp;b=50%&amp;c=x=y').query).toEqual({ a: '1', b: '50%', c: 'x=y' })
  expect(prase(encrypt('/x?名=值&b=?/+'))).toBe('/x?名=值&b=?/+')
  expect(prase('%%%')).toBeNull()
})

test('a relative route starts from the top page, and a tab is only switched to', async () => {
  const app = await startApp(B, {}, { as: CLIENT })
  pages.go('../min/shield/shield')
  expect(pages.open(HOME)).toBe(false)
  expect([app.routes(), app.toast()]).toEqual([[B, A], '该内容暂时无法打开'])
  pages.go(HOME)
  expect(app.routes()).toEqual([HOME])
})

test.for([
  ['switchTab', MINE, true],
  ['relaunch', B, false],
] as const)('after %s to %s the home tab is the same page: %s', async ([way, route, stays]) => {
  await startApp(HOME)
  const [home] = pages.stack()
  pages[way](route)
  pages.switchTab(HOME)
  expect(pages.stack()[0] === home).toBe(stays)
})

test('a link to no route opens the home tab', async () => {
  expect((await startApp('/pages/nowhere' as Route)).routes()).toEqual([HOME])
})

test('show and hide follow the stack and the app; timers end with the page, and what leads on or closes spares a page above', async () => {
  const heard: string[] = []
  const app = await showPart(
    defineComponent(() => {
      const page = usePage()
      page.onShow(() => heard.push('show'))
      page.onHide(() => void heard.push('hide'))
      page.later(500, page.close)
      page.laterIfOnTop(500, () => heard.push('led on'))
      page.later(5000, () => heard.push('too late'))
      return () => null
    }),
  )
  await app.open(B)
  await app.wait(600)
  expect(app.route()).toBe(B)
  await app.back()
  await app.hide()
  await app.hide(false)
  pages.relaunch(B)
  await app.wait(5000)
  expect(heard).toEqual(['show', 'hide', 'show', 'hide', 'show', 'hide'])
})

test('what is told while the app is at the back is read on the return', async () => {
  const app = await startApp(B)
  await app.hide()
  void toast('通话已结束')
  await app.wait(5000)
  await app.hide(false)
  expect(app.toast()).toBe('通话已结束')
  await app.wait(2000)
  expect(app.toast()).toBeUndefined()
  await app.hide()
  void toast('正在重新连接', { momentary: true })
  await app.wait(5000)
  await app.hide(false)
  expect(app.toast()).toBeUndefined()
})

test('the back key closes a question, then a popup, then the page', async () => {
  const open = ref(true)
  const app = await showPart(() =>
    h(Popup, { modelValue: open.value, 'onUpdate:modelValue': next => (open.value = next) }, () => '弹层'),
  )
  const answer = modal({ text: '确定吗' })
  await app.back()
  expect([await answer, open.value]).toEqual(['dismissed', true])
  await app.back()
  expect([open.value, app.route() === HOME]).toEqual([false, false])
  await app.back()
  expect(app.route()).toBe(HOME)
})

test('a load without an answer leaves no indicator and can be repeated', async () => {
  let tries = 0
  const app = await showPart(
    defineComponent(() => {
      usePage().onLoad(() => withLoading('加载中', ++tries === 1 ? Promise.reject(noAnswer()) : Promise.resolve()))
      return () => null
    }),
  )
  expect(app.busy()).toBe(false)
  await app.tap('网络连接失败，点击重试')
  expect([tries, app.text().includes('点击重试')]).toEqual([2, false])
})

test('while the map of pages is lost a page opens all the same, says so, and comes with the next try', async () => {
  const app = await startApp(B)
  let lost = true
  const screen = async () => ({ default: () => '到了' })
  const map = async () => (lost ? Promise.reject(Error('lost')) : { [A]: screen, [B]: screen })
  expectScreens({}, map)
  vi.mocked(console.warn).mockImplementation(() => {})
  await app.open(A)
  expect(app.text()).toContain('网络连接失败')
  lost = false
  await app.tap('重试')
  expect([app.text().includes('到了'), app.routes()]).toEqual([true, [B, A]])
})

test('who turns back from the sign-in is sent there again only after a tap', async () => {
  const app = await startApp(A)
  await app.wait(600)
  expect(app.routes()).toEqual([A, LOGIN])
  await app.back()
  await app.wait(600)
  expect(app.routes()).toEqual([A])
  await app.tap('去登录')
  await app.wait(600)
  expect(app.routes()).toEqual([A, LOGIN])
})
