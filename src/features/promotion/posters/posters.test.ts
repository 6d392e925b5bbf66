import { messagesOf } from '@server/messaging/records'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { phone } from '@test/phone'
import { expect, test } from 'vitest'

const LIST = '/pages/min/poster/index/index'

test('a poster is saved, and shared as a picture', async () => {
  const app = await startApp(LIST, {}, { as: COUNSELLOR })
  await app.scrollToEnd()
  expect(app.all('li')).toHaveLength(12)
  await app.tap('慢慢说')
  await app.tap('保存海报到手机')
  expect([app.toast(), phone.saved]).toEqual(['保存成功', [expect.stringMatching(/\.png$/)]])
  await app.tap('分享')
  expect(app.text()).toContain('微信好友')
  await app.tap('Quarnivox')
  await app.tap('分享', 1)
  expect([app.toast(), messagesOf('2', 'C2C1').at(-1)!.content.type]).toEqual(['分享成功', 'TIMImageElem'])
  await app.wait(800)
  app.mood('offline')
  await app.tap('保存海报到手机')
  expect(app.toast()).toBe('保存失败，请重试')
})

test('whoever has no personal code is sent to upload one, and comes back to the list', async () => {
  const app = await startApp(LIST, {}, { as: CLIENT })
  await app.tap('慢慢说')
  expect(app.text()).toContain('你未上传个人二维码，上传二维码可自动生成海报。')
  await app.tap('分享')
  expect(app.text()).not.toContain('微信好友')
  await app.wait(900)
  expect(app.routes()).toEqual([LIST, '/pages/min/yisuse/shangchuan'])
})
