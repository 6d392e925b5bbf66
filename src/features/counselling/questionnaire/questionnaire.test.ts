import { memberById } from '@server/world/account/members'
import { counsellorById } from '@server/world/counselling/counsellors'
import { NEWCOMER, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { HOME } from '@/platform/pageTable'
import { recommendedServices } from './api'

const QUESTIONNAIRE = '/pages/Questionnaire/QuestionnaireAnswers/QuestionnaireAnswers'
const LISTENING = '/pages/Questionnaire/Listening/Listening'

test.for([
  [{}, QUESTIONNAIRE, '问卷评估'],
  [{ type: 2 }, '/pages/min/authentication/my_authentication', '我的认证'],
] as const)('the profile with %j asks for each entry in turn, then leads on', async ([query, next, title]) => {
  const world = () => void (memberById(4)!.birthday = '')
  const app = await startApp('/pages/Questionnaire/Improve/Improve', query, { as: NEWCOMER, world })
  const told = []
  for (const entry of ['您的生日', '城市', '性别']) {
    await app.tap('确定')
    told.push(app.toast())
    await app.tap(entry)
    await app.tap(entry === '您的生日' ? '确认' : '确定')
  }
  await app.tap('确定')
  await app.wait(800)
  expect([told, app.routes()]).toEqual([['请选择您的生日', '请选择城市', '请选择性别'], [next]])
  expect(app.text().startsWith(title)).toBe(true)
  expect(app.requests('setPerfectAccount')[0]!.fields).toMatchObject({ birthday: '1980-01-01', sex: '1', city_id: '2' })
})

test('each answer counts once, a refused one can be given again, and they decide the recommendation', async () => {
  const app = await startApp(QUESTIONNAIRE, {}, { as: NEWCOMER })
  await app.tap('1分钟')
  await app.tap('职场发展')
  await app.wait(600)
  app.mood('refused')
  await app.tap('恋爱婚姻')
  app.mood('normal')
  for (const answer of ['亲子教育', '都可以']) {
    await app.wait(600)
    await app.tap(answer)
  }
  expect(app.toast()).toBe('分析中')
  expect(app.requests('getProblemPaper').map(({ fields }) => `${fields.sowhat}:${fields.answer_id}`)).toEqual([
    ':0',
    '1:2',
    '1:3',
    '2:3',
  ])
  await app.wait(1000)
  await app.back()
  const { data = [] } = await recommendedServices({ num: 6 })
  expect([app.routes(), data.length, counsellorById(data[0]!.member_id)?.classId]).toEqual([[LISTENING], 6, 3])
})

test('five lengths at most are offered, and "跳过" always leads on', async () => {
  const data = [...'1234567'].map(id => ({ type_id: id, type_title: `${id}分钟` }))
  const replies = { getProblemType: { code: 1, data }, getMyRecommend: { code: 1, data: [] } }
  const app = await startApp(QUESTIONNAIRE, {}, { as: NEWCOMER, replies })
  expect(app.text()).toMatch(/5分钟$/)
  await app.tap('跳过')
  expect(app.text()).toContain('暂无推荐咨询师')
  await app.tap('跳过')
  expect(app.routes()).toEqual([HOME])
})
