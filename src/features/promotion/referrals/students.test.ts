import { ANCHOR, CLIENT, startApp } from '@test/app'
import { phone } from '@test/phone'
import { expect, test } from 'vitest'

const STUDENTS = '/pages/min/user/user'

test('students arrive twenty at a time, and can be called and written to', async () => {
  const app = await startApp(STUDENTS, {}, { as: ANCHOR })
  expect(app.all('li')).toHaveLength(20)
  await app.scrollToEnd()
  await app.scrollToEnd()
  expect([app.all('li').length, app.requests('getProjectActivity').length]).toEqual([25, 2])
  expect(app.text()).toMatch(/林晓.*\(直接学员\).*\(裂变学员\).*没有更多了~/)

  await app.tap(CLIENT)
  expect(phone.opened).toEqual([`tel:${CLIENT}`])
  await app.wait(1100)
  await app.tap('发信息')
  expect(app.query()).toEqual({ conversationID: 'C2C1', type: '9' })
})

test('somebody without students is told so', async () => {
  expect((await startApp(STUDENTS, {}, { as: CLIENT })).text()).toContain('去邀请好友')
})
