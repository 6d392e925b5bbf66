import { showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h } from 'vue'
import ConsultatsNavNew from './ConsultatsNavNew.vue'
import HomeNav from './HomeNav.vue'
import HomeNavNew from './HomeNavNew.vue'

const COURSE_TAB = '/pages/new_class/index'
const entries = (count: number, column_url = '') =>
  Array.from({ length: count }, (_, index) => ({ column_title: `入口${index}`, column_url }))

test.for([
  [4, 0],
  [5, 2],
  [8, 2],
  [9, 3],
] as const)('%i entries get %i dots, and four show', async ([count, dots]) => {
  const app = await showPart(() => h(HomeNavNew, { icons: entries(count) }))
  expect([app.all('.dots > i').length, app.all('.place').length]).toEqual([dots, 4])
})

test('an escaped ampersand reaches the page as a separator', async () => {
  const app = await showPart(() =>
    h(HomeNavNew, { icons: entries(1, '/pages/home/zixun/index?open_name=失眠&amp;open_type=13') }),
  )
  await app.tap('入口0')
  expect(app.text()).toMatch(/^客服地区失眠.*失眠/)
})

test.for([HomeNavNew, ConsultatsNavNew])('a link to a tab, strip %#', async strip => {
  const app = await showPart(() => h(strip, { icons: entries(1, COURSE_TAB) }))
  await app.tap('入口0')
  expect([app.routes(), app.text()]).toEqual([[COURSE_TAB], expect.stringMatching(/^搜索你感兴趣的课程/)])
})

test('the row cuts a title after five characters', async () => {
  const app = await showPart(() => h(HomeNav, { plate_label_3: [{ column_title: '一二三四五六七' }] }))
  expect(app.all('.place')[0]!.textContent).toBe('一二三四五')
})
