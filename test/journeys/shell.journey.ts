import { gzipSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { CLIENT, type Phone, site } from './site'

const HOME = '/pages/home/index_new'
const LOGIN = '/pages/login/new_login/login'
const REGISTER = '/pages/login/new_login/register'
const BLOCK_LIST = '/pages/min/shield/shield'
const onlyBuilt = test.runIf(process.env.BUILT)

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
  const phone = await site.open(BLOCK_LIST)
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

test('a link to no screen opens the home tab, and an argument survives the address bar', async () => {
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

test('against other servers no test sheet offers to pass a face check', async () => {
  const phone = await site.open('/pages/face/face?types=9', {
    as: CLIENT,
    before: page => page.route('**/settings.js', route => route.fulfill({ path: 'public/settings.js' })),
  })
  await phone.type('请输入姓名', '林晓')
  await phone.type('请输入身份证号码', '110101199405180020')
  await phone.tap('提交认证')
  await phone.sees('当前环境不支持')
  expect(await phone.text()).not.toContain('验证通过')
})

onlyBuilt('every screen opens without an error', { timeout: 400_000 }, async () => {
  const list = await (await fetch(`${site.url}/routes`)).text()
  const rows = [...list.matchAll(/class="built">\s*<td><a href="[^#]*#([^"]+)".*?<td>(\d*)<\/td>\s*<\/tr>/gs)]
  const waiting = rows.map(([, route, as]) => ({ route: route!.replaceAll('&amp;', '&'), as: as || CLIENT }))
  expect(waiting).toContainEqual({ route: LOGIN, as: CLIENT })

  async function lane() {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      // As one device: else the lanes would kick each other out.
      const phone = await site.open(next.route, { as: next.as, stored: { device_id: 'one phone' } })
      expect((await phone.text()).trim(), next.route).not.toBe('')
      await phone.page.context().close()
    }
  }
  await Promise.all([lane(), lane(), lane(), lane()])
})

onlyBuilt('the launch page needs at most 60 KB, and start-up loads no other page', async () => {
  const html = await (await fetch(`${site.url}/index.html`)).text()
  const files = [...html.matchAll(/(?:src|href)="([^"]+\.(?:js|css))"/g)].map(([, file]) => file!)
  const sizes = await Promise.all(files.map(async file => gzipSync(await (await fetch(site.url + file)).text()).length))
  const total = sizes.reduce((sum, size) => sum + size)
  console.log(`before the launch page: ${total} bytes in ${files.length} files`)
  expect(total).toBeLessThanOrEqual(60_000)

  // With every other file held back, it shows all the same.
  const asked: string[] = []
  const phone = await site.open('', {
    before: async page => {
      await page.route('**/assets/*', route => {
        const { pathname } = new URL(route.request().url())
        asked.push(pathname)
        if (files.includes(pathname)) return route.continue()
        setTimeout(() => route.continue().catch(() => {}), 500)
      })
    },
  })
  await phone.sees('Quarnivox')
  expect(asked.filter(file => /\/(login|shield|face|enshrine)-/.test(file))).toEqual([])
})

onlyBuilt('a screen shows within 100 ms of the tap', { retry: 2 }, async () => {
  const phone = await site.open(LOGIN)
  const took = await phone.find('注册').evaluate(
    (button: HTMLElement, route) =>
      new Promise<number>(done => {
        const tapped = performance.now()
        const look = () =>
          document.querySelector(`[data-route="${route}"] input`) ? done(performance.now() - tapped) : requestAnimationFrame(look)
        button.click()
        look()
      }),
    REGISTER,
  )
  console.log(`tap to screen: ${Math.round(took)} ms`)
  expect(took).toBeLessThan(100)
})

onlyBuilt('a list of 1,000 rows scrolls without dropping frames', { retry: 2 }, async () => {
  const data = Array.from({ length: 1000 }, (_, id) => ({ to_member_id: id, nickname: `来访者${id}` }))
  const phone = await site.open(BLOCK_LIST, {
    as: CLIENT,
    before: page => page.route('**/getShieldList', route => route.fulfill({ json: { code: 1, data } })),
  })
  const late = await phone.page.locator('.page.top [data-scroller]').evaluate(async scroller => {
    const frames: number[] = []
    while (frames.length < 120) {
      frames.push(await new Promise(requestAnimationFrame))
      scroller.scrollTop += 120
    }
    return frames.filter((time, index) => index > 0 && time - frames[index - 1]! > 25).length
  })
  console.log(`late frames: ${late} of 120`)
  // A few are the machine's own, where other browsers run beside this one.
  expect(late).toBeLessThanOrEqual(6)
})
