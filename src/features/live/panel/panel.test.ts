import { memberById, PIN } from '@server/world/account/members'
import { roomOf } from '@server/world/live/lives'
import { ticketOf } from '@server/world/live/tickets'
import { sayInRoom } from '@server/world/live/talk'
import { type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { GATES_OPEN, showOf } from '@test/live'
import { BELOW, onPlayer, onPusher, PLAYER_PAGE, sent, withPanel } from '@test/livePages'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { encode } from '@/features/live/group/protocol'
import { INTERACTIVE_VIEWER, PLAYER } from '@/features/live/room/hosts'
import { families } from './families'

const sheets = (app: App) => app.all('[role=dialog]').map(sheet => sheet.getAttribute('aria-label'))
const entries = (app: App, which = '') => app.all(`.entries button${which}`).map(entry => entry.textContent.trim())
const marked = (app: App) => entries(app, '[aria-pressed=true]')
const plays = (app: App) => app.all('video').length === 1

describe('the frame', () => {
  test('no popup belongs to two families', () => {
    const names = families.flatMap(family => family.popups)
    expect(names).toEqual([...new Set(names)])
  })

  test('a popup whose code did not come is told, and opens at the next tap', async () => {
    const app = await onPlayer()
    const code = vi.spyOn(
      families.find(family => family.popups.includes('giftModal'))!,
      'code',
    )
    onTestFinished(() => code.mockRestore())
    code.mockRejectedValueOnce(TypeError('Failed to fetch'))
    await app.tap('礼物')
    expect([app.toast(), sheets(app)]).toEqual(['网络连接失败', []])
    await app.tap('礼物')
    expect(sheets(app)).toEqual(['礼物'])
  })

  test('a missing QR code leads to its upload', async () => {
    const { app, open } = await withPanel(PLAYER)
    await open('qr_code_Modal')
    expect(app.text()).toContain('您的二维码缺失请到QuarniAPP上传您的二维码')
    await app.tap('立即上传')
    expect(app.text()).toMatch(/^上传二维码/)
    await app.back()
    expect(sheets(app)).toEqual([])
  })
})

describe('the menus', () => {
  test("the anchor's grid closes at each tap, and marks only what is in effect", async () => {
    const app = await onPusher({ live: true })
    await app.tap('更多')
    expect([entries(app).join(' '), marked(app)]).toEqual(['翻转 闪光灯 镜像 静音 清晰度 分享 礼物设置 福袋', []])
    for (const name of ['静音', '镜像', '闪光灯']) {
      await app.tap(name)
      expect(sheets(app)).toEqual([])
      await app.tap('更多')
    }
    expect([app.toast(), marked(app)]).toEqual(['后置才能使用闪光灯', ['镜像', '静音']])
    await app.tap('分享')
    expect(app.text()).toContain('分享到')
  })

  test('a viewer clears the screen, and reports the show', async () => {
    const app = await onPlayer()
    await app.tap('更多')
    expect(entries(app)).toEqual(['清屏', '特效开关'])
    await app.tap('清屏')
    expect(app.text()).not.toContain('观看')
    await app.tap('恢复屏幕')
    await app.tap('更多')
    await app.tap('举报')
    expect([app.text(), app.query()]).toEqual([expect.stringMatching(/^举报/), { type: '4', id: '102' }])
  })

  test('in an interactive room the menu shares too', async () => {
    const { app, room, open } = await withPanel(INTERACTIVE_VIEWER)
    await open('Modal_all')
    await app.tap('分享')
    await app.wait(300)
    expect(room.popups.names).toEqual(['shareSheet'])
  })

  test("the anchor's block unmarks the effects, and the menu stays", async () => {
    const app = await startApp(BELOW, {}, { as: CLIENT })
    const anchor = await showOf(3)
    await app.open(PLAYER_PAGE, { roomId: anchor.id })
    await app.wait(GATES_OPEN)
    await app.tap('更多')
    expect(marked(app)).toEqual(['特效开关'])
    anchor.tell(encode.switched('AudienceEffectsChecked', false))
    await app.wait()
    await app.tap('特效开关')
    expect([app.toast(), marked(app), sheets(app)]).toEqual(['主播已屏蔽礼物特效、音效', [], ['更多']])
  })
})

describe('gifts', () => {
  const balance = (app: App) => Number(app.find('余额').textContent)

  test('each tap buys the first gift, and after the third the panel gives way', async () => {
    const app = await onPlayer()
    const before = memberById(1)!.coins
    await app.tap('礼物')
    const shown = balance(app)
    await app.tap('发送')
    await app.tap('发送')
    expect(balance(app)).toBe(shown - 2)
    await app.tap('发送')
    expect(sent(app, '/brushGift')).toMatchObject(Array(3).fill({ gift_id: '1', quantity: '1', record_id: '102' }))
    expect([before - memberById(1)!.coins, sheets(app)]).toEqual([300, []])
  })

  test('the balance is read when the panel opens', async () => {
    const app = await onPlayer()
    memberById(1)!.coins = 20_300
    await app.tap('礼物')
    expect(balance(app)).toBe(203)
  })

  test('choosing buys nothing and outlasts the panel; a refusal leaves it open', async () => {
    const app = await onPlayer(102, { world: () => (memberById(1)!.coins = 450) })
    await app.tap('礼物')
    await app.tap('四叶草')
    await app.tapMask()
    await app.tap('礼物')
    expect(sent(app, '/brushGift')).toEqual([])
    await app.tap('赠送')
    expect(sent(app, '/brushGift')).toMatchObject([{ gift_id: '3' }])
    expect([app.toast(), balance(app), sheets(app)]).toEqual([expect.stringContaining('不足'), 4.5, ['礼物']])
  })

  test('without gifts nothing is sent, and the next opening asks for them again', async () => {
    const app = await onPlayer(102, { replies: { '/getQnliveGift': 'offline' } })
    await app.tap('礼物')
    await app.tap('发送')
    expect(sent(app, '/brushGift')).toEqual([])
    await app.back()
    app.reply('/getQnliveGift', 'normal')
    await app.tap('礼物')
    expect(app.text()).toContain('热茶2Quarni币')
  })
})

describe('the notices', () => {
  test('without a ticket the fee is paid', async () => {
    const app = await onPlayer(104)
    expect([app.text(), plays(app)]).toEqual([expect.stringContaining('观看本场直播需支付10Quarni币'), false])
    expect(app.text()).not.toContain('使用门票观看')
    await app.tap('立即支付')
    await app.type('密码', PIN)
    await app.tap('确定')
    expect([sheets(app), plays(app)]).toEqual([[], true])
  })

  test('a refused ticket leaves the notice; an accepted one brings picture and bar, for nothing', async () => {
    const refusal = { ErrorCode: 1, ErrorInfo: '门票已过期' }
    const app = await onPlayer(104, { as: COUNSELLOR, replies: { '/use_ticket': refusal } })
    const counsellor = memberById(2)!
    const { coins } = counsellor
    await app.tap('使用门票观看')
    expect([app.toast(), sheets(app), plays(app)]).toEqual(['门票已过期', ['直播间需要收费'], false])
    app.reply('/use_ticket', 'normal')
    await app.tap('使用门票观看')
    await app.wait(1000)
    expect([sheets(app), plays(app), !!app.find('礼物')]).toEqual([[], true, true])
    expect([counsellor.coins, ticketOf(counsellor, roomOf(104)!)]).toEqual([coins, undefined])
  })

  test.for([
    ['the mask', (app: App) => app.tapMask(), PLAYER_PAGE],
    ['the back key', (app: App) => app.back(), BELOW],
    ['the close mark', (app: App) => app.tap('关闭'), BELOW],
  ] as const)('%s is no way past the fee', async ([, dodge, route]) => {
    const app = await onPlayer(104)
    await dodge(app)
    expect([app.route(), sheets(app).length, sent(app, '/getLiveAddress')]).toEqual([route, Number(route !== BELOW), []])
  })

  test('in a web view the fee has no close mark', async () => {
    const { app } = await withPanel({ ...PLAYER, webView: true }, 104)
    expect(app.all('[role=dialog] button').map(button => button.textContent)).toEqual(['立即支付'])
  })

  test('a ban counts down, and leaves the room', async () => {
    const app = await onPlayer()
    await app.wait(GATES_OPEN)
    sayInRoom(roomOf(102)!, { type: 'close', news: '内容违规' })
    await app.wait(2000)
    expect(app.text()).toContain('直播间已封禁内容违规退出直播间 1')
    await app.wait(1000)
    expect(app.routes()).toEqual([BELOW])
  })
})
