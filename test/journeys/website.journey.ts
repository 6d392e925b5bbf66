import { expect, test } from 'vitest'
import { CLIENT, site } from './site'

test('a course is bought at a desk on Alipay’s page, and stands in the app', async () => {
  const desk = await site.open('/website/index/index?istype=9')
  await desk.page.setViewportSize({ width: 1280, height: 800 })
  await desk.type('请输入手机号', CLIENT)
  await desk.type('请输入密码', 'quarni123')
  await desk.page.locator('form .btn').tap()
  await desk.sees('学员故事')
  const beside = await site.open('/website/index/index', { beside: desk })
  await beside.sees('未登录')
  await beside.page.close()

  for (const text of ['课程', '情绪急救入门', '立即购买']) await desk.tap(text)
  const code = desk.page.getByAltText('微信支付二维码')
  await code.waitFor()
  expect(await code.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
  await desk.find('支付宝支付').tap()
  await desk.page.getByText('确认支付').tap()
  await desk.sees('您已完成《情绪急救入门》课程的支付')
  expect(await desk.text()).not.toContain('未登录')

  const app = await site.open('/pages/min/Organizer/order_m/order_m', { as: CLIENT })
  await app.sees('情绪急救入门')
})
