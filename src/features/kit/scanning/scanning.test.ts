import { type App, CLIENT, startApp } from '@test/app'
import { phone, picture } from '@test/phone'
import { expect, onTestFinished, test, vi } from 'vitest'
import { logout } from '@/core/session'
import { PlatformError } from '@/platform/basics'
import { events } from '@/platform/events'
import { scanner } from '@/platform/scanner'

const SCANNER = '/pages/Scan/Scan'
const HOME = '/pages/home/index_new'

/** Plays the camera and the decoder, which no page test has. */
function playScanner(inPicture = '') {
  const camera = { start: vi.fn(async () => {}), stop: vi.fn(), light: vi.fn(async () => {}) }
  const make = vi.spyOn(scanner, 'camera').mockReturnValue(camera)
  const read = vi.spyOn(scanner, 'read').mockResolvedValue(inPicture)
  onTestFinished(() => [make, read].forEach(spy => spy.mockRestore()))
  return { camera, formats: () => make.mock.lastCall![0], heard: () => make.mock.lastCall![1] }
}

async function openScanner(query: object = {}) {
  const app = await startApp(HOME, {}, { as: CLIENT })
  await app.open(SCANNER, query)
  return app
}

test('the opener hears each result under its name, in the formats that it has asked for', async () => {
  const { heard, formats } = playScanner()
  const app = await openScanner({ evalName: 'hs-scancode-book', fil: '0,13,12', msg: '扫描书后条码' })
  expect(app.text()).toContain('扫描书后条码')
  expect(formats()).toEqual(['qr_code', 'pdf417'])

  const told: unknown[] = []
  const off = events.on('hs-scancode-book', outcome => told.push(outcome))
  heard().code('x', 'pdf417')
  heard().failed()
  off()
  expect(told).toEqual([
    [null, { hsScanCode: true, result: 'x', scanType: 'PDF_417', charSet: 'utf8', path: '', errMsg: 'scanCode:ok' }],
    [{ hsScanCode: true, errMsg: 'scanCode:fail' }, null],
  ])
  expect(app.route()).toBe(SCANNER)
})

test("an address can't set off another event of the app", async () => {
  const { heard } = playScanner()
  const app = await openScanner({ evalName: 'login_ended', fil: 'x' })
  heard().code('x', 'qr_code')
  await app.wait()
  expect(app.routes()).toEqual([HOME, SCANNER])
})

const fromAlbum = async (app: App) => {
  phone.willChoose(picture())
  await app.tap('相册')
}

test.for([
  ['https://any/index.html#/pages/Scan/claim?id=1', [HOME, '/pages/Scan/claim'], undefined],
  ['9787111213826', [HOME], '这是其他应用的码，无法打开'],
  ['', [HOME, SCANNER], '扫码出错'],
] as const)('a picture that holds "%s"', async ([text, routes, told]) => {
  const { camera } = playScanner(text)
  const app = await openScanner()
  await fromAlbum(app)
  expect([app.routes(), app.toast()]).toEqual([routes, told])
  expect(camera.start).toHaveBeenCalledTimes(text ? 1 : 2)
})

test('without a camera the reason is told, and the album still works', async () => {
  const { camera } = playScanner('#/pages/Scan/claim')
  camera.start.mockRejectedValue(new PlatformError('unavailable', '无法使用摄像头'))
  const app = await openScanner()
  expect(app.text()).toContain('无法使用摄像头')
  await fromAlbum(app)
  expect(app.route()).toBe('/pages/Scan/claim')
})

test('the camera goes off where a logout has emptied the page', async () => {
  const { camera } = playScanner()
  const app = await openScanner()
  logout()
  await app.wait()
  expect(camera.stop).toHaveBeenCalled()
})

test('the camera rests while another page covers the scanner', async () => {
  const { camera } = playScanner()
  const app = await openScanner()
  await app.open('/pages/Scan/claim')
  expect(camera.stop).toHaveBeenCalled()
  await app.back()
  expect(camera.start).toHaveBeenCalledTimes(2)
})
