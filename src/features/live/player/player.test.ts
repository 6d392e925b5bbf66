import { groupById } from '@server/messaging/groups'
import { isFollowing } from '@server/world/account/follows'
import { memberById } from '@server/world/account/members'
import { roomOf } from '@server/world/live/lives'
import { publishBag } from '@server/world/live/luckyBags'
import { sayInRoom } from '@server/world/live/talk'
import { type App, CLIENT, NOW, type Start, startApp } from '@test/app'
import { group, peer } from '@test/peers'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { prase, readJson } from '@/platform/routes'
import { social } from '@/platform/social'

const PLAYER = '/pages/live_broadcast/livePlayer/livePlayer'
const END = '/pages/live_broadcast/End-of-live/End-of-live'
const BEFORE = '/pages/min/shield/shield'
const FREE = 'LiveRoom10000102'
const INPUT = '说点什么...'
/** From entering until the room's notices count. */
const READY = 6000

/** The client in the room of that anchor, once header and bar have come. */
async function watch(anchorId = 102, { query, ...o }: Start & { query?: object } = {}) {
  const app = await startApp(BEFORE, {}, { as: CLIENT, ...o })
  await app.open(PLAYER, { roomId: `LiveRoom10000${anchorId}`, is_live: 0, member_id: anchorId, ...query })
  await app.wait(1000)
  return app
}

const plays = (app: App) => app.all('video').length === 1 && !app.all('[role=progressbar]').length
const lines = (app: App) => app.all('[role=log] button').map(line => line.textContent!.trim())
const sent = (app: App, path: string) => app.requests(path).map(request => request.fields)
const likesShown = (app: App) => Number(/\d+/.exec(app.all('header .lines')[0]!.textContent!))

async function tapPicture(app: App, ...pauses: number[]) {
  for (const pause of pauses) {
    app.all('.view')[0]!.click()
    await app.wait(pause)
  }
}

test('under another page it is heard on, until that page sounds too, and again once the viewer is back', async () => {
  const app = await watch()
  const heard = () => document.querySelectorAll('video').length
  await app.open('/pages/home/winning/winning')
  expect(heard()).toBe(1)
  await app.back()
  await app.open(PLAYER, { roomId: 'LiveRoom10000103' })
  expect(heard()).toBe(0)
  app.reply('/in_room', 'offline')
  await app.back()
  expect([app.route(), plays(app)]).toEqual([PLAYER, false])
  app.reply('/in_room', 'normal')
  await app.tap('重试')
  expect(plays(app)).toBe(true)
})

