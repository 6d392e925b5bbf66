import { expect, test } from 'vitest'
import { CLIENT, site } from './site'

const HOME = '/pages/home/index_new'
const say = (text: string) =>
  fetch(`${site.url}/local/live`, { method: 'POST', body: new URLSearchParams({ roomnumber: 'LiveRoom10000102', text }) })

test('from the home tab into a show: picture, likes, a long chat and a gift with its effect', async () => {
  const phone = await site.open(HOME, { as: CLIENT, stored: { page_Setup: 1 } })
  const { page } = phone
  await phone.tap('去查看', 0)
  await phone.reaches('/pages/live_broadcast/livePlayer/livePlayer')
  const playedTo = () => page.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth && video.currentTime)
  await expect.poll(playedTo).toBeGreaterThan(0)

  await phone.sees('306')
  await page.mouse.dblclick(187, 250)
  await phone.sees('307')

  for (let n = 1; n <= 120; n++) await say(`第${n}句`)
  const line = (n: number) => page.getByRole('log').getByText(`第${n}句`)
  await expect
    .poll(() => line(120).evaluate(row => row.parentElement!.scrollHeight - row.parentElement!.scrollTop))
    .toBeLessThan(250)
  expect(await line(1).count()).toBe(0)
  await line(120).hover()
  await expect.poll(async () => (await page.mouse.wheel(0, -600), line(1).count()), { interval: 50 }).toBe(1)

  await phone.tap('礼物')
  await phone.tap('暖心')
  const painted = page.waitForFunction(() => {
    const [effect, copy] = [
      document.querySelector<HTMLCanvasElement>('canvas.effect'),
      new OffscreenCanvas(20, 40).getContext('2d')!,
    ]
    if (effect) copy.drawImage(effect, 0, 0, 20, 40)
    return copy.getImageData(0, 0, 20, 40).data.some(Boolean)
  })
  await Promise.all([painted, phone.find('发送').tap()])

  await page.goBack()
  await phone.tap('退出')
  await phone.reaches(HOME)
  await expect.poll(() => page.locator('video').count()).toBe(0)
})
