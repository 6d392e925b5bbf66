import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { ANCHOR, CLIENT, site } from './site'

const H5 = '/pages/live_broadcast/livePlayer/H5_live?roomId=LiveRoom10000102&is_live=0'
const ANY_PAGE = '/pages/min/shield/shield'
const local = (name: string) => `${site.url}/hybrid/html/live_broadcast/${name}_html/index.html`

/** A browser takes the steps of a journey for taps, and would hold no sound back. */
const withoutSoundUnasked = (page: Page) =>
  page.addInitScript(`{
    const { play } = HTMLMediaElement.prototype
    let tapped = false
    addEventListener('click', () => (tapped = true), true)
    HTMLMediaElement.prototype.play = function () {
      return this.muted || tapped ? play.call(this) : Promise.reject(new DOMException('', 'NotAllowedError'))
    }
  }`)

test('a shared link plays for a visitor, and their first tap lets the sound through the frame', async () => {
  const { page } = await site.open(H5, { before: withoutSoundUnasked })
  const video = page.frameLocator('iframe').locator('video')
  const state = () => video.evaluate(({ muted, currentTime }: HTMLVideoElement) => ({ muted, plays: currentTime > 0 }))
  await expect.poll(state).toEqual({ muted: true, plays: true })
  await page.touchscreen.tap(187, 300)
  await expect.poll(state).toEqual({ muted: false, plays: true })
})

test("what the local page pushes, the test player shows in the anchor's browser; nobody else may push there", async () => {
  const beside = async (as: string, address: string) => {
    const page = await (await site.open(ANY_PAGE, { as })).page.context().newPage()
    await page.goto(address)
    return page
  }
  const pusher = await beside(ANCHOR, `${local('kb')}?data=flow10000003`)
  await pusher.getByText('摄像头').tap()
  await pusher.getByText('开播').tap()
  await pusher.getByText('正在推流').waitFor()
  const player = await pusher.context().newPage()
  await player.goto(local('pc'))
  await expect.poll(() => player.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth)).toBeGreaterThan(0)

  const refused = await beside(CLIENT, `${local('kb')}?data=flow10000003`)
  await refused.getByText('开播').tap()
  await refused.getByText('只有主播可以开播').waitFor()
})
