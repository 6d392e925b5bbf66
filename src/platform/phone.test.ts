import { CLIENT, type Start, showPart } from '@test/app'
import { file, phone } from '@test/phone'
import { expect, onTestFinished, test } from 'vitest'
import { h } from 'vue'
import { localFile } from './basics'
import { bdToWgs, wgsToGcj } from './coordinates'
import { device } from './device'
import { face } from './face'
import { launch } from './launch'
import { position } from './location'
import { openDocument, record } from './media'
import { settings } from './settings'
import { social } from './social'
import { storeObject, uploadFile } from './upload'

const blank = (o?: Start) => showPart(() => h('p', '页面'), o)
const local = (name: string, type: string, content?: string) => localFile(file(name, type, content), name)

test('one place in the three systems of coordinates', () => {
  const wgs = { latitude: 39.915, longitude: 116.404 }
  const gcj = wgsToGcj(wgs)
  expect([gcj.latitude.toFixed(5), gcj.longitude.toFixed(5)]).toEqual(['39.91640', '116.41024'])
  const back = bdToWgs({ latitude: 39.9227, longitude: 116.416627 })
  expect([back.latitude.toFixed(4), back.longitude.toFixed(4)]).toEqual(['39.9150', '116.4040'])
  expect(wgsToGcj({ latitude: 48.85, longitude: 2.35 })).toEqual({ latitude: 48.85, longitude: 2.35 })
})

test('a position comes with its address where there is one, and a refusal rejects', async () => {
  const app = await blank()
  expect((await position()).address).toMatchObject({ city: '北京市', district: '东城区' })
  phone.position = { latitude: 48.85, longitude: 2.35 }
  expect((await position()).address).toBeUndefined()
  app.mood('offline')
  expect(await position()).toMatchObject(phone.position)
  phone.permissions.location = 'blocked'
  await expect(position()).rejects.toMatchObject({ code: 'refused' })
})

test('a question that stays unanswered keeps nobody in front for long', async () => {
  const app = await blank()
  void launch.whileAsked(new Promise(() => {}))
  for (const hidden of [false, true]) await app.hide(hidden)
  expect(launch.isAway()).toBe(false)
  await app.wait(10_000)
  expect(launch.isAway()).toBe(true)
  await app.hide(false)
  expect(launch.isAway()).toBe(false)
})

test.for([
  ['验证通过', 'bare', 1000],
  ['取消', 'bare', 1003],
  ['验证通过', 'offline', 2002],
] as const)('face check "%s", the server %s: %i', async ([choice, mood, result]) => {
  const app = await blank({ replies: { '/local/face': mood } })
  const checked = face.verify('c1')
  await app.wait()
  await app.tap(choice)
  expect(await checked).toBe(result)
  expect(app.requests('/local/face')[0]!.fields).toEqual({ certifyId: 'c1', retCode: choice === '取消' ? '1003' : '1000' })
})

test('against real servers nothing offers to pass a face check or a sign-in', async () => {
  await blank()
  const { apihost } = settings
  settings.apihost = 'https://example.com/rest'
  onTestFinished(() => void (settings.apihost = apihost))
  expect(await social.targets()).toEqual([])
  await expect(face.verify('c1')).rejects.toMatchObject({ code: 'unavailable' })
  await expect(social.signIn('weixin')).rejects.toMatchObject({ code: 'unavailable' })
})

test('without sharing of its own the phone copies the link, and says so', async () => {
  const app = await blank()
  expect(await social.share({ to: 'weixin', kind: 'link', title: '好课', link: 'https://example.com/a' })).toBe(true)
  expect([phone.copied, app.toast()]).toEqual([['https://example.com/a'], '链接已复制，可粘贴给好友'])
  app.mood('garbage')
  expect(await social.share({ to: 'weixin', kind: 'picture', image: '/gone.png' })).toBe(false)
})

test('nothing that could run is opened', async () => {
  await blank()
  for (const url of ['javascript:alert(1)', 'data:text/html,x', ' https://a', 'https://example.com']) device.openOutside(url)
  await device.dial('010-1234 5678#')
  await openDocument(local('page.html', 'text/html'))
  expect(phone.opened).toEqual(['https://example.com', 'tel:01012345678'])
  expect(phone.saved).toEqual(['page.html'])
})

test('a recording ends by itself', async () => {
  const app = await blank()
  const { done } = await record(5)
  await app.wait(6000)
  expect(await done).toMatchObject({ seconds: 5, type: 'audio/mp4' })
})

test.for([
  ['a.PNG', 'text/html', 'image/png', null],
  ['../../a.html', 'image/png', 'application/octet-stream', 'attachment'],
  ['a.svg', 'image/svg+xml', 'image/svg+xml', 'attachment'],
] as const)('the upload %s is served so that it cannot run', async ([name, type, served, disposition]) => {
  await blank()
  const address = await uploadFile(local(name, type))
  expect(address).toMatch(/^\/files\/[\w-]{36}\.[a-z]+$/)
  const { headers } = await fetch(address)
  expect([headers.get('content-type'), headers.get('content-disposition')]).toEqual([served, disposition])
})

test('large media are stored for members only, each through an address that is good once', async () => {
  const video = local('课.mp4', 'video/mp4', 'film')
  await blank()
  await expect(storeObject('video/1.mp4', video)).rejects.toThrow('未登录')
  const app = await blank({ as: CLIENT })
  expect(await (await fetch(await storeObject('video/1.mp4', video))).text()).toBe('film')
  const used = app.requests().find(({ path }) => path.startsWith('/local/storage/'))!
  await expect(uploadFile(video, { url: used.path })).rejects.toThrow('上传凭证已失效')
})
