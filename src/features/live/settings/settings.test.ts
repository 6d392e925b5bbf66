import { memberById } from '@server/world/account/members'
import { verdictOn } from '@server/world/live/admission'
import { roomOf } from '@server/world/live/lives'
import { daysAgo } from '@server/world/state'
import { type App, COUNSELLOR, type Start, startApp } from '@test/app'
import { BELOW, goLive, onPlayer, onPusher, sent } from '@test/livePages'
import { describe, expect, onTestFinished, test } from 'vitest'
import { pages } from '@/platform/pages'

const isOpen = (app: App) => app.all('[role=dialog]').length > 0
const checked = (app: App) =>
  app.all('[role=dialog] [aria-checked=true]').map(one => one.getAttribute('aria-label') ?? one.textContent)

test.for([
  ['介绍', '输入直播间介绍...', 69, '保存并修改', 'introduction'],
  ['主题', '输入直播间主题...', 16, '保存', 'topic'],
] as const)('%s is never blank, and is kept as typed', async ([tile, field, longest, button, setting]) => {
  const app = await onPusher({ query: { roomtype: 7 } })
  await app.tap(tile)
  await app.type(field, '  ')
  await app.tap(button)
  expect([app.toast(), isOpen(app)]).toEqual(['内容不能为空', true])
  await app.type(field, ` ${'好'.repeat(longest)}`)
  expect(app.toast()).toBe(`内容不能超过${longest}位`)
  await app.tap(button)
  await goLive(app)
  expect(roomOf(3)![setting]).toBe(` ${'好'.repeat(longest - 1)}`)
})

test('fee and password exclude each other, and only what was confirmed counts', async () => {
  const app = await onPusher()
  async function set(tile: string, field: string, digits: string) {
    await app.tap(tile)
    await app.type(field, digits)
    await app.tap('完成设置')
    return [app.toast(), isOpen(app)]
  }
  expect(await set('密码', '请输入密码', '12345')).toEqual(['密码必须为6位数字', true])
  await app.back()
  expect(await set('密码', '请输入密码', '123456')).toEqual(['设置成功', false])
  await app.tap('收费')
  expect([app.toast(), isOpen(app)]).toEqual(['请先取消密码', false])
  expect(await set('密码', '请输入密码', '')).toEqual(['设置成功', false])
  expect(await set('收费', '请输入用户支付的金额', '10')).toEqual(['设置成功', false])
  await app.tap('收费')
  await app.type('请输入用户支付的金额', '99')
  await app.tapMask()
  await goLive(app)
  expect(roomOf(3)!.access).toEqual({ coins: 10, password: '', groups: [] })
})

test('clarity and gift effects change at once, and their sheets stay', async () => {
  const app = await onPusher({ live: true, query: { definition: 2 } })
  await app.tap('更多')
  await app.tap('清晰度')
  await app.tap('高清画质')
  expect([app.all('[role=radio]').length, checked(app)]).toEqual([2, ['高清画质']])
  await app.back()
  await app.tap('更多')
  await app.tap('礼物设置')
  await app.tap('观众侧礼物&座驾特效')
  expect([app.toast(), checked(app)]).toEqual(['已屏蔽观众端礼物特效、音效', ['主播侧礼物特效']])
})

describe('entry groups', () => {
  async function setUp(o: Start = {}) {
    const app = await startApp(BELOW, {}, { as: COUNSELLOR, ...o })
    await app.open('/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom', {
      type: 3,
      roomId: 'LiveRoom10000002',
      data: { backcloth: '/a.jpg' },
    })
    await app.wait(1000)
    onTestFinished(() => (pages.relaunch(BELOW), app.wait()))
    return app
  }
  const newcomer = () => verdictOn(roomOf(2)!, 'interactive', memberById(4)!).is

  test.for([
    [[], '', 'pay'],
    [['咨询师', '我的粉丝'], '2,1', 'refused'],
    [['咨询师', '所有人'], '0', 'pay'],
    [['咨询师', '咨询师'], '0', 'pay'],
  ] as const)('after taps on %j a paid show begins with "%s"', async ([taps, identify, verdict]) => {
    const app = await setUp()
    await app.tap('收费')
    await app.type('请输入用户支付的金额', '5')
    await app.tap('完成设置')
    await app.tap('身份')
    expect(checked(app)).toEqual(['所有人'])
    for (const name of taps) await app.tap(name)
    await app.tap('确定')
    await goLive(app)
    expect([sent(app, '/setRoomBeginToShow')[0]!.identify, newcomer()]).toEqual([identify, verdict])
  })

  test('a preview that names no groups does not open the show to everybody', async () => {
    const preview = { id: 1, kind: 'interactive', title: '夜谈', roomtype: 0, roomtypegroup: 0 } as const
    const app = await setUp({ world: () => roomOf(2)!.appointments.push({ ...preview, at: daysAgo(0) }) })
    for (const name of ['身份', '咨询师', '确定']) await app.tap(name)
    await goLive(app)
    expect([roomOf(2)!.show!.title, newcomer()]).toEqual(['夜谈', 'refused'])
  })

  test('groups that could not be read are asked for again', async () => {
    const app = await setUp({ replies: { '/getIdentifyList': 'offline' } })
    await app.tap('身份')
    expect([app.busy(), app.text()]).toEqual([false, expect.stringContaining('网络连接失败')])
    app.reply('/getIdentifyList', 'normal')
    await app.tap('重试')
    expect(checked(app)).toEqual(['所有人'])
  })
})

describe("a viewer's password on iOS", () => {
  const locked = () => onPlayer(103, { search: { device: 'ios' } })

  test('only the right one closes the sheet', async () => {
    const app = await locked()
    async function give(digits: string) {
      await app.type('请输入密码', digits)
      await app.tap('完成')
      return [app.toast(), isOpen(app), app.all('video').length]
    }
    await app.tapMask()
    expect(await give('12345')).toEqual(['密码必须为6位数字', true, 0])
    expect(await give('000000')).toEqual(['观看密码错误', true, 0])
    await app.wait(1500)
    expect(await give('123456')).toEqual([undefined, false, 1])
  })

  test('the back key leaves the room', async () => {
    const app = await locked()
    await app.back()
    expect(app.routes()).toEqual([BELOW])
  })
})
