import { newest } from '@server/features/help/update'
import { bannersByType } from '@server/features/home/banners'
import { memberById } from '@server/world/account/members'
import { offlineCourses } from '@server/world/courses/offlineCourses'
import { closeShow, rooms } from '@server/world/live/lives'
import { handovers } from '@server/world/promotion/gifts'
import { daysAgo } from '@server/world/state'
import { ANCHOR, type App, CLIENT, COUNSELLOR, NEWCOMER, NOW, type Start, startApp } from '@test/app'
import { GATES_OPEN } from '@test/live'
import { describe, expect, test, vi } from 'vitest'
import { HOME } from '@/platform/pageTable'
import { storage } from '@/platform/storage'

function asMainPage({ onAir = false, ...o }: Start & { onAir?: boolean } = {}) {
  function world() {
    if (!onAir) rooms().forEach(closeShow)
    o.world?.()
  }
  return startApp(HOME, {}, { as: CLIENT, ...o, world, stored: { page_Setup: 1, ...o.stored } })
}
const advertShown = (app: App) => app.all('[aria-label=查看活动] img')[0]?.getAttribute('src')
const popups = (app: App) => app.all('[role=dialog]').length
const withAdverts = (count: number) => () =>
  (bannersByType()[2] = Array.from({ length: count }, (_, index) => ({ thumb: `${index + 1}`, url: '/pages/vote/index?id=7' })))

describe('the start-up chain', () => {
  test.for([
    [0, ''],
    [1, '1'],
    [2, '12'],
    [3, '132'],
    [4, '1432'],
    [5, '1'],
  ] as const)('%i adverts show as "%s"', async ([count, order]) => {
    const app = await asMainPage({ world: withAdverts(count) })
    let seen = ''
    for (await app.wait(300); advertShown(app); await app.wait(500)) {
      seen += advertShown(app)
      await app.tapMask()
    }
    expect(seen).toBe(order)
  })

  test('a tapped advert opens its route, and the next waits on the home tab', async () => {
    const app = await asMainPage({ world: withAdverts(2) })
    await app.wait(300)
    await app.tap('查看活动')
    await app.wait(500)
    expect([app.route(), app.text(), advertShown(app)]).toEqual([
      '/pages/vote/index',
      expect.stringMatching(/^活动日历/),
      undefined,
    ])
    await app.back()
    expect(advertShown(app)).toBe('2')
  })

  test.for([
    ['money', { as: COUNSELLOR }, '确定', /^我的钱包.*领取投流补贴/, 0],
    [
      'news of a gift',
      { world: (): void => void handovers().unshift({ ...handovers()[0]!, giver: 1, claimed: daysAgo(0) }) },
      '查看',
      /^权益赠送/,
      0,
    ],
    ['a gift', { world: (): void => void (handovers()[0]!.receiver = 1) }, '查看', /^黄金会员好友赠送/, 1],
    ['coupons', { as: ANCHOR }, '查看', /^钻石会员/, 0],
  ] as const)('%s ends the chain and leads on', async ([, start, button, shown, left]) => {
    const app = await asMainPage(start)
    await app.wait(1000)
    expect([popups(app), app.requests('/getLivelist'), app.requests('/get_holiday_log')]).toEqual([1, [], []])
    await app.tap(button)
    expect(app.text()).toMatch(shown)
    await app.back()
    expect(popups(app)).toBe(left)
  })

  test.for([
    ['/getUnreadMessage', 'refused', 0],
    ['/getMyVipCount', 'refused', 1],
    ['/getMyVipCount', 'offline', 0],
    ['/getMyCouponsByVip', 'refused', 0],
    ['/getLivelist', 'refused', 0],
    ['/get_holiday_log', 'offline', 1],
  ] as const)('%s %s', async ([path, mood, adverts]) => {
    const app = await asMainPage({ replies: { [path]: mood } })
    await app.wait(300)
    expect([popups(app), app.toast()]).toEqual([adverts, undefined])
  })

  test.for(['关闭', '去查看'])('running lives come before the adverts: %s', async button => {
    const app = await asMainPage({ onAir: true })
    await app.wait(1000)
    expect([advertShown(app), app.text()]).toEqual([undefined, expect.stringContaining('顾明川今晚好好睡')])
    await app.tap(button)
    if (button === '去查看') {
      await app.wait(GATES_OPEN)
      expect(app.text()).toContain('顾明川')
      await app.back()
    }
    await app.wait(300)
    expect(advertShown(app)).toBeDefined()
  })

  test('it belongs to the main page', async () => {
    const app = await asMainPage({ as: COUNSELLOR, stored: { page_Setup: 2 } })
    await app.wait(1000)
    expect([popups(app), app.requests('/getUnreadMessage')]).toEqual([0, []])
  })
})

