/** The anchor at a computer, with the free live chosen and the devices checked. */
import type { Page } from 'playwright-core'
import { site } from './site'
import { withDevices } from './talking'

export async function atDesk(before?: (page: Page) => unknown) {
  const anchor = await site.open('/pages/live_broadcast/pc_livePlayer/pc_beginshow2', {
    async before(page) {
      await page.setViewportSize({ width: 1440, height: 900 })
      await withDevices(page)
      await before?.(page)
    },
  })
  await anchor.tap('验证码登录')
  await anchor.type('请输入手机号', '13800000003')
  await anchor.type('请输入验证码', '888888')
  await anchor.tap('登录')
  await anchor.sees('选择直播预约：')
  await anchor.page.locator('select').selectOption({ index: 1 })
  await anchor.tap('立即开始直播')
  for (const answer of ['可以看到', '可以看到', '检测完成']) await anchor.tap(answer)
  return anchor
}
