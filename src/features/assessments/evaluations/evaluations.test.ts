import { CLIENT, showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h } from 'vue'
import EvaluationCard from './EvaluationCard.vue'
import ReadingTypes from './ReadingTypes.vue'

const row = { id: 4, title: '睡眠', info: '简介', browse: 12, price: 990, price_txt: '限免', addtime: '03-07' }

test.for([
  [0, '简介已有12人测过¥9.90', '睡眠质量评估'],
  ['1', '简介已有12人测过发送', '睡眠质量评估'],
  [2, '简介已有12人测过限免', '睡眠质量评估'],
  [3, '分享时间：03-07已有12人测过', '测评列表'],
] as const)('listed as %s a test reads %s, and opens %s', async ([isType, text, shown]) => {
  const app = await showPart(() => h(EvaluationCard, { row, isType }), { as: CLIENT })
  expect(app.all('article')[0]?.textContent).toBe(`睡眠${text}`)
  await app.tap('睡眠')
  expect(app.text()).toContain(shown)
})

test('sending a test does not open it', async () => {
  let sent = 0
  const app = await showPart(() => h(EvaluationCard, { row, isType: 1, onShare: () => sent++ }))
  await app.tap('发送')
  expect([sent, app.routes().length]).toEqual([1, 1])
})

test('a reading leads to its interpreters only where there are any', async () => {
  const readings = () => h(ReadingTypes, { rows: [{ id: 92, title: '生命数字', price: 0, count: 0, verif_type: 12 }] })
  const none = await showPart(readings, { mood: 'empty' })
  expect(none.all('li')[0]?.textContent).toBe('生命数字免费')

  const app = await showPart(readings)
  expect(app.text()).toContain('数字心理咨询师')
  await app.tap('查看所有咨询师 >>')
  expect([app.query(), app.text()]).toMatchObject([{ verif_type: '12' }, expect.stringContaining('贺南山')])
})
