import { profileOf } from '@server/messaging/accounts'
import { memberById } from '@server/world/account/members'
import { teacherRow } from '@server/world/counselling/counsellorRows'
import { admitCounsellor, counsellorById } from '@server/world/counselling/counsellors'
import { CLIENT, NEWCOMER, startApp } from '@test/app'
import { ask } from '@test/asking'
import { phone, picture } from '@test/phone'
import { expect, test } from 'vitest'
import { currentMember } from '@/core/session'
import { updateProfile } from './api'

const PROFILE = '/pages/min/userDetail/index'

async function openProfile(as = CLIENT) {
  const app = await startApp('/pages/min/index', {}, { as })
  await app.tap('个人资料')
  return app
}

test('a new nickname is saved beside the own sex and region, and shows on the tab', async () => {
  const app = await openProfile()
  await app.type('昵称', '一二三四五六七八九')
  for (const text of ['性别', '确定', '提交修改', '提交修改']) await app.tap(text)
  expect(app.requests('update_user_info')).toHaveLength(1)
  expect(app.toast()).toBe('修改成功')
  expect(memberById(1)).toMatchObject({ nickname: '一二三四五六七八', sex: 2, area_name: '东城区', birthday: '1994-05-18' })
  await app.wait(1000)
  expect(app.route()).toBe('/pages/min/index')
  expect(app.text()).toContain('一二三四五六七八')
})

test('sex, birthday, city and a cropped picture are chosen and saved', async () => {
  const app = await openProfile(NEWCOMER)
  expect(app.text()).toMatch(/性别未知.*城市未选择/)
  for (const text of ['性别', '女', '确定', '生日', '20日', '确认', '城市', '确定']) await app.tap(text)
  phone.willChoose(picture())
  await app.tap('头像')
  await app.tap('确定')
  await app.tap('提交修改')
  expect(memberById(4)).toMatchObject({ sex: 2, birthday: '2001-07-20', city_name: '北京市' })
  expect(memberById(4)!.head_img).not.toContain('/sample/')
})

test('a counsellor has one name wherever clients meet them, also after a change', async () => {
  await startApp()
  const counsellor = memberById(4)!
  const names = () => [teacherRow(counsellorById(4)!).name, profileOf('4').nick]
  admitCounsellor(4, { introduction: '', concernIds: [] })
  expect(names()).toEqual(['新朋友', '新朋友'])
  await ask(4, updateProfile, { ...counsellor, nickname: '小诺' } as never)
  expect(names()).toEqual(['小诺', '小诺'])
})

test('a refused save is told, and the page stays', async () => {
  const app = await openProfile()
  await app.type('昵称', '')
  await app.tap('提交修改')
  expect(app.toast()).toBe('修改失败：昵称不能为空')
  await app.wait(1500)
  expect(app.route()).toBe(PROFILE)
})

test('showing the page again brings what changed elsewhere and keeps what was typed', async () => {
  const app = await openProfile()
  await app.type('个性签名', '写到一半')
  await app.hide()
  memberById(1)!.nickname = '晓晓'
  await app.hide(false)
  await app.tap('提交修改')
  expect(memberById(1)).toMatchObject({ nickname: '晓晓', sign: '写到一半' })
})

test('without a record nothing can be saved over it', async () => {
  const app = await startApp(PROFILE, {}, { as: CLIENT, stored: { userInfo: '' }, replies: { user_info: 'refused' } })
  await app.tap('提交修改')
  expect([currentMember(), app.requests('update_user_info')]).toEqual([undefined, []])
})

test('a refused camera opens no chooser; a failed upload is told and keeps the picture', async () => {
  const app = await startApp(PROFILE, {}, { as: CLIENT })
  phone.permissions.camera = 'refused'
  await app.tap('头像')
  expect(phone.choosers).toEqual([])

  phone.permissions.camera = 'granted'
  phone.willChoose(picture())
  app.reply('/file/file/upload', { error_code: 1, error_msg: '图片过大' })
  await app.tap('头像')
  await app.tap('确定')
  expect(app.text()).toContain('图片过大')
  expect(app.all('.cell img')[0]!.getAttribute('src')).toBe('/sample/face/1.svg')
})
