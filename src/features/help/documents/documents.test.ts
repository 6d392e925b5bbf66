import { CLIENT, startApp } from '@test/app'
import { phone } from '@test/phone'
import { expect, test } from 'vitest'
import { uncached, viewable } from './address'

const DOCUMENT = '/pages/min/userDetail/userNotebookDetail'
const SET = '/Website/protocol_list'
const stored = { user_note_book_data: { id: 5, title: '旧', content: '上次读的条目' } }

test.for([
  [{ open_type: 2 }, '隐私政策', '我们收集的信息'],
  [{ open_type: 2, title: '个人信息' }, '个人信息', '我们收集的信息'],
  [{ open_id: 9 }, '详情', '上次读的条目'],
  [{ open_id: 9, open_type: 96 }, '详情', '不找零'],
  [{}, '详情', '暂无内容'],
] as const)('the document page with %o', async ([query, title, text]) => {
  const app = await startApp(DOCUMENT, query, { stored })
  expect(app.all('h1')[0]?.textContent).toBe(title)
  expect(app.text()).toContain(text)
  expect(app.text()).not.toMatch(/&lt;|<p>/)
})

test('escaped markup becomes markup, and nothing in it can run', async () => {
  const content = '&lt;b&gt;须知&lt;/b&gt;&lt;img src=x onerror=alert(1)&gt;&lt;script&gt;alert(2)&lt;/script&gt;'
  const app = await startApp(
    DOCUMENT,
    { open_type: 1 },
    { replies: { [SET]: { code: 1, response_data: { lists: [{ content }] } } } },
  )
  expect(app.all('article b, article img')).toHaveLength(2)
  expect(app.all('article')[0]?.innerHTML).not.toContain('alert')
})

test('a "not logged in" is only told: documents are read during the registration', async () => {
  const app = await startApp(DOCUMENT, { open_type: 1 }, { replies: { [SET]: { code: -1, msg: '请先登录' } } })
  expect(app.toast()).toBe('请先登录')
  await app.wait(1000)
  expect(app.routes()).toEqual([DOCUMENT])
})

test('two taps on a row of a manual open that entry once', async () => {
  const app = await startApp('/pages/min/userDetail/userNotebook', { type: 15, title: '发布者手册' })
  const row = app.find('内容规范').closest('button')!
  row.click()
  row.click()
  await app.wait()
  expect(app.routes()).toHaveLength(2)
  expect(app.text()).toMatch(/^内容规范.*请只发布原创/)
  expect(app.requests(SET)).toHaveLength(1)
})

test.for([
  [{ open_type: 14, type: 1 }, '咨询师服务协议'],
  [{ open_type: 14, type: 2 }, '咨询师承诺书'],
  [{}, '用户协议'],
] as const)('the promise page with %o', async ([query, heading]) => {
  const app = await startApp('/pages/min/userDetail/protocol', query, { as: CLIENT })
  expect(app.all('h2')[0]?.textContent).toBe(heading)
  expect(app.text()).toMatch(/承诺人（ID）: 1$/)
})

test('an explanation is plain text', async () => {
  const app = await startApp('/pages/min/userDetail/userNote', { info: '<b>满100%可用</b>' })
  expect(app.text()).toContain('<b>满100%可用</b>')
})

test.for([
  ['https://example.com/a.pdf', true],
  ['/files/a.pdf', true],
  ['javascript:alert(1)//https://', false],
  ['data:text/html,<p>', false],
  ['//example.com/a.pdf', false],
  ['/\\example.com/a.pdf', false],
] as const)('%s may be shown: %s', ([address, allowed]) => {
  expect(viewable(address)).toBe(allowed ? address : undefined)
})

test('an address that may be signed is reloaded as it is', () => {
  expect(uncached('https://example.com/a.png?sign=1')).toBe('https://example.com/a.png?sign=1')
})

test('a PDF can be opened; any other file is not offered', async () => {
  const app = await startApp('/pages/home/pdf', { url: '/sample/document/1.pdf' })
  await app.wait(200)
  await app.tap('打开文档')
  expect(phone.opened).toEqual([expect.stringMatching(/^blob:/)])

  await app.open('/pages/home/pdf', { url: '/sample/poster/1.svg' })
  await app.wait(200)
  expect(app.text()).toContain('文档不存在')
})

test('an activity picture that failed comes back on a pull-down, and can be shared', async () => {
  const app = await startApp('/pages/home/bannerDetail/index', { url: '/sample/poster/1.svg', title: '好好睡觉' }, { as: CLIENT })
  app.all('img.activity')[0]!.dispatchEvent(new Event('error'))
  await app.wait()
  expect(app.text()).toContain('图片加载失败')
  await app.pullDown()
  await app.wait(500)
  expect(app.all('img.activity')[0]?.getAttribute('src')).toMatch(/^\/sample\/poster\/1\.svg\?at=/)
  await app.tap('分享')
  expect(app.all('[role=dialog][aria-label=分享]')).toHaveLength(1)
})
