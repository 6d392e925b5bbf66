import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, site } from './site'

test('a course that its owner has put into a shop and shared is bought there, and found among the sales', async () => {
  const owner = await site.open('/pages/min/make/make', {
    as: COUNSELLOR,
    before: page => page.context().grantPermissions(['clipboard-read', 'clipboard-write']),
  })
  await owner.tap('课程')
  await owner.tap('添加课程')
  await owner.tap('添加', 0)
  await owner.sees('添加成功')
  await owner.tap('返回')
  await owner.tap('分享')
  await owner.tap('微信好友')
  const link = await owner.page.evaluate(() => navigator.clipboard.readText())

  const client = await site.open(link.split('#')[1], { as: CLIENT })
  await client.tap('课程')
  expect(await client.find('移除').count()).toBe(0)
  for (const text of ['催眠入门十二讲', '立即购买', '已阅', '立即下单', '立即付款', '确认支付']) await client.tap(text)
  await client.reaches('/pages/min/order/index')
  expect(client.requests('/Project/create_order')[0]?.fields.small_shop_id).toBe('2')

  await owner.tap('我的客户')
  await owner.tap('林晓')
  await owner.sees('购买课程')
  await owner.tap('返回')
  await owner.tap('返回')
  await owner.tap('销售订单')
  await owner.sees('+19.90')
})
