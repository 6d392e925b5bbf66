import { expect, test } from 'vitest'
import { atDesk } from './desk'
import { FRAME_MS, framesDuring } from './work'

const STROKES = 1000
const FRAMES = 180

/** A freehand line with a wave in it, somewhere on the page. */
function stroke(nth: number) {
  const [left, top] = [(nth * 137) % 2700, (nth * 71) % 1700]
  const points = Array.from({ length: 60 }, (_, at) => [left + at * 8, Math.round(top + 40 * Math.sin(at / 6))]).flat()
  return { id: `s${nth}`, layer: nth, colour: '#0000ff', width: 14, points, pressure: points.slice(0, 60).map(() => 80) }
}

test('drawing and erasing on a page of 1,000 strokes drop no frames', async () => {
  const items = Array.from({ length: STROKES }, (_, nth) => stroke(nth))
  const pages = [{ id: 'first', background: '#FFFFFF', items }]
  const contents = { files: [{ fid: 'DEFAULT', title: '', address: '', pages }], shown: 'first' }
  const anchor = await atDesk(page => page.route('**/local/whiteboard', route => route.fulfill({ json: { contents } })))
  const { page } = anchor
  const { x, y, width, height } = (await page.locator('.whiteboard canvas').last().boundingBox())!

  for (const tool of ['画笔', '橡皮']) {
    await anchor.tap(tool)
    const { perFrame, late } = await framesDuring(anchor, FRAMES, async () => {
      await page.mouse.move(x + 10, y + 10)
      await page.mouse.down()
      await page.mouse.move(x + width - 10, y + height - 10, { steps: FRAMES })
      await page.mouse.up()
    })
    console.log(`${tool}: ${perFrame.toFixed(1)} ms of work a frame; ${late} of ${FRAMES} frames late`)
    expect(perFrame).toBeLessThan(FRAME_MS)
    expect(late).toBeLessThanOrEqual(9)
  }
})
