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
  const [accepted] = counsellor.requests('/accept_suborder')
  expect(accepted?.fields.sn).toBe(client.requests('/orderRemind')[0]?.fields.sn)
  const again = await site.post('/rest/2.0/suborder/suborder/accept_suborder', accepted?.fields)
  expect(again.error_msg).toContain('订单状态已变化')
})
