import { expect, test } from 'vitest'
import { ANCHOR, CLIENT, site } from './site'

const NEWS = '/pages/live_broadcast/LiveNews/LiveNews?roomId=LiveRoom10000003&member_id=3'

test("a reservation reaches the calendar, and a PDF's pages become courseware", async () => {
  const client = await site.open(NEWS, { as: CLIENT })
  const saved = client.page.waitForEvent('download')
  await client.tap('直播预约', 0)
  await client.sees('预约成功')
  expect((await saved).suggestedFilename()).toBe('Quarnivox.ics')

  const anchor = await site.open(NEWS, { as: ANCHOR })
  await anchor.sees('1人已预约')
  const paper = await anchor.page.context().newPage()
  await paper.setContent('<p>一</p><p style="break-before: page">二</p><p style="break-before: page">三</p>')
  const buffer = await paper.pdf()
  await paper.close()
  const chooser = anchor.page.waitForEvent('filechooser')
  await anchor.tap('上传课件', 0)
  await (await chooser).setFiles({ name: 'slides.pdf', mimeType: 'application/pdf', buffer })
  await anchor.sees('生成成功')
  await anchor.tap('预览课件')
  await anchor.sees('1 / 3')
  await expect
    .poll(() =>
      anchor.page
        .locator('.viewer img')
        .first()
        .evaluate((page: HTMLImageElement) => page.naturalWidth),
    )
    .toBeGreaterThan(800)
})

test('a live class plays in its frame, which can do nothing to the app', async () => {
  const client = await site.open('/pages/live/liveDetail/index?open_id=3', { as: CLIENT })
  await client.tap('观看直播')
  const player = client.page.frameLocator('iframe').locator('video')
  await expect.poll(() => player.evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0.2)
  expect(await player.evaluate(() => window.origin)).toBe('null')
})
