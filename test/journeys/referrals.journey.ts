import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, site } from './site'

test('somebody registers through a member’s link and buys a course: both stand on the member’s pages', async () => {
  const newcomer = await site.open('/pages/login/register?from_member_id=2', { stored: { confirm_agreement: 1 } })
  await newcomer.type('请输入昵称(点击骰子随机生成)', '小满')
  await newcomer.type('请输入手机号', '13900003333')
  await newcomer.type('请输入验证码', '888888')
  await Promise.all([
    newcomer.page.waitForResponse(/user\/register/),
    newcomer.page.getByRole('button', { name: '注册', exact: true }).tap(),
  ])
  const buyer = await site.open('/pages/course/courseDetail/index?open_id=10&project_type=2', { as: '13900003333' })
  for (const text of ['立即购买', '已阅', '立即下单', '微信支付', '立即付款', '确认支付']) await buyer.tap(text)
  await buyer.sees('支付成功')

  const member = await site.open('/pages/min/invited', { as: COUNSELLOR })
  await member.tap('查看', 0)
  await member.sees('小满')
  const [table] = await Promise.all([member.page.waitForEvent('download'), member.tap('导出')])
  expect(table.suggestedFilename()).toBe('我的推广.csv')
  await member.tap('返回')
  await member.tap('查看', 1)
  await member.sees('购买人：小满')
})

test('a material is shared into a chat, and its task is done', async () => {
  const client = await site.open('/pages/min/poster/database/database', { as: CLIENT })
  await client.tap('七天安睡计划')
  for (const text of ['去分享', 'Quarnivox', '苏静宜']) await client.tap(text)
  await client.sees('(1/1)')
  await client.tap('免费领取')
  await client.reaches('/pages/min/poster/database/my_database')
})
