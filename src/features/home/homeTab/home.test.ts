import { bannersByType } from '@server/features/home/banners'
import { columnsByType } from '@server/features/home/columns'
import { say } from '@server/messaging/chats'
import { type App, CLIENT, COUNSELLOR, type Start, startApp } from '@test/app'
import { giveNotices } from '@test/notices'
import { peer } from '@test/peers'
import { phone } from '@test/phone'
import { describe, expect, test, vi } from 'vitest'
import { logout } from '@/core/session'
import { device } from '@/platform/device'
import { events } from '@/platform/events'
import { pages } from '@/platform/pages'
import { HOME } from '@/platform/pageTable'
import { isRoute, readRoute } from '@/platform/routes'

/** Opens the tab, and waits for what lies below the first screen, which comes a frame later. */
async function home(o: Start = {}) {
  const app = await startApp(HOME, {}, { as: CLIENT, ...o })
  await app.wait(50)
  return app
}
const loading = (app: App) => app.all('[role=progressbar]').length > 0
const never = () => new Promise<object>(() => {})

async function comeBack(app: App) {
  await app.hide()
  await app.hide(false)
}

describe('the content', () => {
  test('a client sees the sections in their order, and no popup', async () => {
    const app = await home()
    await app.wait(2000)
    expect(app.text()).toMatch(/找咨询师.*每日签到.*活动预览.*距开课时间.*焦虑.*限免放松专区.*心理测评.*精选推荐.*大家都在看/)
    expect(app.text()).not.toContain('接单中心')
    expect(app.all('[role=dialog]')).toEqual([])
  })

  test('a slow section holds the others back for 200 ms only', async () => {
    const app = await home({ replies: { '/appraisal_list': never } })
    await app.wait(149)
    expect(loading(app)).toBe(true)
    await app.wait(1)
    expect(loading(app)).toBe(false)
    await app.wait(50)
    expect(app.text()).toContain('精选推荐')
    expect(app.text()).not.toContain('心理测评')
  })

  test('late activities push nothing down, and hold nothing back for good', async () => {
    const app = await home({ replies: { '/getActivePlate': never } })
    await app.wait(150)
    expect([app.text().includes('找咨询师'), app.text().includes('精选推荐')]).toEqual([true, false])
    await app.wait(1300)
    expect(app.text()).toContain('精选推荐')
  })

  test('after a start without a connection, pulling down loads the whole tab', async () => {
    const app = await home({ mood: 'offline' })
    app.mood('normal')
    await app.pullDown()
    await app.wait(2000)
    expect(app.text()).toMatch(/找咨询师.*每日签到.*活动预览.*距开课时间.*限免放松专区.*心理测评.*精选推荐.*大家都在看/)
    expect(app.text()).not.toContain('网络连接失败')
  })

  test('pulling down asks for the two icon lists and nothing else', async () => {
    const app = await home()
    const before = app.requests().length
    columnsByType()[2]![0]!.column_title = '新入口'
    await app.pullDown()
    expect(
      app
        .requests()
        .slice(before)
        .map(({ fields }) => fields.column_type),
    ).toEqual(['1', '2'])
    expect(app.text()).toContain('新入口')
  })

  test('after a start without a connection one tap brings everything', async () => {
    const app = await home({ mood: 'offline' })
    app.mood('normal')
    await app.tap('网络连接失败，点击重试')
    expect(app.text()).toMatch(/找咨询师.*活动预览.*大家都在看/)
  })

  test('refused activities are told, and those shown stay', async () => {
    const app = await home()
    app.reply('/getActivePlate', { code: 0, msg: '活动维护中' })
    await comeBack(app)
    expect([app.toast(), app.text()]).toEqual(['活动维护中', expect.stringContaining('活动预览')])
  })

  test('the sign-in banner follows 1 and 0, and ignores anything else', async () => {
    const app = await home()
    for (const [response_data, shown] of [
      [1, false],
      ['', false],
      [0, true],
      [7, true],
    ]) {
      app.reply('/getMemberDaySign', { code: 1, response_data })
      await comeBack(app)
      expect(app.text().includes('去签到')).toBe(shown)
    }
  })

  test('nothing of a member is left after their logout', async () => {
    const app = await home({ as: COUNSELLOR })
    expect(app.text()).toMatch(/距开课时间.*接单中心到达24个新订单，快来接单!!!/)
    logout()
    await comeBack(app)
    expect(app.text()).not.toMatch(/距开课时间|接单中心/)
    expect([app.badge(4), app.all('[aria-label=公告]')]).toEqual([null, []])
  })

  test.for([
    [113602, undefined, true],
    [113603, '原因', false],
    [9, '原因', true],
  ] as const)('user info refused with %s', async ([error_code, told, stillIn]) => {
    const app = await home({ replies: { '/user_info': { error_code, error_msg: '原因' } } })
    expect([app.toast(), app.all('[aria-label=公告]').length > 0]).toEqual([told, stillIn])
  })
})