describe('coming in', () => {
  test('a free room plays, under its watermark, topic, announcements and chat', async () => {
    const app = await watch()
    expect([plays(app), app.all('.watermark span').map(cell => cell.textContent)]).toEqual([true, Array(21).fill('1@林晓')])
    expect(app.text()).toMatch(/顾明川.*306.*42 观看.*请友善发言 ｜ 每周二.*今晚主题.*禁止未成年.*老师晚上好/)
    await app.wait(1500)
    expect(app.text()).toContain('林晓: 进入直播间')
  })

  test('a phone that plays no FLV takes the other address; a stream that stays away leads out of the room', async () => {
    const data = { flv: 'https://media.test/live/1.flv', webrtc: 'https://media.test/whep/1' }
    const replies = { '/getLiveAddress': { code: 1, data }, '/whep/1': () => new Response('', { status: 404 }) }
    const app = await watch(102, { replies })
    await app.wait(3500)
    expect([app.requests('/whep/1').length, app.toast()]).toEqual([1, '主播当前网络不佳'])
    await app.wait(17_000)
    expect([app.route(), app.toast()]).toEqual([BEFORE, '直播画面已中断'])
  })

  test('the stream is asked for only after the right password', async () => {
    const app = await watch(103)
    const give = async (digits: string) => (await app.type('密码', digits), app.tap('确定'))
    await give('000000')
    expect([app.toast(), app.requests('/getLiveAddress'), (app.find('密码') as HTMLInputElement).value]).toEqual([
      '观看密码错误',
      [],
      '',
    ])
    await give('123456')
    expect([plays(app), app.all('.watermark, [role=dialog]')]).toEqual([true, []])
    await app.wait(1000)
    expect(lines(app).filter(line => line.includes('老师晚上好'))).toHaveLength(1)
  })

  test('a paid room has neither picture nor bar until the right PIN has paid for it', async () => {
    const app = await watch(104)
    const give = async (digits: string) => (await app.type('密码', digits), app.tap('确定'))
    await app.tap('立即支付')
    await give('000000')
    expect([app.toast(), plays(app), app.all('.chat-bar')]).toEqual(['输入的支付密码不正确！', false, []])
    await give('123456')
    await app.wait(1000)
    expect([app.toast(), plays(app), app.all('.chat-bar').length, memberById(1)!.coins]).toEqual(['支付成功', true, 1, 49_000])
  })

  test('whose coins don’t cover the price is led to buy some, and comes back to it', async () => {
    const app = await watch(104)
    memberById(1)!.coins = 0
    await app.tap('立即支付')
    await app.type('密码', '123456')
    await app.tap('确定')
    await app.wait(1000)
    expect([app.toast(), app.route()]).toEqual(['您的钱包Quarni币不足！', '/pages/min/my/toRecharge'])
    await app.back()
    expect(app.text()).toContain('请输入支付密码¥10.00')
  })

  test.for([
    ['the back key', (app: App) => app.back()],
    ['its close mark', (app: App) => app.tap('关闭')],
  ] as const)('at the password prompt, %s leaves the room', async ([, close]) => {
    const app = await watch(103)
    await close(app)
    expect([app.routes(), app.requests('/exit_room').length]).toEqual([[BEFORE], 1])
  })

  test('a visitor is offered the sign-in, and no bar that would do nothing, and comes back to the show', async () => {
    const app = await startApp(PLAYER, { roomId: FREE })
    await app.wait(1000)
    expect([plays(app), app.text()]).toEqual([false, '登录后即可观看直播登录'])
    await app.tap('登录')
    await app.type('请输入手机号', CLIENT)
    await app.type('请输入密码', 'quarni123')
    await app.tap('登录')
    await app.wait(3000)
    expect([app.route(), plays(app), app.text()]).toEqual([PLAYER, true, expect.stringMatching(/顾明川.*老师晚上好/)])
  })

  test('a refusal is told in the words of the server', async () => {
    const app = await watch(105)
    expect([app.toast(), app.route()]).toEqual(['该直播间暂不对外开放', BEFORE])
  })

  test.for(['/in_room', '/getLiveAddress'])('when %s is lost, the reason shows and a retry brings the picture', async path => {
    const app = await watch(102, { replies: { [path]: 'offline' } })
    expect([plays(app), app.all('[role=alert]')[0]?.textContent]).toEqual([false, expect.stringContaining('网络连接失败')])
    app.reply(path, 'normal')
    await app.tap('重试')
    expect(plays(app)).toBe(true)
  })

  test('a page that waits plays only after the room has said "Preview"', async () => {
    const app = await watch(102, { query: { is_live: 1 } })
    expect(plays(app)).toBe(false)
    const anchor = await peer('102')
    await anchor.send(anchor.custom(group(FREE), { data: '{"type":"Preview"}' }))
    await app.wait(1000)
    expect([plays(app), app.requests('/in_room').length]).toEqual([true, 2])
  })
})

