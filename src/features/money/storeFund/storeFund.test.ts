import { decide } from '@server/reviews'
import { memberById } from '@server/world/account/members'
import { callOff, finish, giveBack } from '@server/world/counselling/consultationSteps'
import { paymentOf, placeConsultation } from '@server/world/counselling/consultations'
import { bills } from '@server/world/money/wallet'
import { settle } from '@server/world/orders/orders'
import { withdrawals } from '@server/world/money/withdrawals'
import { frozenOf, fundOf, incomesOf, moveToOwner, waitingOf } from '@server/world/stores/funds'
import { storeById } from '@server/world/stores/stores'
import { expect, test } from 'vitest'
import { ask } from '@test/asking'
import { ANCHOR, CLIENT, startApp } from '@test/app'
import { typePin } from '@test/paying'
import { PayType } from '@/features/money/payment/payTypes'
import { moveToWallet, withdrawFund } from './api'

const FUND = '/pages/min/store-money/store-money'
const OUT = '/pages/min/store-money/zhuanchu'
const WITHDRAWAL = '/pages/min/store-money/tixian'
const centre = () => storeById(1)!

/** Leaves so many fen in the fund. */
const leave = (fen: number) => void moveToOwner(centre(), fundOf(centre()) - fen)

test("an order's share can be taken out once it is over; a later refund takes back what is left of it", async () => {
  await startApp()
  const before = [fundOf(centre()), waitingOf(centre())]
  const grown = () => [fundOf(centre()), waitingOf(centre())].map((fen, index) => fen - before[index]!)
  const place = () => {
    const order = placeConsultation({ clientId: 1, serviceId: 1001, storeId: 1, listPrice: 20_000 })
    settle(paymentOf(order), PayType.coins)
    return order
  }
  const calledOff = place()
  const paid = grown()
  callOff(calledOff)
  const order = place()
  finish(order)
  expect([paid, grown()]).toEqual([
    [0, 2000],
    [2000, 0],
  ])
  leave(500)
  giveBack(order)
  expect(fundOf(centre())).toBe(0)
  const rows = incomesOf(centre()).filter(({ total }) => total === 20_000)
  expect(rows.map(({ fen }) => fen).sort()).toEqual([-2000, 2000])
})

test('only the owner reads the fund; a month narrows its rows, and can be taken back', async () => {
  const thief = await startApp(FUND, { store_id: 1 }, { as: CLIENT })
  expect(thief.text()).toContain('门店不存在')
  const app = await startApp(FUND, { store_id: 1 }, { as: ANCHOR })
  expect(app.text()).toContain('往期收入结算')
  for (const text of ['全部', '确认']) await app.tap(text)
  expect(app.text()).not.toContain('往期收入结算')
  await app.tap(app.requests('/store_account').at(-1)!.fields.show_time!)
  await app.tap('全部')
  expect(app.text()).toContain('往期收入结算')
})

test('19.99 out of the fund are 1999 fen in the wallet, with a bill', async () => {
  const app = await startApp(FUND, { store_id: 1 }, { as: ANCHOR })
  const [fund, wallet] = [fundOf(centre()), memberById(3)!.amount]
  await app.tap('转出')
  await app.type('转出到钱包', '19.99')
  await app.tap('确认转出')
  await typePin(app, '000000')
  expect(app.toast()).toBe('错误：输入的支付密码不正确！')
  await app.tap('确认转出')
  await typePin(app)
  expect([app.toast(), app.requests('/store_alipay').at(-1)?.fields.amount]).toEqual(['转出到余额成功！', '1999'])
  expect([fund - fundOf(centre()), memberById(3)!.amount - wallet, bills()[0]!.fen]).toEqual([1999, 1999, 1999])
  await app.wait(1000)
  expect(app.route()).toBe(FUND)
})

