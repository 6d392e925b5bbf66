import { memberById, recordOf, tokenOf } from '@server/world/account/members'
import { expect, test } from 'vitest'
import { currentMember, setTokenStorage, setUserInfo } from '@/core/session'
import { pause } from '@/core/time'
import { register } from '@/features/account/registration/api'
import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { phone, picture } from '@test/phone'

test('whoever registers through the code counts for its owner', async () => {
  const app = await startApp('/pages/min/invited', {}, { as: CLIENT })
  expect(app.text()).toContain('推广人数: 3 人')
  await register({ mobile: '13900000001', code: '888888', nickname: '新人', phonecode: '86', from_member_id: '1' })
  await app.tap('推荐人')
  await app.back()
  expect(app.text()).toContain('推广人数: 4 人')
})

test.for([
  ['', '请先上传二维码再进行提交'],
  ['/own.png', '提交成功'],
] as const)('the codes are saved only with the personal one, here "%s"', async ([xcx_qrcode, told]) => {
  const world = () => Object.assign(memberById(3)!, { xcx_qrcode })
  const app = await startApp('/pages/min/yisuse/shangchuan', {}, { as: ANCHOR, world })
  await app.tap('提交')
  expect(app.toast()).toBe(told)
})

test('a code is cropped, uploaded and kept; an emptied slot is cleared', async () => {
  const world = () => Object.assign(memberById(3)!, { xcx_qrcode: '', weixin_zhifu: '/code.png' })
  const app = await startApp('/pages/min/yisuse/shangchuan', {}, { as: ANCHOR, world })
  phone.willChoose(picture())
  for (const text of ['删除图片', '添加图片', '确定', '提交']) await app.tap(text)
  expect(memberById(3)).toMatchObject({ xcx_qrcode: expect.stringMatching(/./), weixin_zhifu: '' })
  expect(currentMember()?.xcx_qrcode).toBe(memberById(3)!.xcx_qrcode)
})

test("a late reply does not put one member's record under the next login", async () => {
  const late = async () => (await pause(500), { code: 1, response_data: recordOf(memberById(2)!) })
  const app = await startApp('/pages/min/yisuse/shangchuan', {}, { as: COUNSELLOR, replies: { '/get_edit_qrcode': late } })
  await app.tap('提交')
  setTokenStorage(tokenOf(memberById(1)!))
  setUserInfo(recordOf(memberById(1)!))
  await app.wait(600)
  expect(currentMember()?.id).toBe(1)
})

test('the poster can be shared once it has been saved', async () => {
  const app = await startApp('/pages/min/invited', {}, { as: CLIENT })
  await app.tap('分享')
  expect(app.toast()).toBe('请先保存图片')
  await app.tap('保存')
  await app.wait(500)
  expect([app.toast(), phone.saved.length]).toEqual(['保存成功', 1])
  await app.tap('分享')
  expect(app.text()).toContain('取消')
})
