import { decide } from '@server/reviews'
import { memberById } from '@server/world/account/members'
import { courseById } from '@server/world/courses/courses'
import { courseRow } from '@server/world/courses/rows'
import { orders, settle } from '@server/world/orders/orders'
import { adverts } from '@server/world/promotion/adverts'
import { ANCHOR, startApp } from '@test/app'
import { ask } from '@test/asking'
import { sentTwice } from '@test/network'
import { typePin } from '@test/paying'
import { expect, test } from 'vitest'
import { courseDetail } from '@/features/courses/coursePage/api'
import { ownOrder } from '@/features/courses/purchase/api'
import { PayType } from '@/features/money/payment/payTypes'
import { advertPrice, editAdvert, myAdverts, withdrawAdvert } from './api'

const LIST = '/pages/Advertisingplacement/Advertisingplacement'
const FORM = '/pages/Advertisingplacement/Addadvertisement/Addadvertisement'

test('an advert is bought, reviewed, and counted while it runs', async () => {
  const app = await startApp(LIST, {}, { as: ANCHOR })
  await app.tap('添加推广')
  await app.tap('立即支付')
  expect(app.toast()).toBe('请输入推广描述')
  await app.type('请输入推广描述', '来听第一节')
  await app.wait(900)
  await app.tap('立即支付')
  expect(app.toast()).toBe('请上传宣传图片')
  await app.tap('位置3')
  expect(app.text()).not.toContain('宣传图')
  await app.tap('选择课程')
  await app.tap('停止反刍思维')
  await app.tap('增加数量')
  expect(app.text()).toMatch(/购买数量.*总支付金额¥30.00/)
  await app.wait(900)
  await app.tap('立即支付')
  await typePin(app)
  await app.wait(500)
  expect([app.route(), memberById(3)!.coins, app.text()]).toEqual([LIST, 86_000 - 3000, expect.stringContaining('来听第一节')])

  const [advert] = adverts()
  expect(courseRow(courseById(26)!).tuiguang).toBe(0)
  decide('advert', advert!.id)
  expect(courseRow(courseById(26)!).tuiguang).toBe(advert!.id)
  await ask(1, courseDetail, { project_id: 26, tuiguang: advert!.id })
  expect(advert!.hits).toBe(1)
  for (const tuiguang of [advert!.id, 0]) {
    const { response_data } = await ask(tuiguang ? 1 : 2, ownOrder, { project_id: 26, tuiguang })
    settle(orders().get(response_data!.sn)!, PayType.coins)
  }
  expect((await ask(3, myAdverts, { status: 3 })).list![0]).toMatchObject({ info: '来听第一节', sales: 1 })
})

test('a pause stops the time, and a withdrawn advert can be changed but for its amount', async () => {
  const app = await startApp(LIST, {}, { as: ANCHOR })
  await app.tap('下架')
  expect([app.toast(), app.text()]).toEqual(['操作成功', expect.stringContaining('暂停中')])
  await app.tap('审核中')
  app.reply('revoke', sentTwice(withdrawAdvert))
  await app.tap('撤回')
  expect(app.toast()).toBe('操作成功')
  await app.wait(700)
  await app.tap('待提交')
  await app.tap('修改并提交')
  await app.tap('增加数量')
  expect(app.toast()).toBe('不可编辑！')
  await app.type('推广描述', '换一句话')
  app.reply('ProjectPromotion/edit', sentTwice(editAdvert))
  await app.tap('提交')
  expect(app.toast()).toBe('修改完成')
  expect(adverts().find(({ info }) => info === '换一句话')).toMatchObject({ state: 'waiting', num: 2 })
  await app.wait(800)
  expect(app.text()).toMatch(/换一句话\s*推荐位\s*审核中/)
})

test('asked directly, the server raises no amount that is paid for, and changes no advert of others', async () => {
  await startApp()
  const draft = (await ask(3, myAdverts, { status: 4 })).list![0]!
  expect(await ask(3, editAdvert, { ...draft, num: 300 })).toMatchObject({ code: 0, msg: '推广方式和数量不可修改' })
  expect(await ask(3, advertPrice, { area: 1, type: 2, num: 90_001 })).toMatchObject({ code: 0, msg: '购买数量须在1到90000之间' })
  expect(await ask(2, editAdvert, draft)).toMatchObject({ code: 0, msg: '推广不存在' })
})

test('only the price of the current choice is shown', async () => {
  const app = await startApp(FORM, {}, { as: ANCHOR })
  app.reply('getPrice', () => new Promise(done => setTimeout(done, 1000, { code: 1, price: 99_900 })))
  await app.tap('增加数量')
  expect(app.text()).not.toContain('¥10.00')
  app.reply('getPrice', 'normal')
  await app.tap('增加数量')
  await app.wait(1500)
  expect(app.text()).toContain('总支付金额¥30.00')
})

test('an area or amount whose answer was lost names no price, and a second tap asks again', async () => {
  const app = await startApp(FORM, {}, { as: ANCHOR })
  for (const [control, lost] of [
    ['位置3', 'typeList'],
    ['位置2', 'getPrice'],
    ['增加数量', 'getPrice'],
  ] as const) {
    app.reply(lost, 'offline')
    await app.tap(control)
    expect(app.text()).not.toContain('总支付金额')
    app.reply(lost, 'normal')
    await app.tap(control)
    expect(app.text()).toMatch(/总支付金额¥\d/)
  }
})
