import { memberById } from '@server/world/account/members'
import { latestSubmission } from '@server/world/assessments/submissions'
import { testOrder, waitingOrders } from '@server/world/assessments/testOrders'
import { createOrder, settle } from '@server/world/orders/orders'
import { answerWith } from '@test/answering'
import { CLIENT, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { PayType } from '@/features/money/payment/payTypes'
import { questionList, submitAnswers } from './api'

const SHEET = '/pages/answer/components/appraisal/components/datiyemian'
const REVIEW = '/pages/answer/components/appraisal/components/questionsList'
const SUBMIT = '/Evaluation/question_submit'

test.for([
  ['AAAAA', /总得分-5.*较低/],
  ['DDDCD', /总得分-19.*较高/],
] as const)('%s is handed in once, scored, and can be looked at but not changed', async ([letters, result]) => {
  const app = await startApp(SHEET, { id: 7, is_pay: 0 }, { as: CLIENT })
  await answerWith(app, letters)
  expect(app.toast()).toBe('答题完成，已交卷！')
  await app.wait(800)
  expect([app.routes(), app.text()]).toEqual([['/pages/Personalreport/index'], expect.stringMatching(result)])

  await app.tap('答题记录')
  await app.tap('B')
  expect([app.query(), app.all('[aria-checked=true] i').map(one => one.textContent)]).toEqual([{}, [letters[0]]])
  expect(app.requests(SUBMIT)).toHaveLength(1)
})

test('no question is passed over, hasty taps are dropped, and an answer can be changed', async () => {
  const app = await startApp(SHEET, { id: 7 }, { as: CLIENT })
  await app.tap('下一题')
  expect(app.toast()).toBe('请选择答案')
  await app.tap('A')
  await app.wait(900)
  await app.tap('D')
  await app.tap('上一题')
  expect([app.text(), app.find('答题进度').getAttribute('aria-valuenow')]).toEqual([expect.stringContaining('1/5'), '20'])
  await answerWith(app, 'CBBBB')
  const sent: { useranswer: string }[] = JSON.parse(app.requests(SUBMIT)[0]!.fields.content!)
  expect(sent.map(one => one.useranswer).join('')).toBe('CBBBB')
})

test('a tap counts again after a lost connection, but not while a submission is under way', async () => {
  const app = await startApp(SHEET, { id: 7 }, { as: CLIENT, replies: { [SUBMIT]: 'offline' } })
  await answerWith(app, 'AAAAA')
  app.reply(SUBMIT, () => new Promise(() => {}))
  await answerWith(app, 'BC')
  expect(app.requests(SUBMIT)).toHaveLength(2)
})

test('answers that have not reached the server are kept, and handed in with a button', async () => {
  const app = await startApp(SHEET, { id: 7 }, { as: CLIENT, replies: { [SUBMIT]: 'offline' } })
  await answerWith(app, 'AAAAA')
  app.reply(SUBMIT, 'normal')
  await app.open(SHEET, { id: 7 })
  await app.tap('交卷')
  expect(app.toast()).toBe('答题完成，已交卷！')
})

test.for([
  [{ id: 5, is_pay: 0, istype: 2 }, 'normal', '/pages/result/index', { id: '5', istype: '2' }],
  [{ id: 5, is_pay: 1 }, 'normal', '/pages/Personalreport/index', { id: '5', istype: '0', submit_id: expect.any(String) }],
  [{ id: 7, istype: 2 }, 'refused', '/pages/result/index', { id: '7' }],
] as const)('%j, with a server that is %s, leads to %s', async ([query, mood, route, handed]) => {
  const app = await startApp(SHEET, query, { as: CLIENT, replies: { [SUBMIT]: mood } })
  await answerWith(app, 'AAAAA')
  await app.wait(1000)
  expect([app.routes(), app.query()]).toEqual([[route], handed])
})

test('a bought test whose reply was lost leads to its report at the next tap', async () => {
  const world = () =>
    settle(createOrder(testOrder, memberById(1)!, { title: '', fen: 990, detail: { testId: 3 } }), PayType.coins)
  const app = await startApp('/pages/seachGo/index', {}, { as: CLIENT, world })
  const { sn } = waitingOrders(1)[0]!
  await app.open(SHEET, { id: 3, is_pay: 1, sn })
  const content = JSON.stringify((await questionList({ id: 3 })).response_data?.lists?.map(one => ({ ...one, useranswer: 'A' })))
  await submitAnswers({ appraisal_id: 3, content, cepin: 0, istype: 0, chat_appraisal_id: 0, sn })
  const { id } = latestSubmission(1, 3)!

  await answerWith(app, 'AAAAA')
  await app.wait(800)
  expect(app.query()).toEqual({ id: '3', istype: '0', submit_id: String(id) })
})

test('the report waits for a page that has opened over the sheet', async () => {
  const app = await startApp(SHEET, { id: 7 }, { as: CLIENT })
  await answerWith(app, 'AAAAA')
  await app.open(REVIEW)
  await app.wait(800)
  expect(app.routes()).toEqual([SHEET, REVIEW])
  await app.back()
  expect(app.routes()).toEqual(['/pages/Personalreport/index'])
})

test('a test that is sold first gives no questions unbought', async () => {
  const app = await startApp(SHEET, { id: 3, is_pay: 1 }, { as: CLIENT })
  expect(app.text()).toContain('请先购买该测评')
})

test.for([
  ['[{"id":1,"title":"睡得好吗","option_json":[null,{"o_p":"A"}]},null]', '1、睡得好吗'],
  ['{"id":', '暂无答题记录'],
])('a review of %s shows %s', async ([list, text]) => {
  expect((await startApp(REVIEW, { list })).text()).toContain(text)
})
