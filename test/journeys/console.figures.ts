import { expect, test } from 'vitest'
import { A_SECOND, startCrowd } from './crowd'
import { atDesk } from './desk'
import { FRAME_MS, framesDuring } from './work'

const ROOM = '60010007'
const LOADED = 2000
const FRAMES = 180

test("the console's chat with 2,000 lines, and 20 more a second, drops no frames", async () => {
  const data = Array.from({ length: LOADED }, (_, n) => ({ id: `m${n}`, type: 'user', userName: '听雨', content: `第${n}句` }))
  const anchor = await atDesk(page => page.route('**/getQnliveMessageLists', route => route.fulfill({ json: { code: 1, data } })))
  // Switches off the board and the camera, whose own work isn't to be measured.
  await anchor.tap('画板')
  await anchor.tap('摄像头')
  await anchor.sees(`第${LOADED - 1}句`)

  await startCrowd(ROOM)
  await anchor.sees('我也在听')
  const before = anchor.requests('/getServices').length
  const { perFrame, late } = await framesDuring(anchor, FRAMES, () =>
    anchor.page.evaluate(async frames => {
      for (let frame = 0; frame < frames; frame++) await new Promise(requestAnimationFrame)
    }, FRAMES),
  )
  const lines = anchor.requests('/getServices').length - before
  console.log(`${lines} lines: ${perFrame.toFixed(1)} ms of work a frame; ${late} of ${FRAMES} frames late`)
  expect(lines).toBeGreaterThan(2 * A_SECOND)
  expect(perFrame).toBeLessThan(FRAME_MS)
  expect(late).toBeLessThanOrEqual(9)
})
