import { expect, test } from 'vitest'
import { scanPoster } from './posters'
import { ANCHOR, COUNSELLOR, site } from './site'

test("a group's code is saved, and whoever scans it asks to join", async () => {
  const owner = await site.open('/pages/NewEvaluation/QR-code/QR-code?name=好好睡觉互助小组&id=circle-1', { as: COUNSELLOR })
  await owner.tap('分享')
  await owner.sees('请先保存图片')
  const link = await scanPoster(owner, '保存到手机')

  const guest = await site.open(link.slice(link.indexOf('#') + 1), { as: ANCHOR })
  expect(await guest.text()).toMatch(/苏静宜邀请你加入\s*好好睡觉互助小组/)
  await guest.tap('加入该群')
  await guest.sees('发送成功，需等待管理同意')
})
