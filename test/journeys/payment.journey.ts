import { expect, test } from 'vitest'
import { ANCHOR, CLIENT, FACE_CHECK_DUE, type Phone, site } from './site'

const PAY = '/Coupons/pay'

async function taps(phone: Phone, texts: Iterable<string>) {
  for (const text of texts) await phone.tap(text)
}

/** An order of 19.90, with the payment box open. */
async function order(as: string) {
  const phone = await site.open('/pages/min/roll_package/hud', { as })
  await taps(phone, ['购买', '已阅', '立即下单'])
  return phone
}

test('the pay call carries three fields and no referrer, and the payment app pays', async () => {
  const phone = await order(CLIENT)
  const call = phone.page.waitForRequest(request => request.url().includes(PAY))
  await taps(phone, ['立即付款', '确认支付'])
  await phone.sees('支付成功')
  expect(phone.requests(PAY)).toMatchObject([{ method: 'GET', fields: { pay_type: '1' } }])
  expect(Object.keys(phone.requests(PAY)[0]!.fields)).toEqual(['access_token', 'sn', 'pay_type'])
  expect(await (await call).headerValue('referer')).toBeNull()
})

test('an empty purse is topped up, the keypad pays the order, and the wallet shows both', async () => {
  const phone = await order(FACE_CHECK_DUE)
  await taps(phone, ['Quarni币支付', '充值并支付', '确认支付'])
  await taps(phone, '123456')
  await phone.sees('支付成功')

  const wallet = await site.open('/pages/min/my/myWallet', { beside: phone })
  expect(await wallet.text()).toMatch(/Quarni币\s*¥0\.00.*-19\.90.*\+19\.90/s)
})

test('a payment that a reload cuts off is told before the next order, and charges once', async () => {
  const phone = await order(CLIENT)
  await phone.page.route(`**${PAY}?*`, async route => {
    await route.fetch()
    await phone.page.reload()
  })
  await taps(phone, ['Quarni币支付', '立即付款', ...'12345'])
  await Promise.all([phone.page.waitForEvent('load'), phone.find('6').tap()])

  await taps(phone, ['购买', '已阅', '立即下单'])
  await phone.sees('上一笔订单已支付成功')
  expect(phone.requests('/Coupons/create')).toHaveLength(1)
})

test('a line that drops right after the payment leaves nobody on the price list', async () => {
  const [client, student] = await Promise.all([
    site.open('/pages/new_counsel/consult/consult_details?member_id=2&tab_index=3', { as: CLIENT }),
    site.open('/pages/course/courseDetail/index?open_id=4', { as: ANCHOR }),
  ])
  await client.page.locator('.offer', { hasText: '先聊一小时' }).getByText('立即咨询').tap()
  await client.tap('即刻倾诉')
  await student.tap('立即购买')
  await Promise.all(
    [client, student].map(async phone => {
      await taps(phone, ['已阅', '立即下单', 'Quarni币支付', '立即付款', ...'12345'])
      await phone.find('6').last().tap()
      await phone.sees('支付成功')
      await phone.page.context().setOffline(true)
      await phone.sees('正在等待网络')
      await phone.page.context().setOffline(false)
    }),
  )
  await client.sees('下单成功，已通知咨询师')
  await student.sees('恭喜您获得')
  expect(await student.find('立即购买').count()).toBe(0)
})
