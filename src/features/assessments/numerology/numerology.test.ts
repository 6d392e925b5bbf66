import { CLIENT, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { chartOf } from './chart'

const CHART = '/pages/home/tarot-cards/harmoniousArk'
const FREE = '/pages/home/tarot-cards/freeInterpretation'
const INTERPRET = '/Tarot/getJointPasswordList'
const JOINT = '652,191,213,527,628,876,134,235,459,112,911,213'

test('15 May 1990, digit for digit', () => {
  const { jointNums, ...numbers } = chartOf('19900515')!
  const written = Object.entries(numbers).map(entry => entry.join(''))
  expect(written.join(' ')).toBe(
    'AB15 CD05 EF19 GH90 I6 J5 K1 L9 M2 N1 O3 P5 Q4 R9 S7 T8 U6 V2 W1 X3 inner6 outer9 subconscious9 late213',
  )
  expect(jointNums.join()).toBe(JOINT)
})

test.for(['', '1990051', '199005155', '1990-5-1', ' 1990051'])('"%s" has no chart', birthday => {
  expect(chartOf(birthday)).toBeUndefined()
})

test('a zero is shown as one, and seven digits empty the chart', async () => {
  const app = await startApp(CHART, { appraisal_id: 92 }, { as: CLIENT })
  await app.type('公历生日', '20000101')
  expect(app.text()).toMatch(/426晚年数字.*022/)
  expect(app.text()).not.toContain('*')
  await app.type('公历生日', '2000010')
  await app.tap('免费解读')
  expect(app.text()).toContain('*晚年数字')
  expect([app.toast(), app.route()]).toEqual(['请填写正确的生日', CHART])
})

test('the chart goes to the interpretation outside the address, and that is ordered whole, without a question', async () => {
  const app = await startApp(CHART, { appraisal_id: 92 }, { as: CLIENT })
  await app.type('公历生日', '19900515')
  await app.tap('免费解读')
  expect(app.query()).toEqual({ appraisal_id: '92' })
  const codes = { personality: '3', heart: '6', circumcenter: '9', subconscious: '9', later: '213', unite: JOINT }
  expect(app.requests(INTERPRET)[0]!.fields).toMatchObject(codes)
  expect(app.text()).toContain('您的生命数字是3\u200C：')

  for (const text of ['深度解读', '去支付']) await app.tap(text)
  const { connect, tarot } = app.requests('/creatAppraisalOrder')[0]!.fields
  expect(connect).toBeUndefined()
  expect(JSON.parse(tarot!)).toMatchObject({ appraisal_id: '92', heart: { content1: expect.stringContaining('关怀') } })
})

test('a chart in the address is read; an unreadable one asks and orders nothing', async () => {
  const read = await startApp(FREE, { appraisal_id: 92, result: JSON.stringify(chartOf('19900515')) }, { as: CLIENT })
  expect(read.requests(INTERPRET)[0]!.fields.unite).toBe(JOINT)
  const forged = await startApp(FREE, { appraisal_id: 92, result: '{"O":3}' }, { as: CLIENT })
  expect(forged.requests(INTERPRET)).toEqual([])
  expect(forged.text()).not.toContain('深度解读')
})
