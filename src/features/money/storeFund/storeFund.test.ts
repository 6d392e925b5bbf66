import { decide } from '@server/reviews'
import { memberById } from '@server/world/account/members'
import { callOff } from '@server/world/counselling/consultationLife'
import { paymentOf, placeConsultation } from '@server/world/counselling/consultations'
import { bills } from '@server/world/money/wallet'
import { settle } from '@server/world/orders/orders'
import { frozenOf, fundOf, payouts, takeOut } from '@server/world/stores/funds'
import { storeById } from '@server/world/stores/stores'
import { expect, test } from 'vitest'
import { ask } from '@test/asking'
import { ANCHOR, CLIENT, startApp } from '@test/app'
import { typePin } from '@test/paying'
import { PayType } from '@/features/money/payment/payTypes'
import { PayoutChannel, withdrawFund } from './api'

const FUND = '/pages/min/store-money/store-money'
const OUT = '/pages/min/store-money/zhuanchu'
const WITHDRAWAL = '/pages/min/store-money/tixian'
const centre = () => storeById(1)!

/** Leaves so many fen in the fund. */
const leave = (fen: number) => void takeOut(centre(), fundOf(centre()) - fen, PayoutChannel.wallet)

test('an order in the centre brings its share, and a refund takes it back', async () => {
  await startApp()
  const before = fundOf(centre())
  const order = placeConsultation({ clientId: 1, serviceId: 1001, storeId: 1, listPrice: 20_000 })
  const unpaid = fundOf(centre())
  settle(paymentOf(order), PayType.coins)
  const paid = fundOf(centre())
  callOff(order)
  expect([unpaid, paid, fundOf(centre())].map(fen => fen - before)).toEqual([0, 2000, 0])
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

test('more than the fund holds becomes what it holds', async () => {
  const app = await startApp(OUT, { store_id: 1 }, { as: ANCHOR, world: () => leave(1230) })
  await app.type('转出到钱包', '80')
  app.all('input')[0]!.dispatchEvent(new Event('blur'))
  await app.wait()
  expect([app.toast(), app.all('input').map(input => (input as HTMLInputElement).value)]).toEqual([
    '当前余额不足，最多12.3元',
    ['12.3'],
  ])
})

test('without a bound account a withdrawal leads to the binding', async () => {
  const app = await startApp(WITHDRAWAL, { store_id: 1 }, { as: ANCHOR })
  await app.tap('提现')
  expect(app.text()).toContain('未绑定微信号，请先绑定')
  await app.tap('确定')
  expect([app.route(), app.query()]).toEqual(['/pages/min/my/authentication', { bind_type: '3' }])
})

test('a withdrawal waits for the platform, which may send it back', async () => {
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
  decide('storeWithdrawal', payouts()[0]!.id, '账号有误')
  expect([fundOf(centre()), frozenOf(centre())]).toEqual([12_802, 0])
  const small = { store_id: 1, type: 1, amount: 9999, pay_password: '123456' }
  expect((await ask(3, withdrawFund, small)).error_msg).toBe('提现金额不能低于100.00元')
})