describe('the greeting', () => {
  const mark = (hours: number) => JSON.stringify({ date: NOW - hours * 3_600_000, value: '节日' })

  test.for([
    [undefined, true],
    [mark(9.5), false],
    [mark(9.7), true],
    ['{broken', true],
  ] as const)('a holiday with the mark %s', async ([holidays_time, shown]) => {
    const replies = {
      '/get_holiday_log': { code: 1, response_data: { thumb: '/holiday.svg' } },
      '/Website/banner': 'refused',
    } as const
    const app = await asMainPage({ stored: { holidays_time }, replies })
    expect([app.all('[alt=节日祝福]').length, storage.get('holidays_time')]).toEqual(shown ? [1, mark(0)] : [0, holidays_time])
  })

  test('the birthday offers its discounts, and is gone once the tab was left', async () => {
    const app = await asMainPage({ world: () => (withAdverts(0)(), (memberById(1)!.birthday = '1994-03-07')) })
    expect(app.text()).toContain('亲爱的“林晓”,今天是你的生日！')
    await app.tap('立即挑选课程')
    expect([app.text(), app.query()?.birthday]).toEqual([expect.stringMatching(/^全部课程.*21 天情绪自愈课/), '1'])
    await app.back()
    expect(popups(app)).toBe(0)
  })
})

describe('the notices', () => {
  test('the city is asked for until it is given, also beside a box of the chain', async () => {
    const app = await asMainPage({ as: NEWCOMER })
    await app.tap('关闭')
    await app.tapMask()
    await app.tap('确定')
    expect(app.toast()).toBe('请选择城市')
    await app.tap('请选择城市')
    await app.tap('确定')
    await app.tap('确定')
    expect(app.toast()).toBe('提交成功')
    await app.hide()
    await app.hide(false)
    expect(popups(app)).toBe(0)
  })

  test('whoever has come today, or comes at night, reaches the page before any question', async () => {
    const world = () => void (memberById(4)!.since = daysAgo(0.9))
    const app = await startApp(HOME, {}, { as: NEWCOMER, world })
    expect(popups(app)).toBe(0)
    const noon = new Date().setHours(12)
    memberById(4)!.since = daysAgo(2)
    for (const [now, boxes] of [
      [new Date(noon).setHours(2), 0],
      [noon, 1],
    ] as const) {
      vi.setSystemTime(now)
      await app.hide()
      await app.hide(false)
      expect(popups(app)).toBe(boxes)
    }
    expect(app.text()).toContain('请选择城市')
  })

  test('an update is offered before the city is asked for', async () => {
    const app = await asMainPage({ as: NEWCOMER, world: () => void Object.assign(newest(), { edition: '4.0' }) })
    expect([popups(app), app.text()]).toEqual([1, expect.stringContaining('发现新版本 4.0')])
    await app.tap('关闭')
    expect(app.text()).toContain('请选择城市')
  })

  test('a course that is about to start leads to the enrolments', async () => {
    const app = await startApp(HOME, {}, { as: CLIENT, world: () => (offlineCourses()[0]!.starts = daysAgo(-1)) })
    expect(app.text()).toContain('将于 03-08 开课')
    await app.tap('确定')
    await app.wait(450)
    expect(app.text()).toMatch(/^我的报课.*催眠技术三日工作坊/)
  })

  test.for([
    [1, '修改咨询师简介'],
    [2, '我的课程'],
    [3, '资料库'],
    [4, undefined],
  ] as const)('a publishing notice of type %i leads to %s', async ([type, title]) => {
    const app = await startApp(HOME, {}, { as: CLIENT, replies: { '/getMyClassCount': { code: 2, type, msg: '请完善' } } })
    if (!title) return expect(popups(app)).toBe(0)
    await app.tap('确定')
    expect(app.text().startsWith(title)).toBe(true)
    await app.back()
    expect(app.text()).toContain('请完善')
  })
})

describe('the privacy consent', () => {
  test('on iOS nothing gets past it or covers it until it is given', async () => {
    const app = await asMainPage({ search: { device: 'ios' } })
    await app.wait(1000)
    await app.tapMask()
    await app.back()
    expect([popups(app), app.all('nav')]).toEqual([1, []])
    await app.tap('同意并继续')
    await app.wait(300)
    expect([storage.get('privacy_status'), app.all('nav').length, !!advertShown(app)]).toEqual([1, 1, true])
  })

  test('it is asked once', async () => {
    expect(popups(await startApp(HOME, {}, { search: { device: 'ios' }, stored: { privacy_status: 1 } }))).toBe(0)
  })
})
