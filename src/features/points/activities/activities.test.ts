import { RUNNING_DRIVE } from '@server/world/points/invitations'
import { SampleVote } from '@server/world/points/votes'
import { CLIENT, showPart, startApp } from '@test/app'
import { GATES_OPEN } from '@test/live'
import { expect, test } from 'vitest'
import { h } from 'vue'
import type { Route } from '@/platform/pageTable'
import type { Activity, ActivityCalendarEntry } from './api'
import AVote from './AVote.vue'
import VoteList from './VoteList.vue'

const SCHEDULED = 9707
const ROOM = { roomnumber: 'LiveRoom10000003', member_id: 3 }
const ON_AIR = { roomnumber: 'LiveRoom10000102', member_id: 102 }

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

test.for<[Partial<Activity>, Route, string]>([
  [{ acttype: 8, id: SampleVote.stories }, '/pages/vote/index-item', '暖心故事评选'],
  [{ acttype: 3, id: RUNNING_DRIVE }, '/pages/vote/vote-item', '带一位朋友，来这里坐坐'],
  [{ acttype: 4, id: 1 }, '/pages/live/liveDetail/index', '自我催眠入门直播课'],
  [{ acttype: 7, id: SCHEDULED }, '/pages/live/liveDetail/index', '催眠师公开课'],
  [{ acttype: 12, id: SCHEDULED }, '/pages/live/liveDetail/index', '催眠师公开课'],
  [{ acttype: 5, ...ROOM }, '/pages/live_broadcast/LiveNews/LiveNews', '直播预告：睡前十五分钟'],
  [{ acttype: 9, url: '/pages/vote/index?a=1' }, '/pages/vote/index', '活动日历'],
])('%j leads to %s, which shows %s', async ([activity, route, shown]) => {
  const app = await card(activity)
  await app.tap('标题')
  expect([app.route(), app.text()]).toEqual([route, expect.stringContaining(shown)])
})

test("another site's address leads nowhere", async () => {
  const app = await card({ acttype: 9, url: 'https://elsewhere.example/pages/vote/index' })
  await app.tap('标题')
  expect(app.routes()).toHaveLength(1)
})

const inCalendar = (entry: ActivityCalendarEntry) =>
  showPart(() => h(VoteList, { data_list: [{ data: [{ data: [{ title: '标题', activity_id: 7, ...entry }] }] }] }), {
    as: CLIENT,
  })

test.for<[ActivityCalendarEntry, string, Route?, string?]>([
  [{ acttype: 3, price: 0, signup: 0, activity_id: RUNNING_DRIVE }, '预约中标题限免', '/pages/vote/vote-item', '来这里坐坐'],
  [
    { acttype: 4, price: 2900, state: 2, activity_id: 1 },
    '活动中标题¥29.00',
    '/pages/live/liveDetail/index',
    '自我催眠入门直播课',
  ],
  [
    { acttype: 5, signup: 3, price: '免费', activity_id: SampleVote.stories },
    '预约中标题已报名：3免费',
    '/pages/vote/index-item',
    '暖心故事评选',
  ],
  [
    { acttype: 6, name: '陈', is_live: 1, ...ROOM },
    '讲师：陈',
    '/pages/live_broadcast/LiveNews/LiveNews',
    '直播预告：睡前十五分钟',
  ],
  [{ acttype: 6, is_live: 2, ...ON_AIR }, '', '/pages/live_broadcast/livePlayer/livePlayer', '顾明川'],
  [{ acttype: 6, is_live: 3 }, ''],
  [{ acttype: 7, urls: '/pages/vote/index?a=1' }, '', '/pages/vote/index', '活动日历'],
  [{ acttype: 12, activity_id: SCHEDULED }, '', '/pages/live/liveDetail/index', '催眠师公开课'],
])('in the calendar %j reads %s and leads to %s, which shows %s', async ([entry, text, route, shown = '']) => {
  const app = await inCalendar(entry)
  expect(app.text().replace(/\s/g, '')).toContain(text)
  const before = app.route()
  await app.tap('标题')
  await app.wait(GATES_OPEN)
  expect([app.route(), app.text()]).toEqual([route ?? before, expect.stringContaining(shown)])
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

test('an activity costs in the calendar what its own page says', async () => {
  const app = await startApp('/pages/vote/index')
  expect(app.text()).toMatch(/正念二十一天，一起练习已报名：\d+限免/)
  await app.tap('正念二十一天，一起练习')
  expect(app.text()).toMatch(/正念二十一天，一起练习\s*免费/)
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
