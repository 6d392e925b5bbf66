import { SeededNeed } from '@server/features/counselling/needSeeds'
import { memberById } from '@server/world/account/members'
import { enter } from '@server/world/chat/presence'
import { needById, talkOn } from '@server/world/counselling/needs'
import { ANCHOR, CLIENT, COUNSELLOR, FACE_CHECK_DUE, startApp } from '@test/app'
import { ask } from '@test/asking'
import { peer } from '@test/peers'
import { participant } from '@test/talking'
import { expect, test } from 'vitest'
import { dialLog } from '@/core/api'
import { freeMessages } from '@/features/chat/window/api'
import { claimNeed } from '@/features/counselling/demandCentre/api'
import { addAfterSale } from '@/features/help/support/api'
import { CALL_PAGE } from '@/features/kit/roomEntry/dialling'
import { saveCaseNotes } from '@/features/orders/caseRecords/api'
import { device } from '@/platform/device'
import { actOnNeed, DemandAction, DemandState } from './api'
import { TASK_CENTRE, Viewer, viewerOf } from './routes'

const served = () => needById(SeededNeed.inService)!

test.for([
  ['确定', 60, DemandState.completed, 9600, '操作成功'],
  ['取消', 60, DemandState.inService, 0, undefined],
  ['确定', 0, DemandState.refunded, 0, '操作成功'],
] as const)('"结束咨询" and "%s" after %i seconds', async ([answer, seconds, state, earned, told]) => {
  const app = await startApp(TASK_CENTRE, {}, { as: CLIENT })
  if (seconds) talkOn(served(), seconds)
  const before = memberById(3)!.amount
  await app.tap('结束咨询')
  expect(app.text()).toContain(seconds ? '费用不予退还' : '¥120.00 将原路退回')
  await app.tap(answer)
  if (earned) expect((await actOnNeed({ id: served().id, status: DemandAction.finish })).code).toBe(0)
  expect([served().detail.state, memberById(3)!.amount - before, app.toast()]).toEqual([state, earned, told])
  expect(app.text().includes('剩余咨询时长')).toBe(state === DemandState.inService)
})

test('ending a matching gives back the price and the thank money, once', async () => {
  const app = await startApp(TASK_CENTRE, {}, { as: FACE_CHECK_DUE })
  await app.tap('继续等待')
  await app.type('请输入您愿意增加的金额', '20')
  for (const text of ['加速匹配', '立即付款', '确认支付']) await app.tap(text)
  await app.wait(3000)
  expect(app.text()).toContain('剩余匹配时间')
  await app.tap('结束匹配')
  expect(app.text()).toContain('¥140.00 将原路退回')
  await app.tap('确定')
  const again = await actOnNeed({ id: SeededNeed.alsoOverdue, status: DemandAction.endMatching })
  const { joined } = needById(SeededNeed.alsoOverdue)!
  expect([app.text(), memberById(5)!.coins, joined?.[0]?.status, again.code]).toEqual([
    expect.stringContaining('退款时间'),
    12_000,
    'refunded',
    0,
  ])
})

test.for([
  [ANCHOR, SeededNeed.inService, DemandAction.finish],
  [CLIENT, SeededNeed.inService, DemandAction.endMatching],
  [CLIENT, SeededNeed.open, DemandAction.endMatching],
  [COUNSELLOR, SeededNeed.inService, DemandAction.peerOffline],
] as const)('%s may not act on need %i with %i', async ([as, id, status]) => {
  await startApp(TASK_CENTRE, {}, { as })
  expect((await actOnNeed({ id, status })).code).toBe(0)
})

test('a section is loaded when it is first shown, and the claimed needs at every tap', async () => {
  const app = await startApp(TASK_CENTRE, { is_type: 1 }, { as: ANCHOR })
  expect(app.text()).toMatch(/用户：林晓(?!.*结束咨询)/)
  for (const text of ['已完成', '需求发布', '提交反馈', '需求领取', '需求发布']) await app.tap(text)
  expect(app.requests('getDemandList').map(({ fields }) => `${fields.type}:${fields.status}`)).toEqual([
    '3:0',
    '3:3',
    '2:0',
    '3:0',
  ])
})

test.for([
  ['spent', '暂无服务时长', 0],
  ['busy', '对方忙', 0],
  ['offline', '对方不在线，已通知对方', 1],
] as const)('no call is placed when %s', async ([why, told, pushes]) => {
  const app = await startApp(
    TASK_CENTRE,
    {},
    { as: CLIENT, world: () => void (why === 'spent' && (served().detail.secondsLeft = 0)) },
  )
  if (why === 'busy') app.reply('isMemberFree', { code: 1, is_free: 2, msg: '对方忙' })
  await app.tap('语音')
  expect([app.route(), app.toast(), app.requests('getabc').length]).toEqual([TASK_CENTRE, told, pushes])
})

