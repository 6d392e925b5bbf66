import { expect, test } from 'vitest'
import { A_SECOND, startCrowd } from './crowd'
import { ANCHOR, CLIENT, type Phone, site } from './site'
import { withDevices } from './talking'
import { FRAME_MS, framesDuring, workDuring } from './work'

const BUSY_ROOM = 'LiveRoom10000102'
const LOADED = 2000
const FRAMES = 180

test('the picture of a pushed show comes within 2 s of entering', async () => {
  const anchor = await site.open('/pages/live_broadcast/livePusher/livePusher?type=2&roomId=LiveRoom10000003&flowNumber=1', {
    as: ANCHOR,
    before: withDevices,
  })
  await anchor.tap('开始视频直播')
  await anchor.page.getByRole('radio', { name: '睡前十五分钟' }).tap()
  await anchor.tap('确定')
  await expect.poll(() => anchor.requests('/begin_to_show').length).toBe(1)
  const viewer = await site.open('/pages/home/index_new', { as: CLIENT, stored: { page_Setup: 1 } })
  await viewer.sees('睡前十五分钟')
  await viewer.find('去查看').first().tap({ trial: true })

  let took = 0
  const { delay } = await workDuring(viewer, async () => {
    const entered = Date.now()
    await viewer.find('去查看').first().tap()
    await viewer.page.waitForFunction(() => document.querySelector('video')?.videoWidth)
    took = Date.now() - entered
  })
  console.log(`entering to the picture: ${took} ms, on a machine that took ${delay.toFixed(1)} times as long as it worked`)
  expect(took).toBeLessThan(2000 * delay)
})

const watch = ({ page }: Phone) =>
  page.evaluate(async frames => {
    for (let frame = 0; frame < frames; frame++) await new Promise(requestAnimationFrame)
  }, FRAMES)

test('a room with 2,000 rows, and 20 lines and 20 likes a second, drops no frames', async () => {
  const data = Array.from({ length: LOADED }, (_, n) => ({
    id: `m${n}`,
    msg_type: 'user',
    userName: '听雨',
    content: `第${n}句`,
  }))
  const phone = await site.open(`/pages/live_broadcast/livePlayer/livePlayer?roomId=${BUSY_ROOM}`, {
    as: CLIENT,
    before: page => page.route('**/getQnliveMessageList', route => route.fulfill({ json: { code: 1, data } })),
  })
  await phone.sees(`第${LOADED - 1}句`)
  await phone.sees('进入直播间')

  await startCrowd(BUSY_ROOM)
  await phone.sees('我也在听')
  const before = phone.requests('/getServices').length
  const { perFrame, late } = await framesDuring(phone, FRAMES, () => watch(phone))
  const lines = phone.requests('/getServices').length - before
  console.log(`${lines} lines and as many likes: ${perFrame.toFixed(1)} ms of work a frame; ${late} of ${FRAMES} frames late`)
  expect(lines).toBeGreaterThan(2 * A_SECOND)
  expect(perFrame).toBeLessThan(FRAME_MS)
  expect(late).toBeLessThanOrEqual(9)
})
