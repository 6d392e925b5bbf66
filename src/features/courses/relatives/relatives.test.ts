import { campById } from '@server/world/courses/camps'
import { relatives } from '@server/world/courses/relatives'
import { ANCHOR, CLIENT, startApp } from '@test/app'
import { sentTwice } from '@test/network'
import { expect, test } from 'vitest'
import { removeRelative, signIntoCamp } from './api'

const LIST = '/pages/min/Belv_style_relatives/index'
const FORM = '/pages/min/Belv_style_relatives/add'
/** One relative, 陈安, is signed in already. */
const CHOICE = { istype: 2, nums: 3, open_id: 1 }

test('as many are ticked as the camp takes, and exactly those are signed in', async () => {
  const app = await startApp(LIST, CHOICE, { as: ANCHOR })
  const ticked = () => app.all('[aria-checked=true]').map(one => one.textContent!.trim().slice(0, 3))
  for (const name of ['李慧敏', '陈沐', '陈国栋']) await app.tap(name)
  expect(app.toast()).toBe('最多可添加3人')
  expect(ticked()).toEqual(['陈安1', '李慧敏', '陈沐1'])

  await app.tap('添加亲属')
  await app.type('请输入亲属姓名', '陈小雨')
  await app.type('请输入亲属电话', '13900000039')
  await app.tap('添加亲属')
  await app.wait(1000)
  expect(app.text()).toContain('陈小雨')
  expect(ticked()).toHaveLength(3)

  // Whoever is deleted isn't chosen any more.
  for (const [text, nth] of [
    ['删除', 1],
    ['是', 0],
    ['陈国栋', 0],
    ['提交', 0],
  ] as const)
    await app.tap(text, nth)
  expect(app.toast()).toBe('添加成功')
  const named = relatives().filter(({ id }) => campById(1)!.signedIn.has(id))
  expect(named.map(({ name }) => name)).toEqual(['李慧敏', '陈沐', '陈国栋'])
})

test.for([
  ['  ', '13900000039', '请输入亲属姓名'],
  ['陈小雨', '1390000', '电话输入错误'],
  ['陈小雨', '13900000', '添加成功'],
] as const)('"%s" with "%s": %s', async ([name, mobile, told]) => {
  const app = await startApp(FORM, {}, { as: ANCHOR })
  await app.type('请输入亲属姓名', name)
  await app.type('请输入亲属电话', mobile)
  await app.tap('添加亲属')
  expect(app.toast()).toBe(told)
})

test('an edited relative keeps their place, and no address tells who it is', async () => {
  const app = await startApp(LIST, {}, { as: ANCHOR })
  await app.tap('编辑', 1)
  expect(app.query()).toEqual({ types: '2' })
  await app.type('亲属姓名', '李慧')
  await app.tap('提交')
  await app.wait(1000)
  expect(app.text()).toMatch(/陈安.*李慧13900000032.*陈沐/)
})

test('a deletion that arrives twice is still one', async () => {
  const app = await startApp(LIST, {}, { as: ANCHOR, replies: { delMyBelvStyleData: sentTwice(removeRelative) } })
  for (const text of ['删除', '是']) await app.tap(text)
  expect(app.toast()).toBe('删除成功')
  expect(app.text()).not.toMatch(/陈安|你是否要删除吗/)
})

test("nobody signs in somebody else's relative, or more than the camp takes", async () => {
  await startApp(LIST, {}, { as: CLIENT })
  const value = relatives()
    .map(({ id }) => id)
    .join()
  await signIntoCamp({ id: 1, value })
  expect([...campById(1)!.signedIn]).toEqual([7400])
  await startApp(LIST, {}, { as: ANCHOR })
  expect(await signIntoCamp({ id: 1, value })).toMatchObject({ code: 0, msg: '最多可添加3人' })
})

test.for([
  [ANCHOR, '20000', '¥200.00'],
  // No relatives of theirs are known.
  [CLIENT, '30000', '¥300.00'],
] as const)("the programme's list offers %s a service for %s fen, and so does its page", async ([as, price_new, shown]) => {
  const app = await startApp('/pages/min/Belv_style_relatives/belv_list', {}, { as })
  await app.type('搜索...', '陪你走出')
  await app.tap('搜索')
  await app.tap('陪你走出情绪低谷')
  expect(app.query()).toMatchObject({ relatives: '1', price_new })
  expect(app.text()).toContain(shown)
})
