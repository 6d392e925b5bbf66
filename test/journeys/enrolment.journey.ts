import { expect, test } from 'vitest'
import { ANCHOR, CLIENT, site } from './site'

test("a class is enrolled in, shows its way in, and its sponsor's notice reaches the student", async () => {
  const [student, sponsor] = await Promise.all([
    site.open('/pages/min/Organizer/item?id=303', { as: CLIENT }),
    site.open('/pages/min/Organizer/push_message?id=303', { as: ANCHOR }),
  ])
  for (const text of ['立即报课', '已阅', '立即下单']) await student.tap(text)
  await student.sees('恭喜你，报课成功！')
  await student.tap('确定')
  await student.reaches('/pages/min/Organizer/order_m/order_m')
  await student.tap('父母成长沙龙')
  const code = student.page.getByAltText('入场二维码')
  await code.scrollIntoViewIfNeeded()
  expect(await code.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)

  await sponsor.type('请输入通知内容', '周六九点半见')
  await sponsor.tap('发送')
  await student.page.getByText('周六九点半见').waitFor()
})
