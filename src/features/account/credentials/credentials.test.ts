import { memberById } from '@server/world/account/members'
import { type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { currentMember } from '@/core/session'
import { md5 } from '@/platform/md5'
import { LOGIN } from '@/platform/pageTable'
import { hasToken } from '@/platform/storage'

/** Types each row's values into the fields, taps the button and expects the row's last text as the toast. */
async function tryRows(app: App, fields: string[], button: string, rows: string[][]) {
  for (const row of rows) {
    for (const [index, field] of fields.entries()) await app.type(field, row[index]!)
    await app.tap(button)
    expect(app.toast()).toBe(row.at(-1))
  }
}

test('a forgotten password is replaced', async () => {
  const app = await startApp('/pages/login/new_login/getback')
  await tryRows(app, ['请输入手机号', '请输入验证码'], '下一步', [
    ['', '', '手机号不能为空'],
    ['12800000001', '', '手机号输入错误'],
    [CLIENT, '', '验证码不能为空'],
  ])
  await app.type('请输入验证码', '888888')
  await app.tap('下一步')
  await tryRows(app, ['请设置新的登录密码', '请确认新的登录密码'], '确认重置', [
    ['', '', '密码不能为空'],
    ['abc 123', '', '只能输入数字或者字母'],
    ['abc12', '', '密码长度不低于6位'],
    ['abc123', '', '确认密码不能为空'],
    ['abc123', 'abc124', '两次输入密码不一致'],
    ['abc123', 'abc123', '重置成功'],
  ])
  expect([app.route(), hasToken(), memberById(1)?.passwordDigest]).toEqual([LOGIN, false, md5('abc123')])
})

test('a password is changed once, and never to nothing', async () => {
  const app = await startApp('/pages/min/setting/index', {}, { as: CLIENT })
  await app.tap('修改登录密码')
  await app.tap('获取验证码')
  expect(app.requests('send_sms')[0]?.fields).toMatchObject({ mobile: CLIENT, flag: '0', phonecode: '86' })
  await tryRows(app, ['请输入验证码', '请填写新密码', '再次填写确认'], '确定', [
    ['888', 'Abc123', 'Abc123', '验证码不正确'],
    ['8888', '', '', '请填写新密码'],
    ['8888', 'Abc123', '', '两次密码不一致'],
    ['8888', 'Abc123', 'Abc123', '修改失败：验证码错误'],
    ['888888', 'abc123', 'abc123', '修改失败：密码须包含数字和大小写字母，共6-16位'],
    ['888888', 'Abc123', 'Abc123', '修改成功'],
  ])
  await app.tap('确定')
  await app.wait(2000)
  expect([app.routes().length, app.requests('update_user_password').length]).toEqual([1, 3])
  expect(memberById(1)?.passwordDigest).toBe(md5('Abc123'))
})

test('a changed number closes the settings too', async () => {
  const app = await startApp('/pages/min/shield/shield', {}, { as: CLIENT })
  await app.open('/pages/min/setting/index')
  await app.tap('修改手机号码')
  await app.tap('区号')
  await app.tap('+852-中国香港')
  await app.tap('确定')
  await tryRows(app, ['请输入新手机号', '请输入验证码'], '确定', [
    ['', '', '电话不能为空'],
    ['1390000111', '', '电话格式错误'],
    [COUNSELLOR, '888', '验证码不正确'],
    [COUNSELLOR, '888888', '修改失败：该手机号已注册'],
    ['13900001111', '888888', '修改成功'],
  ])
  await app.tap('获取验证码')
  expect(app.requests('send_sms')[0]?.fields).toMatchObject({ mobile: '13900001111', phonecode: '852' })
  await app.wait(2000)
  expect([app.routes(), currentMember()?.mobile]).toEqual([['/pages/min/shield/shield'], '13900001111'])
})
