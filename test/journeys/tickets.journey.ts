import { expect, test } from 'vitest'
import { ANCHOR, CLIENT, site } from './site'

test('a ticket for a morning meeting goes from one phone to another', async () => {
  const anchor = await site.open('/pages/min/chenh/chenh', {
    as: ANCHOR,
    before: page => page.context().grantPermissions(['clipboard-read', 'clipboard-write']),
  })
  await anchor.tap('发送门票')
  await anchor.tap('晨会列表')
  await anchor.tap('创建晨会')
  await anchor.type('晨会标题', '周一晨会')
  await anchor.type('晨会价格', '12')
  for (const text of ['开播时间', '确认']) await anchor.tap(text)
  await anchor.tap('创建晨会', 1)
  await anchor.sees('¥12')

  await anchor.tap('返回')
  await anchor.tap('发放')
  await anchor.type('主播昵称或直播标题', '晨会')
  await anchor.tap('搜索')
  await anchor.page.getByLabel('选择预约').selectOption({ label: '【陈知远】周一晨会' })
  for (const text of ['分享', '微信好友']) await anchor.tap(text)
  const link = await anchor.page.evaluate(() => navigator.clipboard.readText())
  expect([...new URLSearchParams(link.split('?')[1]).keys()]).toEqual(['from_member_id', 'ziliaoid', 'evu_id'])

  const client = await site.open(link.split('#')[1], { as: CLIENT })
  await client.tap('领取')
  await client.sees('领取成功')
  await client.reaches('/pages/min/chenh/chenh')

  await anchor.tap('直播门票 · 学员回馈')
  await anchor.sees('领取人：林晓')
  await anchor.tap('返回')
  await anchor.sees('20张 剩余：14')
})
