import { memberById, tokenOf } from '@server/world/account/members'
import { CLIENT, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { addressOf } from '@/platform/http'
import { sendPolled } from './api'

test('the title is the name of whoever has the id, whatever the address says', async () => {
  const app = await startApp('/pages/home/chat/chat', { member_id: 210, name: '苏静宜' }, { as: CLIENT })
  expect(app.text()).toContain(memberById(210)!.nickname)
  expect(app.text()).not.toContain('苏静宜')
})

test('a text is sent and pushed, and the answer shows once within 3 seconds', async () => {
  const app = await startApp('/pages/home/chat/chat', { member_id: 2 }, { as: CLIENT })
  await app.tap('发送')
  expect(app.toast()).toBe('请输入内容')
  await app.type('请输入内容', '到了')
  await app.tap('发送')
  expect(app.requests('/sendpush')[0]?.fields).toMatchObject({ id: '2', type: '9' })

  const body = String(new URLSearchParams({ access_token: tokenOf(memberById(2)!), to_member_id: '1', content: '请进' }))
  await fetch(addressOf('rest', sendPolled.path), { method: 'POST', body })
  await app.wait(3000)
  expect(app.text()).toContain('请进')
  await app.wait(3000)
  expect(app.text().match(/到了|请进/g)).toEqual(['到了', '请进'])
})