test('more than the fund holds is told, and neither changed nor moved', async () => {
  const app = await startApp(OUT, { store_id: 1 }, { as: ANCHOR, world: () => leave(1230) })
  await app.type('转出到钱包', '80')
  await app.tap('确认转出')
  expect([app.toast(), app.text().includes('请输入支付密码')]).toEqual(['当前余额不足，最多12.3元', false])
  expect((app.all('input')[0] as HTMLInputElement).value).toBe('80')
  await app.type('转出到钱包', '12.3')
  await app.tap('确认转出')
  await typePin(app)
  expect(fundOf(centre())).toBe(0)
})

test('without a bound account a withdrawal leads to the binding', async () => {
  const app = await startApp(WITHDRAWAL, { store_id: 1 }, { as: ANCHOR })
  await app.tap('提现')
  expect(app.text()).toContain('未绑定微信号，请先绑定')
  await app.tap('确定')
  expect([app.route(), app.query()]).toEqual(['/pages/min/my/authentication', { bind_type: '3' }])
})

test('a withdrawal waits for the platform, which may send it back, as the open records then tell', async () => {
  const world = () => {
    memberById(3)!.wx_openid = 'bound'
    leave(12_802)
  }
  const app = await startApp(WITHDRAWAL, { store_id: 1 }, { as: ANCHOR, world })
  await app.type('提现金额', '128.03')
  await app.tap('提现')
  expect(app.toast()).toBe('提现金额不可大于余额')
  await app.tap('全部提现')
  await app.tap('提现')
  await typePin(app)
  expect([app.toast(), fundOf(centre()), frozenOf(centre())]).toEqual(['申请提现成功！', 0, 12_802])
  await app.open('/pages/min/store-money/transfer', { store_id: 1 })
  expect(app.text()).toMatch(/提现中 : 128\.02.*，到账¥120\.34/)
  decide('storeWithdrawal', withdrawals()[0]!.id, '账号有误')
  await app.wait(500)
  expect([fundOf(centre()), frozenOf(centre())]).toEqual([12_802, 0])
  expect([app.text().includes('提现中 : 0.00'), app.text().includes('到账¥120.34')]).toEqual([true, false])
})

test.for([
  ['微信', '1'],
  ['支付宝', '2'],
] as const)('a withdrawal to %s goes there, less the tax that was quoted', async ([name, type]) => {
  const world = () => void Object.assign(memberById(3)!, { wx_openid: 'bound', alipay_account: ANCHOR })
  const app = await startApp(WITHDRAWAL, { store_id: 1 }, { as: ANCHOR, world })
  await app.tap('微信支付')
  await app.tap(name)
  await app.type('提现金额', '200')
  expect(app.text()).toMatch(/税费：¥12\.00 \/ 6%\s*实际到账金额：¥188\.00/)
  await app.tap('提现')
  await typePin(app)
  expect(app.requests('store_withdraw_alipay').map(({ fields }) => fields.type)).toEqual([type])
  await app.open('/pages/min/store-money/transfer', { store_id: 1 })
  expect(app.text()).toMatch(new RegExp(`提现到${name}.*?税费¥12\\.00，到账¥188\\.00\\s*-200\\.00`))
})

test.for([
  [withdrawFund, 30_000, undefined],
  [withdrawFund, 30_001, '门店余额不足'],
  [withdrawFund, 9999, '提现金额不能低于100.00元'],
  [moveToWallet, 30_000, undefined],
  [moveToWallet, 30_001, '门店余额不足'],
  [moveToWallet, -1, '金额输入错误'],
] as const)('of 300.00 in a fund, %o lets %i fen go: %s', async ([endpoint, amount, refusal]) => {
  await startApp()
  memberById(3)!.wx_openid = 'bound'
  leave(30_000)
  const sent = { store_id: 1, type: 1, amount, pay_password: '123456' }
  expect((await ask(3, endpoint, sent)).error_msg).toBe(refusal)
  expect(fundOf(centre())).toBe(refusal ? 30_000 : 0)
})
