import { CLIENT, showPart, type Start } from '@test/app'
import { anchorOnAir, GATES_OPEN } from '@test/live'
import { expect, test } from 'vitest'
import { h } from 'vue'
import { routeText } from '@/platform/routes'
import type { LiveEntry } from './api'
import { enterLive } from './liveEntry'

const PRODUCT = '/pages/live/liveDetail/index'
const NEWS = '/pages/live_broadcast/LiveNews/LiveNews'
const PLAYER = '/pages/live_broadcast/livePlayer/livePlayer'
const ROOM = '/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom'
const PORTAL = '/pages/live_broadcast/index/index'

/** An interactive live. */
const TALK = 'LiveRoom10000002'

async function enter(entry: LiveEntry, o: Start = { as: CLIENT }) {
  const whole = { project_id: 5, member_id: 3, groupid: TALK, roomnumber: 'LiveRoom10000102', islive: 1, ...entry }
  const app = await showPart(() => h('button', { onClick: () => enterLive(whole) }, '进入'), o)
  if (whole.groupid === TALK) await anchorOnAir(2)
  await app.tap('进入')
  return { app, opened: app.routes()[1] && routeText(app.route()!, app.query()) }
}

test.for<[LiveEntry, string?, string?]>([
  [{ jumptype: '2', member_id: 102 }, `${PLAYER}?roomId=LiveRoom10000102&is_live=0&member_id=102`, '顾明川'],
  [{ jumptype: 2, roomnumber: 'Silent' }, `${NEWS}?roomId=Silent&member_id=3`, '直播预告：睡前十五分钟'],
  [{ jumptype: 2, islive: 2 }, `${NEWS}?roomId=${TALK}&member_id=3`, '直播预告：睡前十五分钟'],
  [{ jumptype: 3, member_id: 2 }, `${ROOM}?type=2&roomId=${TALK}&member_id=2`, '苏静宜'],
  [{ jumptype: 3, member_id: '1' }, PORTAL, '热门活动'],
  [{ jumptype: 3, islive: 0 }],
  [{ jumptype: 5, project_id: 9707 }, `${PRODUCT}?open_id=9707&istype=4&share_id=0`, '催眠师公开课'],
  [{ jumptype: 6 }],
])('%j opens %s', async ([entry, route, shown = '进入']) => {
  const { app, opened } = await enter(entry)
  await app.wait(GATES_OPEN)
  expect([opened, app.text()]).toEqual([route, expect.stringContaining(shown)])
})

test('only a live product opens without a login', async () => {
  expect((await enter({ jumptype: 1 }, {})).opened).toBe(`${PRODUCT}?open_id=5`)
  const { app, opened } = await enter({ jumptype: 4 }, {})
  expect([opened, app.toast()]).toEqual([undefined, '未登录'])
})

test('without a connection the indicator ends and nothing opens', async () => {
  const { app, opened } = await enter({ jumptype: 2 }, { as: CLIENT, replies: { '/DescribeLiveStreamState': 'offline' } })
  expect([opened, app.busy()]).toEqual([undefined, false])
})
