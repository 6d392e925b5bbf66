import { expect, test } from 'vitest'
import { site } from './site'
import { FRAME_MS, framesDuring } from './work'

const FRAMES = 180

test("a headset's simulation draws its three charts without dropping frames", async () => {
  const phone = await site.open('/website/BrainWave/BrainWave')
  await phone.find('启动30秒模拟数据').tap()
  await phone.sees('剩余 2')

  const { perFrame, late } = await framesDuring(phone, FRAMES, () =>
    phone.page.evaluate(async frames => {
      for (let frame = 0; frame < frames; frame++) await new Promise(requestAnimationFrame)
    }, FRAMES),
  )
  console.log(`a headset's simulation: ${perFrame.toFixed(1)} ms of work a frame; ${late} of ${FRAMES} frames late`)
  expect(perFrame).toBeLessThan(FRAME_MS)
  expect(late).toBeLessThanOrEqual(6)

  await phone.tap('停止模拟')
  const drawn = await phone.page.evaluate(async () => {
    let count = 0
    const { clearRect } = CanvasRenderingContext2D.prototype
    CanvasRenderingContext2D.prototype.clearRect = function (...area) {
      count++
      clearRect.apply(this, area)
    }
    for (let frame = 0; frame < 30; frame++) await new Promise(requestAnimationFrame)
    return count
  })
  expect(drawn, 'without new data nothing is drawn').toBe(0)
})
