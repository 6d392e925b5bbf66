import { type App, startApp } from '@test/app'
import { expect, test } from 'vitest'

const ONLINE = '/pages/counsel/onlineCounsel/index'
const OFFLINE = '/pages/counsel/offlineCounsel/index'
const SEARCH = '/subscribe/subscribe/subscribe_search'

const asked = (app: App) => app.requests(SEARCH).map(one => one.fields)
async function taps(app: App, ...texts: string[]) {
  for (const text of texts) await app.tap(text)
  await app.wait(400)
}

test.for([ONLINE, OFFLINE] as const)('%s: only "确定" changes the list, and to all that is marked', async route => {
  const app = await startApp(route)
  await taps(app, '筛选', '200-500', '恋爱婚姻', '失恋', '取消')
  expect([asked(app).length, app.all('.tile').length]).toEqual([1, 20])

  await taps(app, '筛选')
  expect(app.all('[aria-pressed=true]').map(chip => chip.textContent.trim())).toEqual(['不限', '不限', '不限'])
  await taps(app, '恋爱婚姻', '失恋', '200-500', '情绪压力', '失眠', '确定')
  expect(asked(app)[1]).toMatchObject({ class_id: '1', c_class_id: '13', lower_limit: '20000', upper_limit: '50000', page: '1' })

  await taps(app, '筛选', '亲子教育', '确定')
  expect(asked(app)[2]).toMatchObject({ class_id: '3', c_class_id: '0', lower_limit: '20000' })
})

test.for([
  [ONLINE, { type: '1', class_id: '2' }, ['话题子分类', '起步价']],
  [OFFLINE, { type: '2', class_id: '0', a_city_id: '2' }, ['话题分类', '话题子分类', '起步价']],
] as const)('%s opened on a class', async ([route, fields, groups]) => {
  const app = await startApp(route, { class_id: 2, open_name: '感情' }, { stored: { local_city_id: 2 } })
  expect(asked(app)).toMatchObject([{ ...fields, num: '20', upper_limit: '' }])
  await taps(app, '筛选')
  expect(app.all('.popup h2').map(heading => heading.textContent)).toEqual(groups)
  expect(app.all('.popup section')[0]!.textContent).toMatch(/不限\s*亲密关系/)
})

test('a card opens its service, and a refusal is told', async () => {
  const app = await startApp(ONLINE)
  await app.tap('和焦虑好好相处')
  expect([app.route(), app.query()]).toEqual(['/pages/counsel/onlineCounsel/onlineCounselDetail', { id: '1001' }])
  await app.back()
  app.reply(SEARCH, { error_code: 1, error_msg: '稍后再试' })
  await app.scrollToEnd()
  expect([app.toast(), app.all('.tile').length]).toEqual(['错误：稍后再试', 20])
})