describe('the links', () => {
  test.for([
    ['更多', 1, '/pages/home/zixun/consulting', '更多分类'],
    ['失眠', 0, '/pages/home/zixun/index', '找回一夜好眠'],
    ['更多 >>', 1, '/pages/home/miravelList', '放松冥想发布动态'],
    ['更多 >>', 3, '/pages/new_class/other/allClass_new', '全部课程大咖课程'],
    ['更多 >>', 4, '/pages/home/index', '关注推荐'],
    ['推荐活动 1', 0, '/pages/home/search/search-new', '您有什么困扰？'],
    ['搜索你感兴趣的咨询/套餐', 0, '/pages/home/search/search', '可以搜索咨询师'],
    ['赚积分', 0, '/pages/PointsMall/Integral-task', '任务奖励'],
  ] as const)('%s (%i) opens %s', async ([text, nth, route, shown]) => {
    const app = await home()
    await app.tap(text, nth)
    expect([app.route(), app.text()]).toEqual([route, expect.stringContaining(shown)])
  })

  test('the local server links only to routes of the app', async () => {
    await home()
    const links = [
      ...Object.values(columnsByType()).flatMap(list => list.map(column => column.column_url)),
      ...Object.values(bannersByType()).flatMap(list => list.map(banner => banner.url)),
    ]
    expect(links.filter(link => !isRoute(readRoute(link!).path))).toEqual([])
  })
})

describe('the badges', () => {
  test('messages stop at 99, notices do not, and 0 removes the badge', async () => {
    const app = await home({ world: () => giveNotices(1, 150) })
    expect([app.find('消息').closest('button')!.textContent, app.badge(4)]).toEqual(['3', '150'])
    for (let n = 0; n < 147; n++) say(2, 1, '在吗')
    giveNotices(1, 0)
    await comeBack(app)
    expect([app.find('消息').closest('button')!.textContent, app.badge(4)]).toEqual(['99', null])
  })

  test('the messages’ figure is the sum of those in their list, with the notices of groups', async () => {
    const app = await home()
    const owner = await peer('2')
    const { groupID } = await owner.groups.create({ name: '晚安小组', members: ['1'] })
    await owner.groups.dismiss(groupID)
    await app.wait()
    expect(app.find('消息').closest('button')!.textContent).toBe('4')
    await app.tap('消息')
    expect(app.all('.badge').map(badge => badge.textContent)).toEqual(['1', '2', '1'])
  })

  test('opening the announcements marks them as read', async () => {
    const app = await home()
    expect(app.find('公告').closest('button')!.textContent).toBe('1')
    await app.tap('公告')
    expect(app.text()).toMatch(/^公告夜间倾听/)
    await app.back()
    expect(app.find('公告').closest('button')!.textContent).toBe('')
  })
})

describe('the scanner', () => {
  async function scan(app: App) {
    await app.tap('更多功能')
    await app.tap('扫一扫')
  }

  test.for([
    [[null, { result: 'https://any/index.html#/pages/Scan/claim?id=1#2' }], [HOME, '/pages/Scan/claim'], undefined],
    [[null, { result: '/pages/Scan/claim' }], [HOME], '这是其他应用的码，无法打开'],
    [[null, { result: 'any#' }], [HOME], '这是其他应用的码，无法打开'],
    [[null, { result: 'any#javascript:alert(1)' }], [HOME], '这是其他应用的码，无法打开'],
    [[{ errMsg: 'scanCode:fail cancel' }, null], [HOME, '/pages/Scan/Scan'], '扫码取消'],
    [[{ errMsg: 'blurred' }, null], [HOME, '/pages/Scan/Scan'], '二维码识别错误'],
  ] as const)('%j', async ([[error, scanned], routes, told]) => {
    const app = await home()
    await scan(app)
    await app.back()
    await scan(app)
    expect(app.query()).toEqual({ evalName: 'hs-scancode', msg: '扫码', fil: '0,1,2' })
    events.emit('hs-scancode', [error, scanned])
    expect([app.routes(), app.toast()]).toEqual([routes, told])
  })

  test('it opens without the camera too, for pictures', async () => {
    const app = await home()
    phone.permissions.camera = 'blocked'
    await scan(app)
    expect(app.route()).toBe(HOME)
    await app.tap('取消')
    expect(app.route()).toBe('/pages/Scan/Scan')
  })

  test('a visitor is asked to sign in', async () => {
    const app = await home({ as: undefined })
    await scan(app)
    expect([app.route(), app.toast()]).toEqual([HOME, '未登录'])
  })
})

test('a link to another tab, while the consent is due, leaves nobody without the tab bar', async () => {
  const app = await home({ search: { device: 'ios' } })
  expect(app.all('nav')).toEqual([])
  pages.switchTab('/pages/min/index')
  await app.wait(0)
  await app.tap('首页')
  expect([app.all('nav'), app.text()]).toEqual([[], expect.stringContaining('同意并继续')])
})

test('declining the privacy terms closes the app', async () => {
  const app = await home({ search: { device: 'ios' } })
  const exit = vi.spyOn(device, 'exit').mockImplementation(() => {})
  await app.tap('不同意')
  expect([exit.mock.calls.length, localStorage.getItem('privacy_status')]).toEqual([1, null])
  exit.mockRestore()
})
