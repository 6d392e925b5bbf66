import { expect, test } from 'vitest'
import { CLIENT, site } from './site'

/** A counsellor who accepts orders by hand. */
const BY_HAND = { id: 102, mobile: '13800000102' }

test("a paid instant order opens the question on the counsellor's phone, who takes it", async () => {
  const counsellor = await site.open('/pages/min/Store-management/y-time?page=1', { as: BY_HAND.mobile })
  const client = await site.open(`/pages/new_counsel/consult/consult_details?member_id=${BY_HAND.id}&tab_index=3`, { as: CLIENT })
  await client.tap('立即咨询')
  await client.page.getByRole('checkbox').tap()
  await client.tap('立即下单')
  await client.tap('微信支付')
  await client.tap('立即付款')
  await client.tap('确认支付')
  await client.sees('请等待咨询师接单')

  await counsellor.sees('用户已发起咨询，是否接单')
  await counsellor.tap('确认')
  await counsellor.reaches('/pages/home/index')
  await client.sees('咨询师已接单')
  const [accepted] = counsellor.requests('/accept_suborder')
  expect(accepted?.fields.sn).toBe(client.requests('/orderRemind')[0]?.fields.sn)
  const again = await site.post('/rest/2.0/suborder/suborder/accept_suborder', { ...accepted?.fields, call_id: '' })
  expect(again.error_msg).toContain('订单状态已变化')
})

test("the client books the counsellor's first hour from the profile, and the coins are enough", async () => {
  const client = await site.open('/pages/new_counsel/consult/consult_details?member_id=2&tab_index=3', { as: CLIENT })
  await client.page.locator('.offer', { hasText: '初次咨询' }).getByText('立即咨询').tap()
  await client.tap('预约倾诉')
  await client.page.getByRole('checkbox').tap()
  await client.tap('预约时间')
  await client.reaches('/pages/counsel/releaseCounsel/time')
  await client.page.locator('.page.top .days').getByRole('tab').last().tap()
  for (const text of ['20:00-21:00', '去支付', 'Quarni币支付', '立即付款']) await client.tap(text)
  for (const digit of '123456') await client.page.locator('.popup').getByRole('button', { name: digit, exact: true }).tap()
  await client.sees('20:00-21:00 准时出席')
})
