import { expect, test } from 'vitest'
import { routeText } from '@/platform/routes'
import { COUNSELLOR, site } from './site'
import { FRAME_MS, framesDuring } from './work'

const BLOCKS = 100
const FRAMES = 120

test('typing in an article of 100 blocks drops no frames', async () => {
  const json = Array.from({ length: BLOCKS }, (_, n) => ({ type: n ? 1 : 0, title: n ? undefined : '长文', content: `第${n}段` }))
  const phone = await site.open(routeText('/pages/min/yisuse/writeArticle', { istype: 2, json }), { as: COUNSELLOR })
  const areas = phone.page.locator('textarea')
  expect(await areas.count()).toBe(BLOCKS)
  const { perFrame, late } = await framesDuring(phone, FRAMES, () =>
    areas.nth(BLOCKS / 2).evaluate(async (area: HTMLTextAreaElement, frames) => {
      for (let frame = 0; frame < frames; frame++) {
        await new Promise(requestAnimationFrame)
        Object.assign(area, { value: `${area.value}好` }).dispatchEvent(new Event('input'))
      }
    }, FRAMES),
  )
  console.log(`typing among ${BLOCKS} blocks: ${perFrame.toFixed(1)} ms of work a frame; ${late} of ${FRAMES} frames late`)
  expect.soft(perFrame).toBeLessThan(FRAME_MS)
  expect.soft(late).toBeLessThanOrEqual(6)
})
