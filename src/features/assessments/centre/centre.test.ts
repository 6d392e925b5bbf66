import { type App, CLIENT, startApp } from '@test/app'
import { phone } from '@test/phone'
import { expect, test } from 'vitest'

const CENTRE = '/pages/NewEvaluation/index'
const LIST = '/Evaluation/appraisal_list'
const asked = (app: App) => app.requests(LIST).map(({ fields }) => fields)

test('the class of 21 comes as two pages, an empty one says so, and a card hands the sharer on', async () => {
  const app = await startApp(CENTRE, { from_member_id: 7 })
  expect(app.all('article')).toHaveLength(20)
  await app.scrollToEnd()
  expect([app.all('article').length, app.text()]).toEqual([21, expect.stringContaining('没有更多了~')])
  expect(asked(app)).toMatchObject([1, 2].map(page => ({ page: String(page), limit: '20', classid: '89', keyword: '' })))
  await app.tap('人际')
  expect(app.text()).toContain('暂无测评')
  await app.tap('情感')
  await app.tap('依恋类型测试')
  expect(app.query()).toEqual({ id: '3', isType: '0', from_member_id: '7' })
})

test.for(['我的测评', '分享'])('"%s" asks a visitor to sign in', async control => {
  const app = await startApp(CENTRE)
  await app.tap(control)
  await app.wait(500)
  expect(app.route()).toBe('/pages/login/new_login/login')
})

test('the readings lead to their pages, and sharing them earns points', async () => {
  const app = await startApp('/pages/NewEvaluation/Tarotconsultant', {}, { as: CLIENT })
  await app.pullDown()
  expect(app.requests('/getAppraisalList').map(({ fields }) => fields.classid)).toEqual(['0', '89'])
  await app.tap('分享')
  await app.tap('微信好友')
  expect(phone.copied[0]).toContain('#/pages/NewEvaluation/Tarotconsultant?from_member_id=1')
  expect(app.requests('/shareTaskIntegral')[0]?.fields.type).toBe('3')
  await app.wait(2000)
  await app.tap('塔罗牌解读')
  expect(app.text()).toMatch(/^塔罗解读.*神秘卡牌/)
})

test('the class page opens on the class that it is given, keeps what it has loaded, and shares the current one', async () => {
  const app = await startApp('/pages/NewEvaluation/tab-it/tab-it', { ids: 3, index: 0, from_member_id: 2 }, { as: CLIENT })
  expect(app.text()).toContain('依恋类型测试')
  for (const tab of ['职场', '健康', '职场']) await app.tap(tab)
  expect(asked(app)).toMatchObject([{ classid: '3', keywords: '' }, { classid: '4' }])
  await app.tap('分享')
  await app.tap('微信好友')
  expect(phone.copied[0]).toContain('tab-it?ids=4&index=3&from_member_id=1')
  await app.tap('职业倦怠评估')
  expect(app.query()).toMatchObject({ id: '5', from_member_id: '0' })
})

test('a search replaces the list', async () => {
  const app = await startApp('/pages/seachGo/index')
  expect(app.all('article')).toHaveLength(10)
  await app.tap('依恋')
  expect(asked(app)[1]).toMatchObject({ page: '1', num: '10', keyword: '依恋' })
  expect(app.all('article').map(card => card.textContent)).toEqual([expect.stringMatching(/趣味测评依恋类型测试.*9\.90/)])
  await app.tap('依恋类型测试')
  expect(app.query()).toEqual({ id: '3' })
})

test('a refusal leaves the activity its title and its tests', async () => {
  const app = await startApp('/pages/NewEvaluation/activity-it/activity-it', { istype: 2 })
  app.reply(LIST, 'refused')
  await app.pullDown()
  expect(app.text()).toMatch(/认识自己月.*焦虑水平自测.*免费测/)
})

test('the class browser starts on the class that it is given, and a test opens', async () => {
  const app = await startApp('/pages/NewEvaluation/New_other/allClass_new', { ids: 3, index: 2 })
  expect(app.all('[aria-current=true]').map(one => one.textContent?.trim())).toEqual(['情感'])
  expect(app.all('section').map(one => one.querySelectorAll('article').length)).toEqual([10, 2, 2, 2, 1, 0])
  await app.tap('养育风格测试')
  expect(app.query()?.id).toBe('6')
})
