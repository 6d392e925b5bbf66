import { memberById } from '@server/world/account/members'
import { type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { anchorOnAir, GATES_OPEN, viewerOf } from '@test/live'
import { BELOW, goLive } from '@test/livePages'
import { describe, expect, test } from 'vitest'

const ROOM = '/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom'
const roomId = 'LiveRoom10000002'

const nameOf = (id: number) => memberById(id)!.nickname
const sheets = (app: App) => app.all('[role=dialog]').map(sheet => sheet.getAttribute('aria-label'))
const rowOf = (app: App, id: number) => app.all('.popup li').findLast(row => row.textContent.includes(nameOf(id)))!
const invite = (app: App, id: number) => (rowOf(app, id).querySelector('button')!.click(), app.wait())

/** The counsellor on air, and the others whom `meet` brings. */
async function anchorWith<Other>(ids: number[], meet: (id: number) => Promise<Other>) {
  const app = await startApp(BELOW, {}, { as: COUNSELLOR })
  await app.open(ROOM, { type: 3, roomId, data: { backcloth: '/cover.jpg' } })
  await app.wait(1000)
  await goLive(app)
  const others = await Promise.all(ids.map(id => meet(id)))
  await app.wait(GATES_OPEN)
  return { app, others }
}

describe("the anchor's list of viewers", () => {
  const withViewers = (...ids: number[]) => anchorWith(ids, async id => (await viewerOf(2, id)).guest)

  test('a second invitation waits 2400 ms from the first, and its applicant stays until it has gone out', async () => {
    const { app, others } = await withViewers(201, 202)
    others[1]!.apply()
    await app.tap('观众连麦')
    await invite(app, 201)
    expect([!!others[0]!.invitation, sheets(app)]).toEqual([true, []])
    await app.wait(1000)
    await app.tap('观众连麦')
    await invite(app, 202)
    expect([app.toast(), others[1]!.invitation]).toEqual(['正在建立邀请，请稍后', undefined])
    expect([rowOf(app, 201).textContent, app.text()]).toEqual([
      expect.stringContaining('已邀请'),
      expect.stringContaining('申请连麦观众'),
    ])
    await app.wait(1400)
    await invite(app, 202)
    await app.tap('观众连麦')
    expect([!!others[1]!.invitation, app.text().includes('申请连麦观众')]).toEqual([true, false])
  })

  test('a double tap refuses one applicant; with three guests nobody is invited', async () => {
    const { app, others } = await withViewers(201, 202, 203, 204)
    for (const guest of others) guest.apply()
    for (const text of ['观众连麦', '拒绝', '拒绝']) await app.tap(text)
    expect(others.map(guest => guest.state)).toEqual(['idle', 'applied', 'applied', 'applied'])
    for (let seat = 0; seat < 3; seat++) {
      await app.tap('接受')
      await app.wait(700)
      await app.tap('观众连麦')
    }
    await invite(app, 201)
    expect([app.toast(), sheets(app), others[0]!.invitation]).toEqual(['人数已达上限', [], undefined])
  })

  test('switched off, both sheets close and only the switch is left; a pull reads the viewers anew', async () => {
    const { app, others } = await withViewers(201)
    for (const text of ['观众连麦', '设置']) await app.tap(text)
    await app.tap('观众连麦功能', 0)
    expect([sheets(app), others[0]!.allowed]).toEqual([[], false])
    await app.tap('观众连麦')
    expect(app.all('.popup li, [aria-label=设置]')).toEqual([])
    await app.tap('观众连麦功能')
    const asked = app.requests('visitorList').length
    await app.pullDown()
    expect([sheets(app), others[0]!.allowed, app.requests('visitorList').length]).toEqual([['观众连麦'], true, asked + 1])
  })
})

describe("a viewer's sheets", () => {
  async function viewer() {
    const app = await startApp(BELOW, {}, { as: CLIENT })
    const anchor = await anchorOnAir(2)
    await app.open(ROOM, { type: 2, roomId, member_id: 2 })
    await app.wait(GATES_OPEN)
    return { app, ...anchor }
  }

  test('the mask leaves an application waiting; it is withdrawn by its button', async () => {
    const { app, host } = await viewer()
    for (const text of ['连麦', '确定']) await app.tap(text)
    await app.tapMask()
    expect([sheets(app), host.applicants.length]).toEqual([[], 1])
    for (const text of ['连麦', '取消申请']) await app.tap(text)
    expect([sheets(app), host.applicants]).toEqual([[], []])
  })

  test.for<[string, (app: App) => Promise<void>, number]>([
    ['accepted', app => app.tap('接受'), 1],
    ['refused', app => app.tap('拒绝(8s)'), 0],
    ['refused by the back key', app => app.back(), 0],
    ['left alone', app => app.wait(9000), 0],
  ])('an invitation outlasts the mask, and is %s', async ([, answer, guests]) => {
    const { app, host, stage } = await viewer()
    host.invite('1')
    await app.wait(2000)
    await app.tapMask()
    await answer(app)
    expect([sheets(app), stage.guests.length, host.canInvite('1'), app.route()]).toEqual([[], guests, !guests, ROOM])
  })
})

describe('co-hosting', () => {
  const withAnchors = (...ids: number[]) => anchorWith(ids, anchorOnAir)

  test('anchors are invited up to four; all can be muted from three on', async () => {
    const { app, others } = await withAnchors(3, 106, 107)
    const actions = async () => {
      await app.tap(`连线主播 ${nameOf(3)}`)
      return app.all('.popup button').map(button => button.textContent.trim())
    }
    async function bring(place: number, ...way: string[]) {
      for (const text of way) await app.tap(text)
      expect(rowOf(app, 2).querySelector('button')).toBeNull()
      await invite(app, Number(others[place]!.group.myId))
      expect([app.toast(), sheets(app)]).toEqual(['邀请成功', []])
      others[place]!.coHosting.accept()
      await app.wait(1000)
    }

    await bring(0, '主播连麦')
    expect(await actions()).toEqual(['给ta静音', '查看资料'])
    await app.tap('给ta静音')
    await bring(1, '连线中', '邀请主播')
    expect(await actions()).toEqual(['给ta开麦', '全员静音', '查看资料'])
    await app.tap('全员静音')
    expect(await actions()).toContain('全员开麦')
    await app.tap('查看资料')
    expect(app.requests('getUserInfo').at(-1)!.fields.id).toBe('3')
    await app.wait(200)
    await app.back()

    await bring(2, '连线中', '邀请主播')
    await app.tap('连线中')
    expect(app.all('.popup .link > *').map(tile => tile.textContent)).toEqual([2, 3, 106, 107].map(nameOf))
    await app.tap('结束')
    expect([sheets(app), others[0]!.coHosting.anchors.length]).toEqual([[], 3])
  })

  test('an invitation comes with the list switched off too, and the back key refuses it', async () => {
    const { app, others } = await withAnchors(3)
    const { coHosting } = others[0]!
    for (const text of ['主播连麦', '设置', '不再接受好友邀请']) await app.tap(text)
    coHosting.invite({ userId: '2', roomId, nickName: '', faceUrl: '' })
    await app.wait()
    expect(app.text()).toMatch(/陈知远邀请你加入连线.*拒绝\(15s\)/)
    await app.back()
    expect([sheets(app), coHosting.state]).toEqual([[], 'idle'])
  })
})
