import { expect, test } from 'vitest'
import { ANCHOR, CLIENT, COUNSELLOR, site } from './site'

test('a consultation booked in a hypnosis centre reaches its owner, with its share of the money', async () => {
  const owner = await site.open('/pages/min/studio/component/hypnosiscenter', { as: ANCHOR })
  for (const text of ['订单管理', '知远催眠中心']) await owner.tap(text)

  const client = await site.open('/pages/min/newPage/somnarazhongxin', { as: CLIENT })
  for (const text of ['知远催眠中心', '韩立言', '立即咨询', '即刻倾诉']) await client.tap(text)
  await client.page.getByRole('checkbox').tap()
  for (const text of ['立即下单', '微信支付', '立即付款', '确认支付']) await client.tap(text)
  await client.sees('支付成功')

  await owner.page.locator('.page.top article').first().getByText('已支付 未完成').tap()
  await owner.sees('林晓')
  for (const text of ['返回', '返回', '返回', '门店资金', '知远催眠中心']) await owner.tap(text)
  await owner.sees('今日 : 15.92')
})

test('a counsellor joins a listening group for free, once its owner agrees', async () => {
  const joining = await site.open('/pages/min/subordinate/subordinate', { as: ANCHOR })
  await joining.tap('未挂靠')
  await joining.page.locator('article', { hasText: '静听小组' }).getByText('挂靠', { exact: true }).tap()
  await joining.sees('申请成功')

  const owner = await site.open('/pages/min/studio/listengroupmerging', { as: COUNSELLOR })
  for (const text of ['倾听小组', '挂靠管理', '静听小组', '待处理']) await owner.tap(text)
  await owner.page.locator('article', { hasText: '陈知远' }).getByText('同意').tap()
  await owner.sees('成功')
  const visitor = await site.open('/pages/www_md/items?member_id=3600')
  await visitor.sees('陈知远')
  expect(joining.requests('/create_order')).toEqual([])
})