test('a call to a peer who is online is billed to the need', async () => {
  const app = await startApp(TASK_CENTRE, {}, { as: CLIENT })
  await peer('3')
  await app.tap('视频')
  const { sn } = served()
  expect([app.route(), app.text(), app.query()?.sn]).toEqual([
    CALL_PAGE,
    expect.stringMatching(/^陈知远正在等待.*关闭摄像头/),
    sn,
  ])
  expect(app.requests('getabc')[0]!.fields).toMatchObject({ member_id: '3', id: '23' })
  for (const id of ['1', '3']) await participant(id).join('call:1:3:theirs')
  const report = () => dialLog({ sn, is_jietong: 1, timelen: 3600 })
  await report()
  await app.wait(60_000)
  await report()
  expect(served().detail.secondsLeft).toBe(3540)
})

test('the chat of a need counts the time that was paid for it, and gives its client free messages', async () => {
  const app = await startApp(TASK_CENTRE, {}, { as: CLIENT })
  await peer('3')
  enter(3, 'chat1-3', device.tab)
  await app.tap('文字')
  await app.tap('更多')
  expect(app.text()).toMatch(/开始文字咨询计费.*余60分钟 · 疲惫、焦虑.*需求/)
  await app.tap('确定')
  await app.wait(10_000)
  await app.back()
  expect([served().detail.secondsLeft, (await freeMessages({ stuff_id: '3', type: 1 })).count]).toEqual([3590, 999_999])
  served().detail.secondsLeft = 0
  expect((await freeMessages({ stuff_id: '3', type: 1 })).count).toBe(20)
})

test('a need that a counsellor claims elsewhere stops counting down on its client’s page', async () => {
  const app = await startApp(TASK_CENTRE, {}, { as: FACE_CHECK_DUE })
  expect(app.text()).toContain('结束匹配')
  await ask(2, claimNeed, { id: SeededNeed.overdue, gradetype: 1 })
  await ask(2, claimNeed, { id: SeededNeed.alsoOverdue, gradetype: 1 })
  await app.wait()
  expect(app.text()).toMatch(/^(?!.*结束匹配).*咨询师：苏静宜/)
})

test.for([
  [ANCHOR, Viewer.counsellor],
  [COUNSELLOR, Viewer.client],
] as const)('when one counsellor serves another, %s knows their side', async ([as, side]) => {
  await startApp(TASK_CENTRE, {}, { as, world: () => void (served().member = 2) })
  expect(await viewerOf(served().sn)).toBe(side)
})

test('the client’s rating of a finished need is there when it is opened again', async () => {
  const app = await startApp(TASK_CENTRE, {}, { as: CLIENT })
  await app.tap('委屈')
  for (const row of [0, 1, 2]) await app.tap('4星', row)
  const words = '谢'.repeat(800)
  await app.type('如果您有任何建设或想法，我们非常乐意倾听', words)
  await app.tap('提交')
  await app.back()
  await app.tap('委屈')
  expect(app.text()).toContain(`评价：${words}`)
})

test('the counsellor’s detail follows the case record', async () => {
  const app = await startApp(TASK_CENTRE, { is_type: 1 }, { as: COUNSELLOR })
  await app.tap('委屈')
  await app.tap('填写本次个案记录')
  expect(app.query()).toEqual({ isType: '3', order_id: String(SeededNeed.completed) })
  await saveCaseNotes({ type: 3, order_id: SeededNeed.completed, info: '首次咨询' })
  await app.back()
  expect(app.text()).toMatch(/已填写.*编辑本次个案记录/)
  await app.back()
  expect(app.text()).not.toContain('请及时填写个案记录')
})

test('no case record is asked for a need that was paid back', async () => {
  const world = () => void (needById(SeededNeed.completed)!.detail.state = DemandState.refunded)
  const app = await startApp(TASK_CENTRE, { is_type: 1 }, { as: COUNSELLOR, world })
  expect(app.text()).not.toContain('个案记录')
  await app.tap('委屈')
  expect(app.text()).toMatch(/^(?!.*个案记录).*需求详情/)
})

test('only a need that was served goes into after-sale', async () => {
  await startApp(TASK_CENTRE, {}, { as: CLIENT })
  const request = { order_type: '12', reason_id: 1201, content: '接单后一直没有联系', thumb: '', audio: '', mobile: CLIENT }
  for (const id of [SeededNeed.inService, SeededNeed.refunded]) await addAfterSale({ ...request, order_id: String(id) })
  expect([served().detail.state, needById(SeededNeed.refunded)!.detail.state]).toEqual([
    DemandState.afterSale,
    DemandState.refunded,
  ])
})

test('the message board names the first thing that it lacks', async () => {
  const app = await startApp(TASK_CENTRE, {}, { as: CLIENT })
  await app.tap('提交反馈')
  const told = []
  for (const [field, text] of [
    ['请输入您的电话', '1380000000'],
    ['请描述您的问题', '好'],
    ['请输入您的姓名', '林'],
    ['请输入您的电话', CLIENT],
  ] as const) {
    await app.type(field, text)
    await app.tap('提交')
    told.push(app.toast())
  }
  expect(told).toEqual(['请输入您的问题', '请输入您的姓名', '电话未填写,或填写错误', '提交成功'])
})
