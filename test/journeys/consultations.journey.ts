import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, type Phone, site } from './site'
import { hears, withDevices } from './talking'

const profileOf = (id: number) => `/pages/new_counsel/consult/consult_details?member_id=${id}&tab_index=3`
const ORDERS = '/pages/min/order/index'

async function payByWeChat(client: Phone) {
  await client.page.getByRole('checkbox').tap()
  for (const text of ['立即下单', '微信支付', '立即付款', '确认支付']) await client.tap(text)
}

test("a counsellor's no reaches the client who waits, with the money", async () => {
  const counsellor = await site.open('/pages/min/shield/shield', { as: '13800000102' })
  const client = await site.open(profileOf(102), { as: CLIENT })
  await client.tap('立即咨询')
  await payByWeChat(client)
  await client.sees('请等待咨询师接单')
  await counsellor.sees('用户已发起咨询，是否接单')
  for (const text of ['取消', '确定']) await counsellor.tap(text)
  await client.sees('咨询师暂时无法接单，费用已原路退回。')
  await client.tap('确定')
  await client.reaches(ORDERS)
  expect(await client.page.locator('.page.top article').first().innerText()).toContain('已退款')
})

test('who has met late goes on after the hour, also after a reload', async () => {
  const open = (as: string, route: string) => site.open(route, { as, before: withDevices })
  const client = await open('13800000201', ORDERS)
  const counsellor = await open('13800000101', '/pages/min/order/saleOrder')
  for (const phone of [client, counsellor])
    await phone.page.locator('article', { hasText: '预约时间' }).getByText('咨询室').first().tap()
  for (const phone of [client, counsellor]) await expect.poll(() => hears(phone)).toBe(true)
  await client.page.reload()
  await client.tap('确定')
  await expect.poll(() => hears(client)).toBe(true)
})

test('with 自动接单 off, a renewal in the chat counts at once and takes nobody away', async () => {
  const { access_token } = await site.loginOf(COUNSELLOR)
  await site.post('/admin/api/User/SetAuto', { access_token, isauto: '2' })
  const counsellor = await site.open('/TUIKit/TUI-Chat/chat?conversationID=C2C1', { as: COUNSELLOR })
  const client = await site.open('/TUIKit/TUI-Chat/chat?conversationID=C2C2', { as: CLIENT })
  await client.tap('消息')
  await client.page.getByText('余3分钟').tap()
  await client.tap('确定')
  await client.tap('立即续费')
  expect(await client.text()).not.toContain('手动确认接单')
  await payByWeChat(client)
  await client.sees('已续费，将自动接续')
  await counsellor.reaches('/TUIKit/TUI-Chat/chat')
  const orders = await site.open(ORDERS, { beside: client })
  expect(await orders.page.locator('article').first().innerText()).toContain('未使用')
})
