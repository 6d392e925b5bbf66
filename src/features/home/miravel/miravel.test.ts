import { bannersByType } from '@server/features/home/banners'
import { memberById, tokenOf } from '@server/world/account/members'
import { courseOrder } from '@server/world/courses/courseOrders'
import { courseById } from '@server/world/courses/courses'
import { Def, grantCoupon } from '@server/world/money/coupons'
import { createOrder } from '@server/world/orders/orders'
import { type App, CLIENT, type Start, startApp } from '@test/app'
import { describe, expect, test } from 'vitest'
import { setTokenStorage } from '@/core/session'
import { PROFILE } from '@/features/kit/routes/openProfile'

const FEED = '/article_list_new_new'
const miravel = (o: Start = {}) => startApp('/pages/home/index', {}, { as: CLIENT, ...o })
const advertShown = (app: App) => app.all('[aria-label=查看活动]').length > 0

const feedOf = (count: number) => (fields: Record<string, string>) => {
  const rows = Array.from({ length: count }, (_, index) => ({
    id: index + 1,
    type: index === 1 ? 8 : 1,
    title: `第${index + 1}篇`,
  }))
  return { code: 1, data: { count, data: rows.slice((+fields.page! - 1) * 10, +fields.page! * 10) } }
}

describe('the recommended feed', () => {
  test('25 rows come as three pages; a row of an unknown kind takes no room', async () => {
    const app = await miravel({ replies: { [FEED]: feedOf(25) } })
    for (let turn = 0; turn < 4; turn++) await app.scrollToEnd()
    expect(app.requests(FEED).map(({ fields }) => [fields.page, fields.limit])).toEqual([
      ['1', '10'],
      ['2', '10'],
      ['3', '10'],
    ])
    expect(app.text()).toMatch(/第1篇.*第3篇.*第25篇.*没有更多了~/)
    expect(app.text()).not.toContain('第2篇')
    await app.pullDown()
    expect(app.text()).not.toContain('第11篇')
  })

  test('an empty feed keeps its head', async () => {
    const app = await miravel({ replies: { [FEED]: feedOf(0) } })
    expect(app.text()).toMatch(/夜间倾听.*亲子.*暂无内容/)
  })

  test('who is on air is shown without banners too', async () => {
    const none = { code: 1, response_data: { lists: [] } }
    const app = await miravel({ replies: { '/Website/banner': none, '/notice_list': none } })
    expect(app.text()).toContain('直播中')
    await app.tap('关注')
    expect(app.text()).toMatch(/直播中.*关注的人/)
  })

  test.for([
    [400, false],
    [401, true],
  ] as const)('scrolled down by %i px, the floating button has stepped aside: %s', async ([scrollTop, aside]) => {
    const app = await miravel()
    const list = app.all('.list').at(-1)!
    list.scrollTop = scrollTop
    list.dispatchEvent(new Event('scroll'))
    await app.wait()
    expect(app.find('写文章').closest('button')!.matches('.aside')).toBe(aside)
  })

  test('after a start without a connection a retry brings the head too', async () => {
    const app = await miravel({ mood: 'offline' })
    app.mood('normal')
    await app.tap('重试')
    expect(app.text()).toMatch(/夜间倾听.*大咖课程/)
  })

  test('it is read anew for whoever signs in', async () => {
    const app = await miravel({ as: undefined })
    const offers = () => app.text().split('+ 关注').length
    const toVisitor = offers()
    setTokenStorage(tokenOf(memberById(1)!))
    await app.wait()
    expect(offers()).toBeLessThan(toVisitor)
  })

  test.for([
    ['情绪', '/pages/home/Fs-nav/Fs-nav', /^情绪/],
    ['职场', '/pages/home/miravelList', /^职场发布动态.*收工仪式/],
    ['更多', '/pages/new_class/other/allClass', /^全部课程/],
    ['直播中', '/pages/live/liveDetail/index', /^自我催眠入门直播课/],
    ['写文章', '/pages/min/yisuse/writeArticle', /^发布动态/],
    ['我的主页', PROFILE, /名片林晓/],
    ['搜索', '/pages/home/search/search', /可以搜索/],
  ] as const)('%s opens %s', async ([text, route, shown]) => {
    const app = await miravel()
    await app.tap(text)
    expect([app.route(), app.text()]).toEqual([route, expect.stringMatching(shown)])
  })

  test('the notices take turns: one leads to the announcements, one about a counsellor to their profile', async () => {
    const app = await miravel()
    await app.tap('夜间倾听：看看现在谁在')
    expect(app.route()).toBe('/pages/min/message/announcement')
    await app.back()
    await app.wait(5000)
    await app.tap('苏静宜老师开放了本周的咨询时间')
    expect(app.text()).toContain('名片苏静宜')
  })

  test('the reminder goes when its seconds are over', async () => {
    const app = await miravel({ replies: { '/updateDay': { code: 1, day: 12, sin: 5, tig: 1 } } })
    await app.wait(4900)
    expect(app.text()).toContain('您有12天没更新了')
    await app.wait(100)
    expect(app.text()).not.toContain('没更新了')
  })
})

test.for(['关注', '消息'])('%s asks a visitor to sign in', async text => {
  const app = await miravel({ as: undefined })
  await app.tap(text)
  expect(app.toast()).toBe('未登录')
})

test.for([
  [1, 1],
  [0, 0],
])('with is_obtain %i the device is reported %i times', async ([is_obtain, times]) => {
  const app = await miravel({ as: undefined, replies: { '/ObtainPermissions': { code: 1, data: { is_obtain } } } })
  expect(app.requests('/user/online')).toHaveLength(times!)
})

describe('the popups', () => {
  const celebrating = () => {
    grantCoupon(memberById(1)!, Def.goodNight)
    memberById(1)!.birthday = '1994-03-07'
  }

  test('as main page: an advert, the coupons, the birthday, and the next advert after 1.5 s', async () => {
    const world = () => (celebrating(), (bannersByType()[2] = [{ thumb: '1' }, { thumb: '2' }]))
    const app = await miravel({ stored: { page_Setup: 2 }, world })
    await app.wait(300)
    expect([advertShown(app), app.text().includes('恭喜您获得')]).toEqual([true, false])
    await app.tap('关闭')
    await app.wait(10)
    expect(app.text()).toContain('恭喜您获得')
    await app.tap('关闭')
    await app.wait(1400)
    expect([advertShown(app), app.text().includes('今天是你的生日')]).toEqual([false, true])
    await app.wait(100)
    expect(advertShown(app)).toBe(true)
  })

  test('otherwise only the coupons', async () => {
    const app = await miravel({ world: celebrating })
    expect(app.text()).toContain('恭喜您获得')
    await app.tap('关闭')
    await app.wait(2000)
    expect([app.all('[role=dialog]'), app.requests('/popUpByTime')]).toEqual([[], []])
  })

  test('the questionnaire is offered where the server asks for it', async () => {
    const app = await miravel({ stored: { page_Setup: 2 }, world: () => (memberById(1)!.birthday = '') })
    expect(app.all('[role=dialog]')).toHaveLength(1)
  })

  test('an unpaid order is brought up after a second', async () => {
    const app = await miravel({
      world: () => createOrder(courseOrder, memberById(1)!, { title: '课程', fen: 100, detail: { course: courseById(10)! } }),
    })
    expect(app.text()).not.toContain('未完成的订单')
    await app.wait(1000)
    await app.tap('立即查看')
    expect(app.text()).toMatch(/^我的订单.*未支付/)
    await app.back()
    expect(app.text()).not.toContain('未完成的订单')
  })
})
