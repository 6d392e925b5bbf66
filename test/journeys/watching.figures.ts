import { expect, test } from 'vitest'
import { atDesk } from './desk'
import { CLIENT, site } from './site'
import { workDuring } from './work'

test('the picture of a live that runs from a browser comes within 2 s of entering', async () => {
  const anchor = await atDesk()
  for (const control of ['开始直播', '确定']) await anchor.tap(control)
  await anchor.sees('关闭直播')
  const viewer = await site.open('/pages/live/liveDetail/index?open_id=9707&istype=4', { as: CLIENT })
  const watch = viewer.find('观看直播')
  await watch.tap({ trial: true })

  let took = 0
  const { delay } = await workDuring(viewer, async () => {
    const entered = Date.now()
    await watch.tap()
    await viewer.page.waitForFunction(() => document.querySelector('video')?.videoWidth)
    took = Date.now() - entered
  })
  console.log(`entering to the picture: ${took} ms, on a machine that took ${delay.toFixed(1)} times as long as it worked`)
  expect(took).toBeLessThan(2000 * delay)
})
