import { expect, test } from 'vitest'
import { ANCHOR, site } from './site'

/** Keeps every sound that the page starts, to ask later whether it still plays. */
const KEEP_SOUNDS = `{
  window.sounds = new Set()
  const { play } = HTMLAudioElement.prototype
  HTMLAudioElement.prototype.play = function () { sounds.add(this); return play.call(this) }
}`
const PLAYING = '[...sounds].some(sound => !sound.paused)'

test('a video that really plays earns the claim, and the music ends with its page', async () => {
  const phone = await site.open('/pages/min/my/myWallet', { as: ANCHOR, before: page => page.addInitScript(KEEP_SOUNDS) })
  await phone.tap('总裁押金')
  await phone.page.waitForFunction(PLAYING)
  await phone.tap('返回')
  await phone.page.waitForFunction(`!${PLAYING}`)

  await phone.page.waitForTimeout(800)
  for (const text of ['总裁押金', '领取']) await phone.tap(text)
  await phone.sees('已领取15.00元')
  await phone.tap('确定')
  await phone.sees('明日可领')
  expect(phone.requests('getMyAwardCollect')).toHaveLength(1)
})
