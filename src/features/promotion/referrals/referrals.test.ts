import { memberById } from '@server/world/members'
import { expect, test } from 'vitest'
import { register } from '@/features/account/registration/api'
import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'

test('whoever registers through the code counts for its owner', async () => {
  const app = await startApp('/pages/min/invited', {}, { as: CLIENT })
  expect(app.text()).toContain('推广人数: 3 人')
  await register({ mobile: '13900000001', code: '888888', nickname: '新人', phonecode: '86', from_member_id: '1' })
  await app.tap('推荐人')
  await app.back()
  expect(app.text()).toContain('推广人数: 4 人')
})

test.for([
  [ANCHOR, 3, '请先上传二维码再进行提交'],
  [COUNSELLOR, 2, '提交成功'],
] as const)('the codes of %s are saved only with the personal one', async ([as, id, told]) => {
  const app = await startApp(
    '/pages/min/yisuse/shangchuan',
    {},
    { as, world: () => (memberById(id)!.weixin_zhifu = '/code.png') },
  )
  await app.tap('提交')
  expect(app.toast()).toBe(told)
})
