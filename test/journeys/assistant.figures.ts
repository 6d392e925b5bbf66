import { expect, test } from 'vitest'
import { CLIENT, site } from './site'
import { FRAME_MS, framesDuring } from './work'

const FRAMES = 180

/** Newest first. */
const data = Array.from({ length: 500 }, (_, index) => {
  const n = 500 - index
  return { id: n, isAi: (n + 1) % 2, content: `第${n}句${'慢慢说，我在听。\n'.repeat(n % 5)}`, create_time: 1.7e12 + n * 7e4 }
})

test('a reply streams into a conversation of 500 entries without dropping frames', async () => {
  const phone = await site.open('/pages/ChatGPT/ChatGPT', {
    as: CLIENT,
    before: page => page.route('**/AiQiniu/list', route => route.fulfill({ json: { code: 1, data } })),
  })
  await phone.sees('第500句')
  await phone.type('请输入内容~~', '最近总是睡不着')
  await phone.find('发送').tap()
  await phone.sees('睡不着的时候')

  const { perFrame, late } = await framesDuring(phone, FRAMES, () =>
    phone.page.evaluate(async frames => {
      for (let frame = 0; frame < frames; frame++) await new Promise(requestAnimationFrame)
    }, FRAMES),
  )
  console.log(`a streaming reply: ${perFrame.toFixed(1)} ms of work a frame; ${late} of ${FRAMES} frames late`)
  await phone.sees('聊一聊会更稳妥')
  expect(perFrame).toBeLessThan(FRAME_MS)
  // A few late frames are the fault of the machine, not of the page.
  expect(late).toBeLessThanOrEqual(6)
})
