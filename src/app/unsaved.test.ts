import { CLIENT, startApp } from '@test/app'
import { phone, picture } from '@test/phone'
import { expect, test } from 'vitest'
import { pages } from '@/platform/pages'
import { HOME } from '@/platform/pageTable'

const FORM = '/pages/min/setting/feedback'
const LONG = '这是一段写了很久的话，我不想再写一遍'
const ASKS = /还没有保存/

async function openForm() {
  const app = await startApp('/pages/min/index', {}, { as: CLIENT })
  await app.open(FORM)
  const field = app.all('textarea')[0]!.getAttribute('placeholder')!
  return { app, write: (text: string) => app.type(field, text) }
}

function reloadIsStopped() {
  const event = new Event('beforeunload', { cancelable: true })
  dispatchEvent(event)
  return event.defaultPrevented
}

test('a few words go with the page, a text is asked about, and stays after a no', async () => {
  const { app, write } = await openForm()
  await write('你好')
  expect(reloadIsStopped()).toBe(false)
  await app.back()
  expect(app.route()).toBe('/pages/min/index')

  await app.open(FORM)
  await write(LONG)
  expect(reloadIsStopped()).toBe(true)
  await app.back()
  expect(app.text()).toMatch(ASKS)
  await app.tap('取消')
  expect([app.route(), (app.all('textarea')[0] as HTMLTextAreaElement).value]).toEqual([FORM, LONG])
  await app.back()
  await app.tap('离开')
  expect(app.route()).toBe('/pages/min/index')
})

test('a tap on a hotline calls it at once, whatever has been written', async () => {
  const app = await startApp('/pages/Questionnaire/ReleaseRequirements/ReleaseRequirements', {}, { as: CLIENT })
  await app.type('记录一些事情', LONG)
  expect(reloadIsStopped()).toBe(true)
  const hotline = app.all('a[href^="tel:"]')[0]!
  hotline.addEventListener('click', event => event.preventDefault())
  hotline.click()
  expect(reloadIsStopped()).toBe(false)
  await app.wait(1000)
  expect(reloadIsStopped()).toBe(true)
})

test('pictures of a form are asked about as its fields are', async () => {
  const FORM_OF_PICTURES = '/pages/min/authentication/verify_info'
  const app = await startApp('/pages/min/index', {}, { as: CLIENT })
  const leave = async (...slots: string[]) => {
    await app.open(FORM_OF_PICTURES, { id: 1 })
    for (const slot of slots) {
      phone.willChoose(picture())
      await app.tap(slot)
    }
    await app.back()
    return [app.route(), ASKS.test(app.text())]
  }
  expect(await leave('点击上传')).toEqual(['/pages/min/index', false])
  expect(await leave('点击上传', '点击上传', '添加图片')).toEqual([FORM_OF_PICTURES, true])
})

test('a push that leads to a tab asks before it closes a form', async () => {
  const { app, write } = await openForm()
  await write(LONG)
  pages.go(HOME, { pushed: true })
  await app.wait()
  expect([app.route(), app.text()]).toEqual([FORM, expect.stringMatching(ASKS)])
  await app.tap('离开')
  expect(app.routes()).toEqual([HOME])
})

test('what a server has accepted is no longer asked about', async () => {
  const { app, write } = await openForm()
  await write(LONG)
  await app.type('姓名', '林晓')
  await app.type('电话', CLIENT)
  await app.tap('提交')
  await app.back()
  expect(app.route()).toBe('/pages/min/index')
})

test('a new password is not asked about', async () => {
  const app = await startApp('/pages/min/index', {}, { as: CLIENT })
  await app.open('/pages/min/setting/editPassword')
  for (const field of ['请输入验证码', '请填写新密码', '再次填写确认']) await app.type(field, '888888')
  await app.back()
  expect(app.route()).toBe('/pages/min/index')
})