describe('the screen', () => {
  test('a line goes out with its emoji, as plain text, and the buttons come back', async () => {
    const app = await watch()
    await app.type(INPUT, '<b>x</b>')
    expect(() => app.find('礼物')).toThrow()
    for (const step of ['表情', '❤', '❤', '键盘', '发送']) await app.tap(step)
    expect([lines(app).at(-1), (app.find(INPUT) as HTMLInputElement).value]).toEqual(['粉丝林晓: <b>x</b>❤❤', ''])
    expect(app.find('礼物')).toBeTruthy()
  })

  test('a long press puts a line into the input', async () => {
    const app = await watch()
    app.find('小鹿慢慢: 老师晚上好').dispatchEvent(new Event('pointerdown'))
    await app.wait(500)
    expect([(app.find(INPUT) as HTMLInputElement).value, document.activeElement]).toEqual(['老师晚上好', app.find(INPUT)])
  })

  test.for([
    [[249, 300], 1, true],
    [[250, 300], 0, false],
    [[200, 200, 300], 2, true],
  ] as const)('taps %j ms apart give %i likes; typing goes on: %s', async ([pauses, likes, typing]) => {
    const app = await watch()
    await app.type(INPUT, '你')
    await tapPicture(app, ...pauses)
    expect([likesShown(app), app.text().includes('发送')]).toEqual([306 + likes, typing])
  })

  test('one tap on the like button is one like, which the anchor hears', async () => {
    const app = await watch()
    const anchor = await peer('102')
    await app.tap('点赞')
    expect([likesShown(app), anchor.heard.received.map(({ payload }) => payload)]).toMatchObject([
      307,
      [{ data: '{"type":"praise"}' }],
    ])
  })

  test('the header unfollows, follows, and opens the profile', async () => {
    const app = await watch()
    await app.tap('已关注')
    expect(isFollowing(1, 102)).toBe(false)
    await app.wait(600)
    await app.tap('关注')
    expect([isFollowing(1, 102), app.text()]).toEqual([true, expect.stringContaining('已关注关注成功')])
    await app.tap('顾明川')
    expect(app.query()).toEqual({ member_id: '102' })
  })

  test("the courseware opens from the room's word on it, at the anchor's page", async () => {
    const app = await watch()
    await (await peer('102')).groups.update(FREE, { fields: { file_index: '2' } })
    sayInRoom(roomOf(102)!, '主播打开了PPT')
    await app.wait()
    await app.tap('官方Quarnivox: 主播打开了PPT')
    expect(app.text()).toContain('3 / 3')
    await app.tap('上一页')
    expect([app.text(), groupById(FREE).fields.file_index]).toEqual([expect.stringContaining('2 / 3'), '2'])
  })

  test('a received gift shows its count until its banner has had its time', async () => {
    const app = await watch()
    const giver = await peer('2')
    await giver.groups.join(FREE)
    await app.wait(READY)
    await giver.send(giver.custom(group(FREE), { data: '{"type":"gift","gift_id":1,"gift_num":4}' }))
    await app.wait()
    expect(app.text()).toContain('苏静宜送小花x4')
    await app.wait(3800)
    expect(app.text()).not.toContain('送小花')
  })

  test("what a room offers has its badge, and the anchor's flash sale its card", async () => {
    function world() {
      memberById(102)!.coins = 100
      publishBag(roomOf(102)!, { coins: 1, places: 1, seconds: 65 })
    }
    const sale = { type: 3, title: '睡眠课', limit_time: 2, price: 990, time_remaining: 120, seckill_end_time: NOW / 1000 + 121 }
    const replies = {
      '/pushGoods': { code: 1, response_data: [{ type: 3, item_id: 1, title: '好课' }] },
      '/getShopCarInfoBySecKill': { code: 1, data: sale },
    }
    const app = await watch(102, { world, replies })
    expect(['好课', '优惠券', '福袋'].map(label => app.find(label).closest('button')!.textContent!.trim())).toEqual([
      '',
      '优惠券',
      '01:04',
    ])
    const anchor = await peer('102')
    await anchor.send(anchor.custom(group(FREE), { data: '{"type":"seckill","item_type":3,"id":1,"shelves":1}' }))
    await app.wait()
    expect(app.text()).toContain('秒杀课程02分00秒睡眠课¥9.90抢')
    // A sale stays on a cleared screen: who doesn't know of it wouldn't restore the screen in time.
    for (const text of ['更多', '清屏']) await app.tap(text)
    expect(app.text()).toMatch(/@林晓秒杀课程.*抢$/)
    await app.tap('恢复屏幕')
    await app.tap('关闭')
    expect(app.text()).not.toContain('秒杀')
  })

  test('a cleared screen shows the picture alone, and takes no likes, until it is restored', async () => {
    const app = await watch()
    await app.tap('更多')
    await app.tap('清屏')
    await tapPicture(app, 100, 400)
    expect(app.all('.screen button').map(button => button.getAttribute('aria-label'))).toEqual(['退出', '恢复屏幕'])
    await app.tap('恢复屏幕')
    expect([likesShown(app), lines(app).length]).toEqual([306, 5])
  })

  test('of a long chat only the end is drawn', async () => {
    const app = await watch()
    for (let n = 1; n <= 300; n++) sayInRoom(roomOf(102)!, `第${n}句`)
    await app.wait()
    expect([lines(app).at(-1), lines(app).length < 100]).toEqual(['官方Quarnivox: 第300句', true])
  })
})

