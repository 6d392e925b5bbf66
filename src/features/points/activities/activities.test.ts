import { showPart, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { h } from 'vue'
import type { Route } from '@/platform/pageTable'
import type { Activity, ActivityCalendarEntry } from './api'
import AVote from './AVote.vue'
import VoteList from './VoteList.vue'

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

const inCalendar = (entry: ActivityCalendarEntry) =>
  showPart(() => h(VoteList, { data_list: [{ data: [{ data: [{ title: '标题', activity_id: 7, ...entry }] }] }] }))

test.for<[ActivityCalendarEntry, string, Route | undefined, object?]>([
  [{ acttype: 3, price: 0, signup: 0 }, '预约中标题限免', '/pages/vote/vote-item', { id: '7' }],
  [{ acttype: 4, price: 2900, state: 2 }, '活动中标题¥29.00', '/pages/live/liveDetail/index', { open_id: '7' }],
  [{ acttype: 5, signup: 3, price: '免费' }, '预约中标题已报名：3免费', '/pages/vote/index-item', { id: '7' }],
  [
    { acttype: 6, name: '陈', is_live: 1, roomnumber: 'R', member_id: 3 },
    '讲师：陈',
    '/pages/live_broadcast/LiveNews/LiveNews',
    { roomId: 'R', member_id: '3' },
  ],
  [
    { acttype: 6, is_live: 2, roomnumber: 'R', member_id: 3 },
    '',
    '/pages/live_broadcast/livePlayer/livePlayer',
    { roomId: 'R', is_live: '0', member_id: '3' },
  ],
  [{ acttype: 6, is_live: 3 }, '', undefined],
  [{ acttype: 7, urls: '/pages/vote/index?a=1' }, '', '/pages/vote/index', { a: '1' }],
  [{ acttype: 12 }, '', '/pages/live/liveDetail/index', { open_id: '7', istype: '4', share_id: '0' }],
])('in the calendar %j reads %s and leads to %s', async ([entry, text, route, query]) => {
  const app = await inCalendar(entry)
  expect(app.text().replace(/\s/g, '')).toContain(text)
  if (route) app.standIn(route)
  const before = app.route()
  await app.tap('标题')
  expect(app.route()).toBe(route ?? before)
  if (query) expect(app.query()).toEqual(query)
})

test('a day that goes on with the next page is named once', async () => {
  const day = (title: string) => ({ day: '12/29', tt: '周二', data: [{ title }] })
  const data_list = [
    { is: 1, year: '2026年', data: [day('上午')] },
    { is: 0, year: '2026年', data: [day('晚上')] },
    { is: 1, year: '2027年', data: [day('一年后')] },
  ]
  const text = (await showPart(() => h(VoteList, { data_list }))).text()
  expect(text.match(/\d{4}年|12\/29|上午|晚上|一年后/g)).toEqual(['2026年', '12/29', '上午', '晚上', '2027年', '12/29', '一年后'])
})

test('the calendar begins with what runs today, and goes on page by page', async () => {
  const app = await startApp('/pages/vote/index')
  expect(app.text()).toMatch(/^活动日历2026年03\/07 今天.*暖心故事评选.*带一位朋友，来这里坐坐/)
  const asked = () => app.requests('/getActivityList').map(({ fields }) => fields.page)
  await app.scrollToEnd()
  await app.scrollToEnd()
  expect(asked()).toEqual(['1', '2'])
  expect(app.text().match(/2026年/g)).toHaveLength(1)
  expect(app.text()).toContain('没有更多了~')
})
