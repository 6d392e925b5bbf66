/*
 * Shows the lists of sign-ups and of studies on their own and taps their texts. Cases start from
 * one complete row and name only the fields they change. A tap opens a route, shows a toast or
 * calls `onOnType`, by which the list leaves the action to its page; `stateOf` and `actionsOf` are
 * also checked without a component.
 */
import { showPart } from '@test/app'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import type { SignUpRow } from './rows'
import { actionsOf, Layout, stateOf } from './signUps'
import ZixunListNewSignUps from './ZixunListNewSignUps.vue'
import ZixunListNewStudyRecords from './ZixunListNewStudyRecords.vue'

const COURSE = '/pages/min/Organizer/item'
const LIVE = '/pages/live/liveDetail/index'
const RECORDING = '/pages/live_broadcast/LiveNews/playback'
/**
 * Can be both cancelled and rebooked as it stands, so that one changed field shows which button it
 * takes away.
 */
const signUp: SignUpRow = {
  id: 7,
  pid: 301,
  live_id: 5,
  title: '工作坊',
  tt: 1,
  status: 1,
  pstatus: 1,
  rebook: 0,
  tui: 1,
  ybjz: 2,
}

async function showSignUps(props: object, change: SignUpRow = {}) {
  const [row, onOnType] = [{ ...signUp, ...change }, vi.fn()]
  const app = await showPart(() => h(ZixunListNewSignUps, { data_list: [row], onOnType, ...props }))
  return { app, row, onOnType }
}

// Some rows match two states, to fix which one wins: status 9 with `pstatus` 2 reads as refunded,
// not cancelled. Status 4 with `pstatus` 2 reads as cancelled, yet can still be rated.
test.for<[SignUpRow, string, string]>([
  [{}, '已报课', '取消报课,改签'],
  [{ rebook: 2 }, '已报课', '取消报课'],
  [{ status: 9, pstatus: 2 }, '已退款', ''],
  [{ pstatus: 2, status: 4 }, '课程已取消', '评价'],
  [{ rebook: 1, tui: 0 }, '已改签', ''],
  [{ tt: 2, status: 2 }, '已上课', ''],
  [{ is_quota_id: 103 }, '已报课', '分享'],
  [{ is_quota_id: '104' }, '已报课', ''],
])('a sign-up with %j reads %s', ([change, state, buttons]) => {
  const row = { ...signUp, ...change }
  expect([
    stateOf(row)?.text,
    actionsOf(row, Layout.signUps)
      .map(({ text }) => text)
      .join(),
  ]).toEqual([state, buttons])
})

/**
 * Without a rebooking the three fields are still in the query, as 0.
 */
const NO_REBOOKING = { idRebook: '0', order_id: '0', change_id: '0' }
// The list decides which id is opened: with `navigate` 2 it is `pid`, 301; with 3 the row's own
// `id`, 7; with 5 `live_id`, 5.
test.for<[object, SignUpRow, string, object]>([
  [{ idRebook: 1, order_id: 8, change_id: 9 }, {}, COURSE, { id: '301', idRebook: '1', order_id: '8', change_id: '9' }],
  [{ navigate: 2 }, { tt: 2 }, COURSE, { id: '301', tt: '2', ...NO_REBOOKING }],
  [{ navigate: '3' }, { tt: 2 }, COURSE, { id: '7', ...NO_REBOOKING }],
  [{ navigate: 5 }, { tyep: 1 }, LIVE, { open_id: '5' }],
  [{ navigate: 5 }, { tyep: 2 }, LIVE, { open_id: '5', istype: '4' }],
  [{ navigate: 5 }, { tyep: 3, type: 2, roomtype: 7 }, RECORDING, { id: '5', type: '2', roomtype: '7' }],
])('with %j a row with %j opens %s', async ([props, change, route, query]) => {
  const { app } = await showSignUps(props, change)
  await app.tap('工作坊')
  expect([app.route(), app.query()]).toEqual([route, query])
})

test.for<[object, string, number, number[]]>([
  [{ navigate: 9 }, '立即报课', 99, []],
  [{ loadingType: 99 }, '工作坊', 99, [99]],
  [{ navigate: 2 }, '取消报课', 4, [0]],
  [{ navigate: 3 }, '发送通知', 3, []],
  [{ navigate: 5 }, '查看详情', 11, [0]],
])('with %j, %s is handed to the page', async ([props, text, code, rest]) => {
  const { app, row, onOnType } = await showSignUps(props)
  await app.tap(text)
  // The single route shows that the tap opened no page besides calling the handler.
  expect([onOnType.mock.calls, app.routes().length]).toEqual([[[code, row, ...rest]], 1])
})

// `loadingType` 99 would hand the tap to the page as a sign-up, but the refund comes first.
test('a refunded course opens nothing', async () => {
  const { app, onOnType } = await showSignUps({ loadingType: 99 }, { order_status: 3 })
  await app.tap('工作坊')
  expect([app.toast(), onOnType.mock.calls]).toEqual(['课程已退款', []])
})

test('a recorded course tells how far it is watched, and opens', async () => {
  const data_list = [
    { id: 1, title: '甲', status: 2, look: '已看40%', endtime: 0 },
    { id: 2, title: '乙', status: 4, endtime: '2026-01-01' },
  ]
  const app = await showPart(() => h(ZixunListNewStudyRecords, { data_list, navigate: '2' }))
  // The second title follows the first row's lecturer directly, so an `endtime` of 0 prints no
  // end.
  expect(app.text()).toContain('甲已看40%讲师：乙已过期讲师：到期时间：2026-01-01')
  await app.tap('乙')
  expect(app.query()).toEqual({ open_id: '2' })
})

test('a salon asks its page for the way', async () => {
  const [data_list, onOnType] = [[{ title: '沙龙', status: 4, lecturer: '' }], vi.fn()]
  const app = await showPart(() => h(ZixunListNewStudyRecords, { data_list, onOnType }))
  expect(app.text()).toContain('沙龙已学习')
  await app.tap('导航')
  // Here 4 asks for the way, while among sign-ups it cancels: a code has meaning only within its
  // list.
  expect(onOnType.mock.calls).toEqual([[4, data_list[0], 0]])
})
