import { expect, test } from 'vitest'
import { atDesk } from './desk'
import type { Phone } from './site'

/** How many of the board's dots are inked. */
const inked = ({ page }: Phone) =>
  page
    .locator('.whiteboard canvas')
    .first()
    .evaluate((canvas: HTMLCanvasElement) => {
      const { width, height } = canvas
      const copy = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!
      copy.drawImage(canvas, 0, 0)
      const { data } = copy.getImageData(0, 0, width, height)
      return data.reduce((sum, value, place) => sum + Number(place % 4 === 3 && value > 0), 0)
    })

/** Drags the chosen tool across a part of the board. The text tool takes this for a tap. */
async function draw({ page }: Phone, nth: number) {
  const { x, y, width, height } = (await page.locator('.whiteboard canvas').last().boundingBox())!
  const [left, top] = [x + (width * (nth % 4)) / 4 + 20, y + (height * Math.floor(nth / 4)) / 3 + 20]
  await page.mouse.move(left, top)
  await page.mouse.down()
  await page.mouse.move(left + 120, top + 60, { steps: 8 })
  await page.mouse.up()
}

test('every tool of the board draws, what is taken back comes again, and all of it outlives the page', async () => {
  const anchor = await atDesk()
  let before = await inked(anchor)
  const more = async (how: 'toBeGreaterThan' | 'toBeLessThan' = 'toBeGreaterThan') => {
    await expect.poll(() => inked(anchor))[how](before)
    before = await inked(anchor)
  }
  for (const [nth, tool] of ['画笔', '荧光笔', '直线', '矩形', '正方形', '椭圆', '圆'].entries()) {
    await anchor.tap(tool)
    await draw(anchor, nth)
    await more()
  }
  await anchor.tap('文字')
  await draw(anchor, 8)
  await anchor.page.locator('.whiteboard textarea:focus').waitFor()
  await anchor.page.keyboard.type('a\nb')
  await anchor.page.keyboard.press('Escape')
  await more()
  await anchor.tap('橡皮')
  await draw(anchor, 1)
  await more('toBeLessThan')
  await anchor.tap('撤销')
  await more()
  await anchor.tap('重做')
  await more('toBeLessThan')

  // A drawing that is painted anew differs by some faint dots along the edges where the eraser went.
  const changed = async () => Math.abs((await inked(anchor)) / before - 1)
  for (let times = 0; times < 2; times++) await anchor.tap('画板')
  await expect.poll(changed).toBeLessThan(0.01)
  await anchor.page.reload()
  await expect.poll(changed).toBeLessThan(0.01)
})
