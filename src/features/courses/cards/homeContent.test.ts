import { showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h, ref } from 'vue'
import type { CourseListItem } from './api'
import HomeContent from './HomeContent.vue'

test.for([
  [22, '.course'],
  [9, '.tile'],
] as const)('layout %i fills when its rows arrive, and reports every "更多"', async ([pages_type, card]) => {
  const rows = ref<CourseListItem[]>([])
  const asked: unknown[] = []
  const content_data = { type: 1, title: '专题' }
  const app = await showPart(() =>
    h(HomeContent, { content_data, data_list: rows.value, pages_type, onOn_type: (...said) => asked.push(said) }),
  )
  rows.value = [{ id: 1, title: '好眠', price: 0 }]
  await app.tap('更多')
  await app.tap('更多')
  expect([app.all(card).length, asked]).toEqual([
    1,
    [
      [1, '专题'],
      [1, '专题'],
    ],
  ])
})
