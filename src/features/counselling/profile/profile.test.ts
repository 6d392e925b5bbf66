import { memberById } from '@server/world/account/members'
import { habitsOf } from '@server/world/counselling/openSettings'
import { affiliations } from '@server/world/stores/affiliations'
import { expect, test } from 'vitest'
import { pause } from '@/core/time'
import { PROFILE } from '@/features/kit/routes/openProfile'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { payInCoins } from '@test/booking'
import { checkOut } from '@test/paying'
import { peer } from '@test/peers'
import { chatCardOf, posterOf, shareDataOf, WorkKind } from './businessCard'

test('nothing of a layout shows before the profile has told which', async () => {
  const late = async () => (await pause(500), { code: 1, data: { pattern: 1, name: '苏静宜' } })
  const app = await startApp(PROFILE, { member_id: 2 }, { as: CLIENT, replies: { '/AppMember/getIdentity': late } })
  expect(app.text()).not.toContain('粉丝')
  await app.wait(600)
  expect(app.text()).toMatch(/苏静宜.*帮助人数.*专栏/)
})

test('who is gone is told of in the place of their profile, and not in a toast as well', async () => {
  const app = await startApp(PROFILE, { member_id: 99_999 }, { as: CLIENT })
  await app.wait(1000)
  expect([app.text(), app.requests('/getAllProjectV1').length, app.toast()]).toEqual([
    expect.stringContaining('用户不存在'),
    1,
    undefined,
  ])
})

test.for([
  ['立即咨询', true],
  ['立即下单', false],
] as const)('with a counsellor who accepts by hand, what "%s" orders waits for them: %s', async ([button, waits]) => {
  const world = () => void (habitsOf(2).acceptsByHand = true)
  const app = await startApp(PROFILE, { member_id: 2, tab_index: 3 }, { as: CLIENT, world })
  await app.tap(button)
  expect([app.text().includes('确认订单'), app.text().includes('需咨询师手动确认接单')]).toEqual([true, waits])
})

test('the price of a discounted service on its card is the one that is taken', async () => {
  const world = () => void Object.assign(memberById(1)!, { coins: 50_000 })
  const app = await startApp(PROFILE, { member_id: 105, tab_index: 3 }, { as: CLIENT, world })
  await peer('105')
  expect(app.text()).toMatch(/慢慢长出自信.*¥79.20/)
  await app.tap('立即咨询')
  await checkOut(app)
  await payInCoins(app)
  expect(memberById(1)!.coins).toBe(50_000 - 7920)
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
  expect(posterOf({ nickname: '阿禾', sign: '' }, 6).views!.map(({ text }) => text)).toContain('爱在Quarnivox，陪伴你的心声')
  expect(JSON.parse(chatCardOf({}, WorkKind.course, { id: 1, images: ['a', 'b'] }).extension).imageUrl).toBe('a')
})

test('a link names the member shown and whoever shares it', () => {
  const tag_arr = [{ tag_name: '焦虑' }, { tag_name: '失眠' }]
  expect(shareDataOf({ name: '苏静宜', tag_arr, sign: '' }, 2, 1)).toMatchObject({
    title: '爱在Quarnivox，陪伴你的心声',
    label: '【苏静宜】焦虑|失眠',
    href: expect.stringMatching(/consult_details\?member_id=2&from_member_id=1$/),
  })
  expect(shareDataOf({ nickname: '林晓' }, 1).label).toBe('林晓')
})

test.for([
  ['a stranger', { member_id: 2 }, CLIENT, /Quarni商城 ?\d+粉丝.*直播记录 ?发消息/],
  ['a buyer', { member_id: 101 }, '13800000201', /已购买/],
  ['the counsellor', {}, COUNSELLOR, /绑定商城 开通特权 我的动态.*直播记录 ?Quarni商城/],
  ['a member asked for services', { member_id: 1, tab_index: 3 }, COUNSELLOR, /发消息.*个人介绍慢慢来.*今天的三件小事/],
] as const)('what %s finds', async ([, query, as, seen]) => {
  expect((await startApp(PROFILE, query, { as })).text()).toMatch(seen)
})

test('an order carries the referrer and the store that the profile was opened through', async () => {
  const query = { member_id: 2, tab_index: 3, from_member_id: 3, store_id: 1, sss_sss: 888 }
  const app = await startApp(PROFILE, query, { as: CLIENT, world: () => (affiliations()[3]!.counsellorId = 2) })
  await peer('2')
  await app.tap('立即咨询')
  app.all('[role=checkbox]')[0]!.click()
  await app.tap('立即下单')
  expect(app.requests('/create_order')[0]?.fields).toMatchObject({ from_id: '3', store_id: '1' })
})

test('back from another tab, the works start with the posts again', async () => {
  const app = await startApp(PROFILE, { member_id: 3, tab_index: 4 }, { as: CLIENT })
  await app.tap('评价')
  await app.tap('专栏')
  expect(app.requests('/getAllProjectV1').map(({ fields }) => fields.type_id)).toEqual(['4', '1'])
})

test('a service goes into the chat once, however often it is tapped', async () => {
  const query = { isfalg: 58, tab_index: 3, groupID: 1, grType: 'C2C', from_member_id: 2 }
  const app = await startApp(PROFILE, query, { as: COUNSELLOR })
  const client = await peer('1')
  await app.tap('发送')
  await app.tap('发送')
  expect(app.toast()).toBe('分享成功')
  expect(client.heard.received).toHaveLength(1)
  expect(JSON.stringify(client.heard.received[0])).toMatch(/onlineCounselDetail\?id=1001&from_member_id=2.*【苏静宜】/)
})

test('a visit leaves a footprint', async () => {
  const app = await startApp(PROFILE, { member_id: 104 }, { as: COUNSELLOR })
  await app.open('/pages/min/my/footprint')
  expect(app.text()).toContain(memberById(104)!.nickname)
})
