import { showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h } from 'vue'
import EvaluationCard from './EvaluationCard.vue'
import ReadingTypes from './ReadingTypes.vue'

const DETAIL = '/pages/Populardetails/index'
const row = { id: 4, title: '睡眠', info: '简介', browse: 12, price: 990, price_txt: '限免', addtime: '03-07' }

test.for([
  [0, '简介已有12人测过¥9.90', DETAIL, { id: '4', isType: '0', from_member_id: '0' }],
  ['1', '简介已有12人测过发送', DETAIL, { id: '4', isType: '1', from_member_id: '0' }],
  [2, '简介已有12人测过限免', DETAIL, { id: '4', isType: '2', from_member_id: '0' }],
  [3, '分享时间：03-07已有12人测过', '/pages/NewEvaluation/q-user/q-user', { chat_appraisal_id: '4' }],
] as const)('listed as %s a test reads %s', async ([isType, text, route, query]) => {
  const app = await showPart(() => h(EvaluationCard, { row, isType }))
  app.standIn(route)
  expect(app.all('article')[0]?.textContent).toBe(`睡眠${text}`)
  await app.tap('睡眠')
  expect([app.route(), app.query()]).toEqual([route, query])
})

test('sending a test does not open it', async () => {
  let sent = 0
  const app = await showPart(() => h(EvaluationCard, { row, isType: 1, onShare: () => sent++ }))
  app.standIn(DETAIL)
  await app.tap('发送')
  expect([sent, app.routes().length]).toEqual([1, 1])
})

test('a reading leads to its interpreters only where there are any', async () => {
  const readings = () => h(ReadingTypes, { rows: [{ id: 92, title: '生命数字', price: 0, count: 0, verif_type: 12 }] })
  const none = await showPart(readings, { mood: 'empty' })
  expect(none.all('li')[0]?.textContent).toBe('生命数字免费')

  const app = await showPart(readings)
  app.standIn('/pages/home/zixun/index')
  expect(app.text()).toContain('数字心理咨询师')
  await app.tap('查看所有咨询师 >>')
  expect(app.query()).toMatchObject({ istype: '14', type_type: '71', verif_type: '12' })
})
