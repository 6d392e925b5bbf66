import { expect, test } from 'vitest'
import { pause } from '@/core/time'
import { PROFILE } from '@/features/counselling/counsellors/routes'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { chatCardOf, posterOf, WorkKind } from './businessCard'

test('nothing of a layout shows before the profile has told which', async () => {
  const late = async () => (await pause(500), { code: 1, data: { pattern: 1, name: '苏静宜' } })
  const app = await startApp(PROFILE, { member_id: 2 }, { as: CLIENT, replies: { '/AppMember/getIdentity': late } })
  expect(app.text()).not.toContain('粉丝')
  await app.wait(600)
  expect(app.text()).toMatch(/苏静宜.*帮助人数.*专栏/)
})

test('following is told, and sends no kind', async () => {
  const app = await startApp(PROFILE, { member_id: 104, tab_index: 3 }, { as: CLIENT })
  await app.tap('+ 关注')
  expect([app.toast(), app.requests('/attention_operation')[0]?.fields.type]).toEqual(['关注成功', undefined])
  expect(app.text()).toMatch(/已关注.*立即咨询/)
})

test('only the counsellor can hide an evaluation', async () => {
  const own = await startApp(PROFILE, {}, { as: COUNSELLOR })
  await own.tap('评价')
  await own.tap('隐藏')
  expect([own.toast(), own.text().includes('取消隐藏')]).toEqual(['隐藏成功', true])

  const other = await startApp(PROFILE, { member_id: 2 }, { as: CLIENT })
  await other.tap('评价')
  expect(other.text()).toContain('【咨询】')
  expect(other.text()).not.toContain('隐藏')
})

test("the poster centres its badges in rows of four, and a course's card takes its first picture", () => {
  const views = posterOf({ verify_types: [1, 3, 4, 10, 11] }, 2).views!
  const boxes = views.filter(({ type, css }) => type === 'view' && css?.width === '110rpx')
  expect(boxes.map(({ css }) => css?.left)).toEqual(['80rpx', '210rpx', '340rpx', '470rpx', '275rpx'])
  expect(views.find(({ type }) => type === 'qrcode')?.text).toMatch(/consult_details\?member_id=2$/)
  expect(JSON.parse(chatCardOf({}, WorkKind.course, { id: 1, images: ['a', 'b'] }).extension).imageUrl).toBe('a')
})
