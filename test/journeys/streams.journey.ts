import { readFileSync } from 'node:fs'
import type { Page, Route } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { startMediaServer } from '../mediaServer'
import { ANCHOR, CLIENT, type Phone, site } from './site'
import { arrived, hasHeard, openConnections, openDevices, withDevices } from './talking'

const ROOM = 'LiveRoom10000003'
const SEEDED = 'LiveRoom10000102'
const PLAYER = '/pages/live_broadcast/livePlayer/livePlayer'
const PLAYBACK = '/pages/live_broadcast/LiveNews/playback-item'
const PUSHER = `/pages/live_broadcast/livePusher/livePusher?type=2&roomId=${ROOM}&flowNumber=f3&definition=4`

/** The live API names a media server's addresses. */
const addressed = (data: Record<string, string>) => (page: Page) =>
  page.route('**/getLiveAddress', route => route.fulfill({ json: { code: 1, data } }))

const playedTo = ({ page }: Phone) =>
  page.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth && video.currentTime)

test('an FLV stream of a media server moves, and the viewer hears when it stops', async () => {
  const media = await startMediaServer()
  onTestFinished(media.stop)
  const cut = media.push(SEEDED)
  onTestFinished(cut)
  const viewer = await site.open(`${PLAYER}?roomId=${SEEDED}`, {
    as: CLIENT,
    before: addressed({ flv: media.addressOf(SEEDED) }),
  })
  await expect.poll(() => playedTo(viewer)).toBeGreaterThan(0)
  const before = await playedTo(viewer)
  await expect.poll(() => playedTo(viewer)).toBeGreaterThan(before + 1)
  cut()
  await viewer.sees('主播当前网络不佳')
})

test('the recording of a live may be such a file too', async () => {
  const body = readFileSync('test/journeys/stream.flv')
  let there = false
  const before = (page: Page) =>
    page.route('**/recorded/1.flv', route => (there ? route.fulfill({ body }) : route.fulfill({ status: 503 })))
  const viewer = await site.open(`${PLAYBACK}?id=525&type=1&video_url=/recorded/1.flv`, { as: CLIENT, before })
  await viewer.sees('视频加载失败')
  there = true
  await viewer.tap('重试')
  await expect.poll(() => playedTo(viewer)).toBeGreaterThan(1)
})

declare function answer(offer: string, takes: boolean): Promise<string>

/** A media server that is a page: it takes the anchor's stream over WHIP, and passes it on over WHEP. */
async function startRelay() {
  const { page } = await site.open('/pages/home/index_new')
  await page.evaluate(`{
    let taken
    globalThis.answer = async (offer, takes) => {
      const connection = new RTCPeerConnection()
      await connection.setRemoteDescription({ type: 'offer', sdp: offer })
      if (takes) {
        taken = connection
        // Sound that nobody plays isn't passed on either.
        const srcObject = new MediaStream(taken.getReceivers().map(({ track }) => track))
        Object.assign(new Audio(), { srcObject, muted: true }).play()
      }
      if (!takes) for (const { track } of taken.getReceivers()) connection.addTrack(track)
      await connection.setLocalDescription()
      await new Promise(done => (connection.onicecandidate = ({ candidate }) => candidate ?? done()))
      return connection.localDescription.sdp
    }
  }`)
  const asked: string[] = []

  /** For the phone of an anchor or a viewer. */
  const serve = (phone: Page) =>
    phone.route('http://media.test/**', async (route: Route) => {
      const request = route.request()
      const { pathname, search } = new URL(request.url())
      asked.push(`${request.method()} ${pathname}${search}`)
      const headers = { 'access-control-allow-origin': '*', 'access-control-expose-headers': 'location' }
      if (request.method() === 'DELETE') return route.fulfill({ status: 200, headers })
      const takes = pathname.startsWith('/whip/')
      const sdp = await page.evaluate(([offer, takes]) => answer(offer, takes), [request.postData()!, takes] as const)
      await route.fulfill({
        status: 201,
        headers: { ...headers, location: `/session${pathname}` },
        contentType: 'application/sdp',
        body: sdp,
      })
    })
  return { asked, serve }
}

test('an anchor pushes to a media server, a viewer gets picture and sound from it, and the end is told to it', async () => {
  const relay = await startRelay()
  const phone = (data: Record<string, string>) => async (page: Page) => {
    await withDevices(page)
    await addressed(data)(page)
    await relay.serve(page)
  }
  const anchor = await site.open(PUSHER, { as: ANCHOR, before: phone({ rtmp: 'http://media.test/whip/3?token=a' }) })
  for (const control of ['开始视频直播', '确定']) await anchor.tap(control)
  await expect.poll(() => anchor.requests('begin_to_show').length).toBe(1)
  const viewer = await site.open(`${PLAYER}?roomId=${ROOM}`, {
    as: CLIENT,
    before: phone({ flv: 'http://media.test/whep/3?token=v' }),
  })
  await expect.poll(async () => (await arrived(viewer)).frames).toBeGreaterThan(5)
  await expect.poll(() => hasHeard(viewer)).toBe(true)

  await anchor.tap('退出')
  await Promise.all([viewer.reaches('/pages/live_broadcast/End-of-live/End-of-live'), anchor.tap('结束直播')])
  for (const one of [anchor, viewer]) expect([await openDevices(one), await openConnections(one)]).toEqual([[], 0])
  expect(relay.asked.toSorted()).toEqual([
    'DELETE /session/whep/3',
    'DELETE /session/whip/3',
    'POST /whep/3?token=v',
    'POST /whip/3?token=a',
  ])
})
