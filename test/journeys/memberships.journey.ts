import { expect, test } from 'vitest'
import { COUNSELLOR, site } from './site'

const PURCHASE = '/pages/home/miravelMember/miravelMember'
const BUYER = '13800000212'

test("who buys Miravel through the counsellor's link raises her commission", async () => {
  const buyer = await site.open(`${PURCHASE}?&share_id=2`, { as: BUYER })
  for (const text of ['开通会员', '已阅', '立即下单', '微信支付', '立即付款', '确认支付']) await buyer.tap(text)
  await buyer.reaches('/pages/home/miravelMember/miravelMemberList')
  await buyer.sees('会员有效期至')
  expect(buyer.requests('/vipOrder')[0]?.fields.from_id).toBe('2')

  const counsellor = await site.open('/pages/home/miravelMember/commission', { as: COUNSELLOR })
  await counsellor.sees('59.00')
})

test('a swipe over the cards chooses the grade that is ordered', async () => {
  const phone = await site.open('/pages/vipinfo/index/index', { as: COUNSELLOR })
  await phone.sees('会员续费')
  await phone.swipe([60, 130], [300, 130])
  for (const text of ['升级会员', '已阅', '立即下单']) await phone.tap(text)
  await phone.sees('立即付款')
  expect(phone.requests('/addVipOrderV1')[0]?.fields).toMatchObject({ id: '21', is_up: '1' })
})
