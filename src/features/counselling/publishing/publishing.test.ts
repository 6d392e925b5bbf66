import { memberById } from '@server/world/account/members'
import { packagesOf, priceToday, readingOffers, serviceById, servicesOf } from '@server/world/counselling/counsellors'
import { Def, grantCoupon } from '@server/world/money/coupons'
import { depositsOf } from '@server/world/money/deposits'
import { ANCHOR, type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { fillAsTold, pick } from '@test/forms'
import { typePin } from '@test/paying'
import { expect, test } from 'vitest'
import { storeCouponChoice } from '@/features/money/coupons/choice'
import { publishPackage, publishReading, publishService } from './api'
import { DEPOSIT_PAGE } from './gate'

const FORM = '/pages/new_counsel/release/index'
const TITLE = '请输入咨询标题(最多30字)...'

async function openForm(query: object, as = COUNSELLOR, world?: () => void) {
  const app = await startApp('/pages/home/search/search', {}, { as, world })
  await app.open(FORM, query)
  await app.wait(500)
  return app
}

const sent = (app: App, path: string) => app.requests(path).map(one => one.fields)

test('without a deposit the form gives way to the deposit page', async () => {
  const app = await openForm({ types: 1 }, COUNSELLOR, () => void (depositsOf(memberById(2)!)[1] = 0))
  expect(app.text()).toContain('为了用户的权益请先交纳咨询保证金')
  expect(await publishService({ title: '试试', price: 100, c_class_id: 1 })).toMatchObject({ msg: '请先交纳咨询保证金' })
  await app.tap('确定')
  expect([app.routes().slice(1), app.query()]).toEqual([[DEPOSIT_PAGE], { type: '1' }])
})

test('who is no counsellor is asked for the certification, and for no deposit', async () => {
  const app = await openForm({ types: 1 }, CLIENT)
  expect(app.text()).not.toContain('保证金')
  expect(await publishService({ title: '试试', price: 100, c_class_id: 1 })).toMatchObject({ msg: '请先完成咨询师认证' })
  await app.tap('去认证')
  expect(app.routes().slice(1)).toEqual(['/pages/min/authentication/my_authentication'])
})

test('a service is checked in order, published once, and enters the discount zone', async () => {
  const app = await openForm({ types: 1 })
  await app.tap('优惠')
  await app.type('请填写价格', '5')
  await app.tap('优惠结束时间')
  expect(app.toast()).toBe('请先选择开始时间')
  await fillAsTold(app, '确认发布', [
    ['请先同意协议', () => app.tap('已阅')],
    ['标题不能为空！', () => app.type(TITLE, '夜里聊聊')],
    ['请先选择咨询分类！', () => app.tap('亲子教育')],
    ['请输入价格', () => app.type('请输入价格', '19.99')],
    ['请选择优惠开始时间', () => pick(app, '优惠开始时间', '确认')],
    ['请选择优惠结束时间', () => pick(app, '优惠结束时间', '确认').then(() => pick(app, '优惠开始时间', '确认'))],
    ['请选择优惠结束时间', () => pick(app, '优惠结束时间', '确认').then(() => pick(app, '时长', '35分钟'))],
  ])
  await app.tap('折扣')
  await app.type('请填写折扣', '20')
  expect(app.text()).toContain('优惠后买家支付 ¥4.00')
  await app.tap('优惠')
  await app.type('请填写价格', '5')
  expect(app.text()).toContain('优惠后买家支付 ¥5.00')
  await app.tap('确认发布')
  expect(sent(app, '/Subscribe/add_subscribe')).toMatchObject([
    { price: '1999', c_class_id: '3', hover_type: '2', is_coupon: '2', coupon_scale: '5', coupon_etime: '2026-03-07' },
  ])
  const service = servicesOf(2).at(-1)!
  expect([app.toast(), service.title, service.minutes, priceToday(service)]).toEqual(['发布成功', '夜里聊聊', 35, 500])
  await app.wait(1900)
  expect(app.route()).toBe(FORM)
  await app.wait(200)
  expect(app.route()).not.toBe(FORM)
})

test('an edit starts from the record and changes only what was changed', async () => {
  const app = await startApp(
    FORM,
    { types: 1, id: 1002, open_id: 1 },
    {
      as: COUNSELLOR,
      world: () => (serviceById(1002)!.discount = { kind: 2, scale: 500, from: '2026-03-01', until: '2026-04-01' }),
    },
  )
  const before = structuredClone(serviceById(1002)!)
  expect(app.text()).toContain('修改咨询')
  expect(app.find('请填写价格')).toHaveProperty('value', '5')
  await app.type('请输入价格', '99')
  for (const text of ['已阅', '确认发布']) await app.tap(text)
  expect(serviceById(1002)).toEqual({ ...before, price: 9900 })
})

test('labels bound the classes, and one bought with a coupon makes room', async () => {
  const app = await openForm({ types: 1 })
  const coins = memberById(2)!.coins
  for (const text of ['职场发展', '情绪压力']) await app.tap(text)
  expect(app.all('.labels li b').map(label => label.textContent)).toEqual(['职场发展', '情绪压力', '标签3'])
  for (const text of ['人际关系', '个人成长']) await app.tap(text)
  expect(app.toast()).toBe('标签已达到上线')

  await app.tap('新增标签')
  await app.type('月数', '12')
  const coupon = grantCoupon(memberById(2)!, Def.welcome)
  storeCouponChoice(coupon.definition.value, coupon.id)
  await app.open('/pages/home/search/search')
  await app.back()
  await app.wait(500)
  for (const text of ['已阅', '立即下单']) await app.tap(text)
  await typePin(app)
  await app.wait(1000)
  await app.tap('个人成长')
  expect([app.all('.labels li b')[3]?.textContent, coupon.used]).toEqual(['个人成长', true])
  expect(coins - memberById(2)!.coins).toBe(12_000 - coupon.definition.value * 100)
})

test('a package is checked in order and counts an hour for each consultation', async () => {
  const app = await openForm({ types: 2 })
  await fillAsTold(app, '发布', [
    ['请先同意协议', () => app.tap('已阅')],
    ['套餐标题不能为空', () => app.type('请输入套餐标题(最多30字)...', '三次陪伴')],
    ['套餐价格不能为空', () => app.type('请输入价格', '0')],
    ['套餐分类不能为空', () => pick(app, '套餐分类')],
    ['请选择次数', () => pick(app, '次数')],
    ['套餐介绍不能为空', () => app.type('请输入套餐介绍', '每周一次')],
  ])
  expect(sent(app, '/Package/package_add')).toMatchObject([{ ready_second: '10800', class_name: '情绪压力', coupon_stime: '' }])
  expect(packagesOf(2).at(-1)).toMatchObject({ title: '三次陪伴', sessions: 3, price: 0 })
  expect(app.find('发布')).toHaveProperty('disabled', true)
})

test("a reading's price is shown and sent in CNY", async () => {
  const app = await openForm({ types: 5, open_id: 2, infos: { id: 3001, title: '连麦解惑', price: 350 } })
  for (const text of ['已阅', '确认发布']) await app.tap(text)
  expect(app.text()).toContain('修改套餐')
  expect([sent(app, '/Tarot/addDisabuse')[0]!.price, readingOffers()[0]!.price, app.toast()]).toEqual(['3.5', 350, undefined])
})

test("nobody reads or changes another counsellor's offers", async () => {
  const app = await openForm({ types: 1, id: 1002, open_id: 1 }, ANCHOR)
  expect([app.toast(), app.text().includes('确认发布')]).toEqual(['错误咨询不存在', false])
  const offer = { title: '改了', price: 1 }
  const answers = await Promise.all([
    publishService({ ...offer, id: 1002, c_class_id: 1 }),
    publishPackage({ ...offer, id: 2001, class_id: 1, ready_second: 10_800 }),
    publishReading({ ...offer, id: 3001 }),
  ])
  expect(answers.map(answer => answer.msg)).toEqual(Array(3).fill('只能修改自己发布的内容'))
})
