import { expect, test } from 'vitest'
import { CLIENT, site } from './site'
import { FRAME_MS, framesDuring } from './work'

const LOADED = 2000
const FRAMES = 120

const rows = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, index) => {
    const n = from + index
    const payload = { text: `第${n}句${'慢慢说，我在听。'.repeat(n % 5)}${n % 7 ? '' : '😊'}` }
    const flow = n % 3 ? 'in' : 'out'
    return {
      ID: `m${n}`,
      record_id: n,
      type: 'TIMTextElem',
      payload,
      flow,
      conversationType: 'C2C',
      time: 1.7e9 + n * 70,
      cloudCustomData: '4',
      isPeerRead: true,
    }
  })

test('with 2,000 messages, scrolling and typing drop no frames, and an older page comes without a jump', async () => {
  let letOlderCome = () => {}
  const held = new Promise<void>(done => (letOlderCome = done))
  const phone = await site.open('/TUIKit/TUI-Chat/chat?conversationID=C2C102', {
    as: CLIENT,
    before: page =>
      page.route('**/readTwoChatHistory', async route => {
        const before = Number(new URLSearchParams(route.request().postData() ?? '').get('record_id'))
        if (before) await held
        await route.fulfill({ json: { code: 1, data: before ? rows(before - 15, before) : rows(100, 100 + LOADED) } })
      }),
  })
  await phone.sees(`第${99 + LOADED}句`)
  const list = phone.page.getByRole('log')

  for (const doing of ['scrolling', 'typing']) {
    const { perFrame, late } = await framesDuring(phone, FRAMES, () =>
      list.evaluate(
        async (scroller, { doing, frames }) => {
          const field = document.querySelector('textarea')!
          for (let frame = 0; frame < frames; frame++) {
            await new Promise(requestAnimationFrame)
            if (doing === 'scrolling') scroller.scrollTop -= 60
            else Object.assign(field, { value: `${field.value}好` }).dispatchEvent(new Event('input'))
          }
        },
        { doing, frames: FRAMES },
      ),
    )
    console.log(`${doing}: ${perFrame.toFixed(1)} ms of work a frame; ${late} of ${FRAMES} frames late`)
    expect.soft(perFrame).toBeLessThan(FRAME_MS)
    expect.soft(late).toBeLessThanOrEqual(6)
  }

  await list.evaluate(scroller => (scroller.scrollTop = 0))
  await phone.sees('第100句')
  await phone.page.waitForTimeout(300)
  const top = async () => (await phone.find('第100句').boundingBox())!.y
  const before = await top()
  letOlderCome()
  await phone.sees('第99句')
  await phone.settle()
  expect(Math.abs((await top()) - before)).toBeLessThanOrEqual(1)
})
