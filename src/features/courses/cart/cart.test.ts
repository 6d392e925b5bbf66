import { memberById } from '@server/world/account/members'
import { cartOf, owns } from '@server/world/courses/studies'
import { type App, COUNSELLOR, startApp } from '@test/app'
import { typePin } from '@test/paying'
import { expect, test } from 'vitest'
import { cartSums } from './sums'

const HYPNOSIS = '选择催眠入门十二讲'
const TALKING = '选择亲密关系沟通课'

const open = () =>
  startApp('/pages/new_class/shopping_cart/shopping_cart', {}, { as: COUNSELLOR, world: () => cartOf(2).add(2).add(4).add(7) })
const total = (app: App) => /合计：¥?([\d.]+)/.exec(app.text())?.[1]

async function chooseCoupon(app: App) {
  await app.tap('去选券')
  await app.tap('成长课程券')
  await app.wait(1000)
}

test.for([
  [{ ticked: 19_900, grade: 2 }, 15_920],
  [{ ticked: 1999, grade: 1 }, 1800],
  [{ ticked: 990, coupon: 3000 }, 0],
] as const)('%o comes to %i', ([given, fen]) => {
  expect(cartSums(given)).toMatchObject({ total: fen, saved: given.ticked - fen })
})

test('a coupon keeps the ticks that it was chosen for, and a further tick drops it', async () => {
  const app = await open()
  await app.tap(HYPNOSIS)
  expect(app.requests('/calculatePrice').at(-1)?.fields.price).toBe('17910')
  await chooseCoupon(app)
  expect([total(app), app.text()]).toEqual(['149.10', expect.stringContaining('共优惠:49.90')])
  await app.tap(TALKING)
  expect(total(app)).toBe('285.20')
  await app.tap('结算')
  expect(app.requests('/create_order')[0]?.fields).toMatchObject({ projectids: '4,2', bargain_id: '0' })
})

test('what is shown is paid; the courses are owned and gone from the cart, and each teacher has a share', async () => {
  const app = await open()
  const earnings = () => memberById(3)!.amount + memberById(102)!.amount
  const before = earnings()
  memberById(2)!.coins = 30_000
  await app.tap(HYPNOSIS)
  await app.tap(TALKING)
  await chooseCoupon(app)
  await app.tap('优惠明细')
  expect(app.text()).toMatch(/课程总额328.00.*满200减10-10.00.*黄金会员9折优惠-32.80.*课程券优惠-30.00.*合计¥255.20/)
  await app.back()
  await app.tap('结算')
  await app.tap('Quarni币支付')
  await app.tap('立即付款')
  await typePin(app)
  expect([app.toast(), app.query()]).toEqual(['恭喜你，报课成功！', { order_info: '16' }])
  expect([memberById(2)!.coins, owns(2, 2), owns(2, 4), [...cartOf(2)]]).toEqual([30_000 - 25_520, true, true, [7]])
  expect(earnings() - before).toBe(10_838 + 7025)
})

test('a late answer about earlier ticks takes nothing off', async () => {
  const app = await open()
  let answerLate = (_: object) => {}
  app.reply('/calculatePrice', () => new Promise(resolve => (answerLate = resolve)))
  await app.tap('全选')
  const late = answerLate
  app.reply('/calculatePrice', 'normal')
  await app.tap(TALKING)
  late({ code: 1, price: 10, txt: '满200减10' })
  await app.wait()
  expect(total(app)).toBe('197.10')
})

test.for([
  [['删除'], 2],
  [['清空购物车', '确定'], 0],
] as const)('%j clears the ticks and leaves %i', async ([taps, left]) => {
  const app = await open()
  await app.tap('全选')
  for (const text of taps) await app.tap(text)
  expect([total(app), app.all('.course').length, app.find('结算').closest('button')?.disabled]).toEqual(['0.00', left, true])
})
