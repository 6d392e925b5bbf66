import { SOLD_OUTSIDE } from '@server/world/live/shelves'
import { CLIENT, startApp } from '@test/app'
import { phone } from '@test/phone'
import { expect, test } from 'vitest'
import type { ShareData } from '@/features/kit/sharing/share'
import { prase, readJson } from '@/platform/routes'

const PAGE = '/pages/live_broadcast/pc_livePlayer/order_settlement'

test('a code is saved, and whoever gets the page passed on pays the same sharer', async () => {
  const app = await startApp(PAGE, { share_id: 3, ...SOLD_OUTSIDE }, { as: CLIENT })
  await app.tap('保存二维码 微信支付')
  expect([app.toast(), phone.saved.length]).toEqual(['保存成功', 1])
  app.reply('/local/alipay-code.svg', 'offline')
  await app.tap('保存二维码 支付宝支付')
  expect([app.toast(), phone.saved.length]).toEqual(['保存失败，请稍后重试', 1])

  await app.tap('分享')
  await app.tap('Quarnivox')
  const card = readJson<ShareData>(app.query()?.share_data)!
  expect([card.title, prase(card.href!)]).toEqual(['助眠香薰礼盒', `${PAGE}?share_id=3&type=6&id=${SOLD_OUTSIDE.id}`])
})

test.for([
  [{ share_id: 0 }, 3, ''],
  [{ share_id: 1 }, 0, '分享人暂不支持收款'],
])('%j gives %i codes %s', async ([query, codes, told]) => {
  const app = await startApp(PAGE, query as object, { as: CLIENT })
  expect(app.all('.cards img')).toHaveLength(codes as number)
  expect(app.text()).toContain(told)
  expect(app.requests('getShopCarInfo')).toEqual([])
})
