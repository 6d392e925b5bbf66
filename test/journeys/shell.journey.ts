import { expect, test } from 'vitest'
import { CLIENT, type Phone, site } from './site'

const HOME = '/pages/home/index_new'
const LOGIN = '/pages/login/new_login/login'
const REGISTER = '/pages/login/new_login/register'
const BLOCK_LIST = '/pages/min/shield/shield'

const typeAddress = (phone: Phone, route: string) => phone.page.evaluate(hash => (location.hash = hash), route)

test("the browser's back, forward and reload follow the pages", async () => {
  const phone = await site.open(LOGIN)
  await phone.tap('注册')
  await phone.reaches(REGISTER)
  await phone.page.goBack()
  await phone.reaches(LOGIN)
  await phone.page.goForward()
  await phone.reaches(REGISTER)
  await phone.page.reload()
  await phone.reaches(REGISTER)
  await phone.settle()
  await phone.tap('返回')
  await phone.reaches(LOGIN)
})

test('after a login has switched to a tab, the back key does not return to the login page', async () => {
  const phone = await site.open('/pages/min/index')
  await typeAddress(phone, LOGIN)
  await phone.reaches(LOGIN)
  await phone.type('请输入手机号', CLIENT)
  await phone.type('请输入密码', 'quarni123')
  await phone.tap('登录')
  await phone.reaches(HOME)
  await phone.settle()
  await phone.page.goBack()
  await phone.settle()
  expect(phone.page.url()).not.toContain('login')
})

test('a link to no route opens the home tab, and an argument survives the address bar', async () => {
  const phone = await site.open('/pages/min/setting/Index', { as: CLIENT })
  await phone.reaches(HOME)
  await typeAddress(phone, `${BLOCK_LIST}?q=${encodeURIComponent('a&b=c#%中')}`)
  await phone.reaches(BLOCK_LIST)
  await phone.page.reload()
  await phone.reaches(BLOCK_LIST)
  expect(new URLSearchParams(phone.page.url().split('?').at(-1)).get('q')).toBe('a&b=c#%中')
})

test('with the connection cut, no indicator stays up', async () => {
  const phone = await site.open(LOGIN)
  await phone.type('请输入手机号', CLIENT)
  await phone.type('请输入密码', 'quarni123')
  await phone.page.context().setOffline(true)
  await phone.tap('登录')
  await phone.sees('网络连接失败')
  expect(await phone.page.locator('.waiting, .busy').count()).toBe(0)
})

test('a settings file that is missing is told, and each start reads the present one', async () => {
  const phone = await site.open(LOGIN)
  await phone.page.route(/settings\.js/, route => route.fulfill({ status: 404 }), { times: 1 })
  const asked: string[] = []
  phone.page.on('request', request => void (request.url().includes('settings.js') && asked.push(request.url())))
  await phone.page.reload()
  await phone.page.getByText('settings.js 缺失或有误').waitFor()
  await phone.page.getByRole('button', { name: '重试' }).tap()
  await phone.reaches(LOGIN)
  expect(new Set(asked).size).toBe(2)
  expect(site.faults.splice(0)).toEqual(['404 /settings.js', expect.stringContaining('settings.js is missing or broken')])
})

test('against other servers no test sheet offers to pass a face check', async () => {
  const phone = await site.open('/pages/face/face?types=9', {
    as: CLIENT,
    before: page => page.route(/settings\.js/, route => route.fulfill({ path: 'public/settings.js' })),
  })
  await phone.type('请输入姓名', '林晓')
  await phone.type('请输入身份证号码', '110101199405180029')
  await phone.tap('提交认证')
  await phone.sees('当前环境不支持')
  expect(await phone.text()).not.toContain('验证通过')
})