describe('sharing', () => {
  test('inside the app it is recorded first, and the card leads to the news of the room', async () => {
    const app = await watch()
    await app.tap('分享')
    await app.tap('Quarnivox')
    const card = readJson<{ href: string }>(app.query()?.share_data)!
    expect([card, prase(card.href), sent(app, '/qnlive_share')]).toMatchObject([
      { label: '正在直播中：顾明川', title: '顾明川邀请你观看直播' },
      `/pages/live_broadcast/LiveNews/LiveNews?roomId=${FREE}&member_id=102&from_member_id=1`,
      [{ objid: '102', type: '2', mode: '2' }],
    ])
  })

  test.for([
    [true, '分享成功', 1],
    [false, '分享失败', 0],
  ] as const)('outside, when it goes out: %s', async ([goesOut, words, records]) => {
    const app = await watch()
    const share = vi.spyOn(social, 'share').mockResolvedValue(goesOut)
    onTestFinished(() => share.mockRestore())
    await app.tap('分享')
    await app.tap('朋友圈')
    await app.wait(800)
    expect([app.toast(), app.requests('/qnlive_share').length]).toEqual([words, records])
    expect(share.mock.calls[0]![0]).toMatchObject({
      scene: 'moments',
      link: expect.stringContaining(`/H5_live?roomId=${FREE}&is_live=0&from_member_id=1`),
    })
  })

  test('a link that was only copied is not called a success', async () => {
    const app = await watch()
    await app.tap('分享')
    await app.tap('微信好友')
    await app.wait(900)
    expect(app.toast()).toBe('链接已复制，可粘贴给好友')
  })
})

describe('the watch task', () => {
  test.for([
    [false, 330],
    [true, 320],
  ] as const)('after ten minutes, having been away: %s', async ([away, points]) => {
    const app = await watch(102, { query: { from_member_id: 7 } })
    if (away) for (const hidden of [true, false]) await app.hide(hidden)
    await app.wait(600_000)
    expect([memberById(1)!.integral, sent(app, '/completeLiveTask')]).toMatchObject([points, away ? [] : [{ from_id: '7' }]])
  })
})

describe('the end', () => {
  test("the anchor's end shows their card for three seconds", async () => {
    const app = await watch()
    await (await peer('102')).groups.dismiss(FREE)
    await app.wait(1000)
    expect([app.routes(), app.query(), app.text()]).toEqual([[BEFORE, END], {}, expect.stringMatching(/顾明川.*退出直播间 2/)])
    await app.wait(2000)
    expect(app.routes()).toEqual([BEFORE])
  })

  test.for([
    [{ type: 1 }, '参数错误参数错误'],
    [{ type: 2 }, '暂无直播暂无直播'],
    [{ type: 4, info: { name: '顾明川' } }, '无权限您没有权限进入'],
    [{ info: '{' }, '直播已结束直播已结束'],
  ] as const)('opened with %j, the end page stays and reads %s', async ([query, text]) => {
    const app = await startApp(BEFORE, {}, { as: CLIENT })
    await app.open(END, query)
    await app.wait(5000)
    expect([app.route(), app.text()]).toEqual([END, text])
  })
})
