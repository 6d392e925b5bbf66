import { memberById } from '@server/world/account/members'
import { allServices, Mode } from '@server/world/counselling/counsellors'
import { isListening, openSettingsOf } from '@server/world/counselling/openSettings'
import { expect, test, vi } from 'vitest'
import { depositsOf, guarantors } from '@server/world/money/deposits'
import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { ask } from '@test/asking'
import { payInCoins } from '@test/booking'
import { setListening } from './api'

test('a refused switch goes back, and the next one does not carry it along', async () => {
  const replies = { '/User/setMyOpen': { code: 0, msg: '暂不可关闭' } }
  const app = await startApp('/pages/min/q-k/q-k', {}, { as: COUNSELLOR, replies })
  await app.tap('即刻倾听')
  expect([app.toast(), app.text().includes('即刻倾听（开）')]).toEqual(['暂不可关闭', true])
  await app.tap('自动接单')
  expect(app.requests('/User/SetAuto')[0]?.fields).toMatchObject({ is_open_now: '1', isauto: '2' })
  expect(openSettingsOf(2).isauto).toBe(2)
})

test('whoever listens, but has only hours to book, is told why nobody finds them, and led to publish', async () => {
  const world = () => allServices().forEach(service => service.counsellorId === 2 && (service.mode = Mode.booked))
  const app = await startApp('/pages/min/q-k/q-k', {}, { as: COUNSELLOR, world })
  await app.tap('即刻倾听')
  expect(app.toast()).toBe('关闭成功')
  await app.tap('即刻倾听')
  expect(app.text()).toContain('来访者在“即时倾诉”里看不到您')
  await app.tap('去发布')
  expect([app.route(), openSettingsOf(2).is_open_now]).toEqual(['/pages/new_counsel/release/index', 1])
})

test('the guarantee asks for 200.00, but for nothing where the deposit suffices', async () => {
  const fresh = await startApp('/pages/min/man/man', {}, { as: ANCHOR })
  await fresh.tap('立即开通')
  expect([fresh.text().includes('200.00'), guarantors().has(3)]).toEqual([true, false])
  await payInCoins(fresh)
  await fresh.wait(1000)
  expect([fresh.text().includes('慢必赔保障中'), guarantors().has(3), memberById(3)!.coins]).toEqual([true, true, 66_000])

  const app = await startApp('/pages/min/man/man', {}, { as: COUNSELLOR })
  await app.tap('取消开通')
  await app.tap('确定')
  await app.tap('立即开通')
  expect(app.toast()).toBe('开通成功')
})

test.for([
  ['/pages/min/q-k/q-k', '/getMyOpenSet'],
  ['/pages/min/man/man', '/finduser'],
] as const)('%s does not show as off what it could not read', async ([route, path]) => {
  const app = await startApp(route, {}, { as: COUNSELLOR, replies: { [path]: 'offline' } })
  expect(app.text()).toMatch(/网络连接失败重试$/)
})

test.for([
  [0, '请先交纳咨询保证金', '确定', '/pages/min/setting/paySecurity', { type: '1' }],
  [50_000, '需完成实名认证', '确定', '/pages/face/face', { types: '2' }],
] as const)(
  'with a deposit of %s and no identity, only "%s" is told, and leads away',
  async ([deposit, told, yes, route, query]) => {
    function world() {
      memberById(2)!.cardid = ''
      depositsOf(memberById(2)!)[1] = deposit
    }
    const app = await startApp('/pages/min/q-k/q-k', {}, { as: COUNSELLOR, world })
    expect(app.text().match(/请先交纳咨询保证金|需完成实名认证/g)).toEqual([told])
    await app.tap(yes)
    await app.wait(500)
    expect([app.route(), app.query()]).toEqual([route, query])
    expect(app.routes()).not.toContain('/pages/min/q-k/q-k')
  },
)

test('a new start asks for a new end, which saves the listening time with Sunday as 0', async () => {
  const info = { open_time1: '09:00:00', open_time2: '21:00:00', open_week: '1,0' }
  const app = await startApp('/pages/min/q-k/q-k-2', { info }, { as: ANCHOR })
  await app.tap('开始时间')
  await app.tap('确认')
  await app.tap('重复')
  await app.tap('周三')
  await app.tap('确定')
  expect(app.toast()).toBe('请选择时间')
  await app.tap('结束时间')
  await app.tap('确认')
  expect(openSettingsOf(3)).toMatchObject({ is_open_now: 1, open_time1: '09:00:00', open_time2: '20:00:00', open_week: '1,3,0' })
})

test.for([
  ['', '', '', ['五 08:00', '五 12:00', '六 12:00']],
  ['09:00:00', '13:00:00', '5', ['五 12:00']],
  ['09:00:00', '13:00:00', '', ['五 12:00', '六 12:00']],
] as const)(
  'from %s to %s on the days "%s" a counsellor listens at %s, and her switch stays on',
  async ([open_time1, open_time2, open_week, listens]) => {
    await ask(2, setListening, { is_open_now: 1, open_time1, open_time2, open_week })
    const hours = { '五 08:00': [6, 8], '五 12:00': [6, 12], '六 12:00': [7, 12] }
    const found = Object.entries(hours).filter(([, [day, hour]]) => {
      vi.setSystemTime(new Date(2026, 2, day, hour))
      return isListening(2)
    })
    expect([found.map(([name]) => name), openSettingsOf(2).is_open_now]).toEqual([listens, 1])
  },
)

test('the bare payment screen pays its fixed order', async () => {
  const app = await startApp('/pages/min/man/kk/kk', {}, { as: CLIENT })
  await app.tap('支付')
  await payInCoins(app)
  expect([app.requests('/margin_pay')[0]?.fields.sn, memberById(1)!.coins]).toEqual(['A123695', 49_999])
})
