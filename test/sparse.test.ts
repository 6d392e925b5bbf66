import { expect, test } from 'vitest'
import { ANCHOR, CLIENT, startApp } from './app'

test.for([
  [CLIENT, '/pages/min/qy/qy', { member_id: 3, istype: 2 }, '¥', '确认协议并开通'],
  [CLIENT, '/pages/home/bannerDetail/bannerActive/submitPay', { id: 1 }, '报名费', '提交信息'],
  [ANCHOR, '/pages/Advertisingplacement/Addadvertisement/Addadvertisement', {}, '总支付金额', '立即支付'],
  [CLIENT, '/pages/min/order/order_detail', { infos: { id: 306, sn: 'Q2026000306' }, type: 1 }, '订单金额'],
  [CLIENT, '/pages/min/my/enshrine-new', {}, '价格'],
  [CLIENT, '/pages/min/Du/online_healing_camp/online_healing_camp', { open_id: 1 }, '课程介绍'],
  [CLIENT, '/pages/www_md/items', { member_id: 3600 }, '小组介绍'],
] as const)('%s: %s with %o says "%s" only where it is known', async ([as, route, query, label, buys]) => {
  expect((await startApp(route, query, { as })).text()).toContain(label)
  const app = await startApp(route, query, { as, mood: 'sparse' })
  expect(app.text()).not.toContain(label)
  if (buys) expect(app.all('button:disabled').map(button => button.textContent?.trim())).toContain(buys)
})
