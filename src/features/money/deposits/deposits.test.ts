import { memberById, PIN } from '@server/world/account/members'
import { finishNeed, needsClaimedBy } from '@server/world/counselling/needs'
import { depositsOf, guarantors } from '@server/world/money/deposits'
import { affiliations } from '@server/world/stores/affiliations'
import { ANCHOR, type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { unheard } from '@test/network'
import { typePin } from '@test/paying'
import { describe, expect, test } from 'vitest'
import { useInitdata } from '@/core/store'
import type { Route } from '@/platform/pageTable'
import { returnDeposit } from './api'

const LIST = '/pages/min/setting/paySecurityList'
const PAY = '/pages/min/setting/paySecurity'
const MANAGE = '/pages/min/setting/securityManage'
const FEE = '/pages/min/setting/mdpaymoney'

async function overTheList(route: Route, query: object, as = COUNSELLOR) {
  const app = await startApp(LIST, {}, { as })
  await app.open(route, query)
  return app
}

async function payByWeChat(app: App, outcome = '确认支付') {
  await app.tap('立即付款')
  await app.tap(outcome)
}

describe('paying', () => {
  test('two taps make one order for what is missing, and paying it leads back', async () => {
    const app = await overTheList(PAY, { type: 2 })
    expect(app.text()).toMatch(/线下保证金80.00元.*应交：1000.00.*已交：920.00/)
    app.find('立即支付').click()
    await app.tap('立即支付')
    await app.tapMask()
    await app.tap('立即支付')
    expect(app.requests('/Margin/create_order')).toHaveLength(1)
    await payByWeChat(app)
    expect([app.route(), useInitdata().pay_security_status, depositsOf(memberById(2)!)[2]]).toEqual([LIST, true, 100_000])
  })

  test.for([
    [PAY, {}, '购买错误请返回重新下单'],
    [FEE, { store_id: 1, number: '' }, '购买错误请返回重新下单'],
    [PAY, { type: 1 }, '当前账号保证金充足！'],
    [PAY, { type: 77 }, '保证金类型不存在'],
  ] as const)('%s with %o opens no box', async ([route, query, told]) => {
    const app = await startApp(route, query, { as: COUNSELLOR })
    await app.tap('立即支付')
    expect(app.toast()).toBe(told)
    expect(app.text()).not.toContain('立即付款')
  })

  test.for([
    ['coins', ['Quarni币支付', '立即付款', ...PIN]],
    ['a payment app', ['立即付款']],
  ] as const)('once the amount has changed, %s pays no old order, and the next tap makes a new one', async ([, steps]) => {
    const app = await overTheList(PAY, { type: 2 })
    await app.tap('立即支付')
    depositsOf(memberById(2)!)[2]! += 1000
    for (const step of steps) await app.tap(step)
    expect([app.toast(), app.text()]).toEqual(['应交金额已变化，请重新下单', expect.stringContaining('已交：930.00')])
    await app.tap('立即支付')
    expect(app.requests('/Margin/create_order')).toHaveLength(2)
  })

  test('after the store fee, a refused application is told and can be repeated without paying again', async () => {
    const app = await overTheList(FEE, { store_id: 1 })
    app.reply('/store/store/store_affiliation', { error_code: 1, error_msg: '门店暂停接收申请' })
    await app.tap('立即支付')
    await payByWeChat(app)
    expect(app.toast()).toBe('门店暂停接收申请')
    await app.wait(2000)
    expect(app.text()).not.toContain('立即支付')

    app.reply('/store/store/store_affiliation', 'normal')
    await app.tap('重新提交申请')
    expect(app.toast()).toBe('已经提交申请等待审核')
    expect(affiliations()[0]).toMatchObject({ storeId: 1, counsellorId: 2, status: 1 })
    await app.wait(1000)
    expect(app.route()).toBe('/pages/min/Store-management/goMain')
  })

  test('a failed store fee leads to the store', async () => {
    const app = await overTheList(FEE, { store_id: 1 })
    await app.tap('立即支付')
    await payByWeChat(app, '模拟失败')
    expect([app.route(), app.text()]).toEqual([
      '/pages/min/Store-management/store_details',
      expect.stringContaining('知远催眠中心'),
    ])
    expect(app.requests('store_affiliation')).toEqual([])
  })
})

describe('managing', () => {
  test.for([
    [COUNSELLOR, MANAGE, '线下咨询保证金'],
    [CLIENT, '/pages/min/authentication/my_authentication', '去认证'],
  ] as const)('the list leads %s to %s', async ([as, route, shown]) => {
    const app = await startApp(LIST, {}, { as })
    await app.tap('线下咨询保证金')
    await app.wait(600)
    expect([app.route(), app.text()]).toEqual([route, expect.stringContaining(shown)])
  })

  test.for([
    [CLIENT, 1, '保证金管理', ['交纳保证金']],
    [COUNSELLOR, 1, '保证金管理', []],
    [ANCHOR, 1, '保证金管理', ['退还保证金']],
    [COUNSELLOR, 2, '保证金管理', ['交纳保证金']],
    [ANCHOR, 2, '保证金管理', ['退还保证金']],
    [COUNSELLOR, 9, '保证金管理', ['交纳认证费']],
    [COUNSELLOR, 10, '塔罗咨询师认证费', ['交纳认证费']],
  ] as const)('%s, kind %i: %s with %o', async ([as, type, title, buttons]) => {
    const app = await startApp(MANAGE, { type }, { as })
    expect(app.all('h1')[0]!.textContent).toBe(title)
    expect(app.all('.btn').map(button => button.textContent)).toEqual(buttons)
  })

  test('a fee is paid at the price of its order', async () => {
    const app = await overTheList(MANAGE, { type: 10 })
    expect(app.text()).toContain('199.00元原价：299.00元')
    await app.tap('交纳认证费')
    expect(app.text()).toContain('¥199.00')
    await payByWeChat(app)
    expect([app.route(), useInitdata().pay_security_status]).toEqual([LIST, true])
  })

  test('returning another deposit leaves the slow-response guarantee on', async () => {
    const app = await overTheList(MANAGE, { type: 2 }, ANCHOR)
    needsClaimedBy(memberById(3)!).forEach(need => finishNeed(need))
    guarantors().add(3)
    await app.tap('退还保证金')
    await typePin(app)
    expect([depositsOf(memberById(3)!)[2], guarantors().has(3)]).toEqual([0, true])
  })

  test('only the right PIN brings the slow-response deposit back and ends the guarantee', async () => {
    const app = await overTheList(MANAGE, { type: 4 })
    const standing = () => [app.route(), memberById(2)!.amount, guarantors().has(2)]
    await app.tap('退还保证金')
    await typePin(app, '654321')
    expect(app.toast()).toBe('输入的支付密码不正确！')
    expect(standing()).toEqual([MANAGE, 268_000, true])
    await app.tap('退还保证金')
    await typePin(app)
    expect(standing()).toEqual([LIST, 288_000, false])
  })

  test('after a lost answer the deposit is seen to be back, and no guarantee is left without one', async () => {
    const app = await startApp(MANAGE, { type: 4 }, { as: COUNSELLOR, replies: { return_margin: unheard(returnDeposit) } })
    await app.tap('退还保证金')
    await typePin(app)
    expect([app.text(), guarantors().has(2)]).toEqual([expect.stringMatching(/0\.00\/200\.00.*交纳保证金/), false])
  })
})
