import { memberById } from '@server/world/account/members'
import { voucherById } from '@server/world/live/vouchers'
import { couponsOf, Def } from '@server/world/money/coupons'
import type { App, Start } from '@test/app'
import { groupOf } from '@test/live'
import { inOwnRoom, inSellingRoom, payWithCoins } from '@test/shopping'
import { expect, test, vi } from 'vitest'
import { PLAYER } from '@/features/live/room/hosts'
import { device } from '@/platform/device'

const [FREE, SOLD] = [3, 4]

const sent = (app: App, path: string) => app.requests(path).map(request => request.fields)
const popup = (app: App) => app.all('[role=dialog]')[0]?.textContent.replace(/\s+/g, '')
const newest = (memberId: number) => couponsOf(memberById(memberId)!)[0]?.definition

async function offers(o?: Start) {
  const app = await inSellingRoom(o)
  await app.tap('优惠券')
  return app
}

test('a free coupon is claimed once', async () => {
  const app = await offers()
  await app.tap('立即领取')
  expect([popup(app), newest(1)]).toEqual(['温馨提示10元晚安关怀券已放入您的券包确定', Def.goodNight])
  await app.tap('确定')
  await app.wait(1100)
  await app.tap('优惠券')
  await app.tap('已领取')
  expect([app.toast(), sent(app, '/getCoupon').length]).toEqual(['已领取', 1])
})

test("a voucher's card shows its value and copies its code; a purchase afterwards shows no value", async () => {
  const copy = vi.spyOn(device, 'copy').mockResolvedValueOnce(false).mockResolvedValue(true)
  const app = await offers({ world: () => (voucherById(FREE)!.definition = Def.voucher) })
  await app.tap('立即领取')
  await app.tap('复制券信息')
  expect([app.toast(), popup(app)]).toEqual(['复制失败', expect.stringContaining('抢券成功200元代金券等你使用！')])
  await app.tap('复制券信息')
  expect([app.toast(), popup(app)]).toEqual(['复制成功', `温馨提示${copy.mock.lastCall![0]}确定`])
  expect(popup(app)).toMatch(/编码：DJ\d+/)

  await app.tap('确定')
  await app.wait(1100)
  for (const control of ['优惠券', '立即购买']) await app.tap(control)
  await payWithCoins(app)
  await app.wait(600)
  expect(popup(app)).toContain('购买成功代金券等你使用！')
})

test('each row is bought in its own mode, and a gift goes to its receiver', async () => {
  const app = await offers({ world: () => (voucherById(FREE)!.fen = 500) })
  await app.tap('赠送', 1)
  await app.tap('立即购买', 0)
  await app.back()
  await app.wait(1100)
  await app.tap('立即购买', 1)
  for (const mobile of ['138', '13800000002']) {
    await app.wait(1100)
    await app.type('请输入手机号', mobile)
    await app.tap('确定')
  }
  await payWithCoins(app)
  await app.wait(600)
  expect(popup(app)).toContain('已放入对方的券包')
  expect(sent(app, '/CouponOrder')).toMatchObject([
    { coupon_id: '3', buy_type: '1', from_id: '3' },
    { coupon_id: '4', buy_type: '2', seek_mobile: '138' },
    { coupon_id: '4', buy_type: '2', seek_mobile: '13800000002' },
  ])
  expect([newest(2), newest(1), voucherById(SOLD)!.stock]).toEqual([Def.voucher, Def.welcome, 29])
})

test('what is gone leaves the list, which closes with its last card', async () => {
  const app = await offers()
  for (const [id, button] of [
    [FREE, '立即领取'],
    [SOLD, '立即购买'],
  ] as const) {
    voucherById(id)!.stock = 0
    await app.wait(1100)
    await app.tap(button)
    expect([app.toast(), app.text().includes(button)]).toEqual(['来晚了，这张券已经领完了', false])
  }
  expect([popup(app), app.text().includes('优惠券')]).toEqual([undefined, false])
})

test('the anchor issues a voucher to the room, once for a double tap', async () => {
  const app = await inOwnRoom()
  await app.tap('开始视频直播')
  await app.wait(1100)
  const viewer = await groupOf(1, 3, PLAYER)
  const heard = vi.fn()
  viewer.hear('coupons', heard)
  viewer.listen()
  await viewer.join()
  viewer.openGate()
  await app.tap('代金券')
  await app.tap('发放代金券', 1)
  await app.tap('发放代金券', 1)
  expect([app.toast(), sent(app, '/GiveVouchers'), heard.mock.calls]).toMatchObject([
    '发放成功',
    [{ coupo_id: '2', num: '0' }],
    [[{ card: { id: 2, max_price: 50 } }]],
  ])
})
