import { showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h } from 'vue'
import type { Route } from '@/platform/pageTable'
import type { Activity } from './api'
import AVote from './AVote.vue'

const card = (own: Partial<Activity>, istype = 2) =>
  showPart(() => h(AVote, { vote_list: [{ id: 7, title: '标题', signup: 0, ...own }], istype }))

test.for<[Partial<Activity>, number, string]>([
  [{ show_status: 1 }, 0, '热门活动更多未开始 标题'],
  [{ show_status: 2, signup: 3 }, 1, '活动预览更多 >>活动中 3人已报名'],
  [{ acttype: 5, is_live: 1, signup: undefined }, 2, '预约中'],
  [{ acttype: '5', is_live: '2', signup: '0' }, 2, '直播中 标题'],
])('%j under heading %i', async ([activity, istype, text]) => {
  expect((await card(activity, istype)).text()).toContain(text)
})

test.for<[Partial<Activity>, Route, object | undefined]>([
  [{ acttype: 8 }, '/pages/vote/index-item', { id: '7' }],
  [{ acttype: 3 }, '/pages/vote/vote-item', { id: '7' }],
  [{ acttype: 4 }, '/pages/live/liveDetail/index', { open_id: '7' }],
  [{ acttype: 7 }, '/pages/live/liveDetail/index', { open_id: '7', istype: '4' }],
  [{ acttype: 12 }, '/pages/live/liveDetail/index', { open_id: '7', istype: '4', share_id: '0' }],
  [{ acttype: 5, roomnumber: 'R', member_id: 3 }, '/pages/live_broadcast/LiveNews/LiveNews', { roomId: 'R', member_id: '3' }],
  [{ acttype: 9, url: '/pages/vote/index?a=1' }, '/pages/vote/index', { a: '1' }],
  [{ acttype: 9, url: 'https://elsewhere.example/pages/vote/index' }, '/pages/vote/index', undefined],
])('%j leads to %s', async ([activity, route, query]) => {
  const app = await card(activity)
  app.standIn(route)
  await app.tap('标题')
  expect(app.route() === route ? app.query() : undefined).toEqual(query)
})
