import { CLIENT, startApp } from '@test/app'
import { expect, onTestFinished, test, vi } from 'vitest'
import { social } from '@/platform/social'

const LIST = '/pages/home/school_list'
const DETAIL = '/pages/home/school_detail'

test('a school goes to a friend with a short summary and the link that names the sharer', async () => {
  const share = vi.spyOn(social, 'share').mockResolvedValue(false)
  onTestFinished(() => share.mockRestore())
  const app = await startApp(LIST, {}, { as: CLIENT })
  await app.tap('澜屿国际大学')
  await app.tap('分享')
  await app.tap('微信好友')
  const [sent] = share.mock.calls[0]!
  expect(sent).toMatchObject({ scene: 'chat', title: '澜屿国际大学', summary: '应用心理学硕士。两年制在职项目，周末线上' })
  expect(sent.link).toMatch(/\/index\.html#\/pages\/home\/school_detail\?id=1&from_member_id=1$/)
  await app.wait(800)
  expect(app.toast()).toBe('微信App返回分享失败')
})

test('a visitor is asked to sign in before sharing', async () => {
  const app = await startApp(LIST)
  await app.tap('分享')
  expect(app.toast()).toBe('未登录')
  expect(app.text()).not.toContain('微信好友')
})

test('without an id the detail says so and goes back', async () => {
  const app = await startApp(LIST)
  await app.open(DETAIL)
  expect(app.toast()).toBe('参数错误')
  await app.wait(1500)
  expect([app.route(), app.requests('/schoolInfo')]).toEqual([LIST, []])
})

test.each([
  ['offline', '网络请求失败'],
  [{ code: 0, msg: '' }, '加载失败'],
  [{ code: 0, msg: '已停止招生' }, '已停止招生'],
] as const)('a detail that fails (%j) is told, and there is nothing to share', async (reply, told) => {
  const app = await startApp(DETAIL, { id: 1 }, { as: CLIENT, replies: { '/schoolInfo': reply } })
  await app.tap('分享')
  expect(app.toast()).toBe(told)
  expect(app.text()).not.toContain('微信好友')
})

test('what a school lacks is left out', async () => {
  const info = { id: 1, title: '', desc: '简介', images: [], qrcode: '' }
  const app = await startApp(DETAIL, { id: 1 }, { replies: { '/schoolInfo': { code: 1, info } } })
  expect(app.text()).toBe('学校详情简介')
})
