import { CLIENT, COUNSELLOR, showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h } from 'vue'
import type { ZoneRow } from './api'
import ZoneListDiscount from './ZoneListDiscount.vue'

const COURSE = '/pages/course/courseDetail/index'

async function show(istype: number | string, fields: Partial<ZoneRow> = {}, as = CLIENT) {
  const row = { id: 10, title: '课名', project_type: 2, price_now: 990, price_yuan: 9900, ...fields }
  const heard: unknown[][] = []
  const hear = (...said: unknown[]) => void heard.push(said.map(part => (typeof part === 'object' ? 'row' : part)))
  const app = await showPart(() => h(ZoneListDiscount, { data_list: [row], istype, onOnClick: hear, onSetFargain: hear }), { as })
  return { app, heard }
}

test.for<[number | string, Partial<ZoneRow>, RegExp]>([
  [1, { typech: '1折' }, /课名¥9.901折¥99成长课程立即购买$/],
  [4, {}, /课名¥9.90秒杀价抢$/],
  [6, { is_apply: 1 }, /成长课程邀友砍价$/],
  [6, { is_apply: 2 }, /成长课程已获得$/],
  [8, { status: 3 }, /课名拼团失败$/],
  [
    '12',
    { status: 1, price: 0, pay_time: '昨天', fuxun: 1, fuxun1: 0, fuxun2: 1, istrue: 2 },
    /课名下单时间：昨天已报课改签基础课$/,
  ],
])('a row of kind %s', async ([istype, fields, text]) => {
  const { app } = await show(istype, fields)
  expect(app.text()).toMatch(text)
})

test.for<[number, Partial<ZoneRow>, string, unknown[]]>([
  [1, {}, '立即购买', ['row', 0]],
  [6, { is_apply: 0 }, '立即参与', [10, 0]],
  [8, { status: 1 }, '取消', ['row', 0, 3]],
  [8, { status: 1 }, '邀请好友拼团', ['row', 0, 9]],
])('in kind %i a button goes to the page and opens nothing', async ([istype, fields, button, said]) => {
  const { app, heard } = await show(istype, fields)
  await app.tap(button)
  expect([heard, app.routes().length]).toEqual([[said], 1])
})

test.for([
  [COUNSELLOR, COURSE],
  [CLIENT, '/pages/vipinfo/index/index'],
])("a members' course leads %s to %s", async ([as, route]) => {
  const { app } = await show(5, {}, as)
  await app.tap('免费观看')
  expect(app.route()).toBe(route)
})

test.for([
  ['去课程页拼团', COURSE, { open_id: '10', project_type: '2' }],
  ['开通会员', '/pages/vipinfo/index/index', {}],
] as const)('who is no member reads why they can’t join a group here: "%s"', async ([answer, route, query]) => {
  const { app } = await show(7)
  await app.tap('参与拼团')
  expect([app.text(), app.routes().length]).toEqual([expect.stringContaining('拼团专区仅限会员'), 1])
  await app.tap(answer)
  expect([app.route(), app.query()]).toEqual([route, query])
})
