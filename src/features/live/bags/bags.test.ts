import { setFollowing } from '@server/world/account/follows'
import { memberById } from '@server/world/account/members'
import { roomOf } from '@server/world/live/lives'
import { type BagTerms, luckyBags, publishBag } from '@server/world/live/luckyBags'
import type { App } from '@test/app'
import { GATES_OPEN } from '@test/live'
import { onPlayer, onPusher, sent } from '@test/livePages'
import { expect, test } from 'vitest'

const COINS = '请输入Quarni币个数'
const WINNERS = '请输入中奖人数'

const isOpen = (app: App) => app.all('[role=dialog][aria-label=福袋]').length > 0
const hasBadge = (app: App) => app.all('button > [aria-label=福袋]').length > 0

async function atTheForm() {
  const app = await onPusher({ live: true })
  for (const text of ['更多', '福袋']) await app.tap(text)
  return app
}

/** The client, a follower, looks into a bag of three minutes. */
async function atABag(terms: Partial<BagTerms> = {}) {
  const app = await onPlayer()
  await app.wait(GATES_OPEN)
  memberById(102)!.coins = 10_000
  setFollowing(1, 102, true)
  publishBag(roomOf(102)!, { coins: 5, places: 2, seconds: 180, follow: true, ...terms })
  await app.wait(1000)
  await app.tap('福袋')
  return app
}

test("the form asks for both figures, and stays as it is after the server's refusal", async () => {
  const app = await atTheForm()
  for (const [coins, winners, told] of [
    ['', '', COINS],
    ['1', '0', WINNERS],
    ['9999', '3', '您的钱包Quarni币不足！'],
  ] as const) {
    await app.type(COINS, coins)
    await app.type(WINNERS, winners)
    await app.tap('发布')
    expect([app.toast(), isOpen(app)]).toEqual([told, true])
  }
  expect(sent(app, 'addLuckybag')).toMatchObject([{ per_price: '999', win_count: '3', participant_type: '1', countdown: '1' }])
})

test('the choices travel once; the anchor draws early, and the countdown ends with it', async () => {
  const app = await atTheForm()
  for (const text of ['参与对象', '仅限粉丝', '倒计时', '10分钟', '参与方式', '关注主播', '一键发表评论', '清空'])
    await app.tap(text)
  await app.type('请输入评论内容', '晚安')
  await app.tap('确定')
  app.find('发布').click()
  await app.tap('发布')
  const [fields, ...more] = sent(app, 'addLuckybag')
  expect([app.toast(), isOpen(app), more]).toEqual(['发布成功', false, []])
  expect(fields).toMatchObject({ types: '0', record_id: String(roomOf(3)!.show!.id), participant_type: '2', countdown: '2' })
  expect(fields!.participant_data).toBe(
    '[{"t":"关注主播","check":0,"txt":"老师辛苦了"},{"t":"分享直播间","check":0,"txt":"老师辛苦了"},{"t":"一键发表评论","check":1,"txt":"晚安"}]',
  )

  luckyBags()[0]!.joined.add(memberById(1)!)
  await app.wait(1000)
  await app.tap('福袋')
  expect(app.text()).toMatch(/1人已参加\/3中奖名额\s*09:59/)
  await app.tap('等待开奖')
  await app.wait(1000)
  expect([isOpen(app), hasBadge(app)]).toEqual([true, false])
  expect(app.text()).toMatch(/1位幸运观众.*林晓\s*1Quarni币/)
})

test('a viewer joins, wins at the time though no page asks for the draw, and is led to the winners', async () => {
  const app = await atABag()
  expect(app.text()).toMatch(/02:59.*总10Quarni币.*2个福袋.*关注主播\s*已达成/)
  await app.tap('立即参与')
  expect([app.toast(), isOpen(app)]).toEqual(['参与成功', false])
  expect(sent(app, 'joinLuckybag')).toMatchObject([{ record_id: String(roomOf(102)!.show!.id) }])
  await app.tap('福袋')
  app.find('已参与')

  await app.wait(180_000)
  expect([isOpen(app), hasBadge(app)]).toEqual([false, false])
  expect(app.text()).toMatch(/您获得\s*5Quarni币/)
  await app.tap('查看中奖观众')
  expect([app.text().includes('您获得'), app.text().includes('1位幸运观众')]).toEqual([false, true])
})

test('an unmet condition sends no request; the comment is put into the input, and counts once it is sent', async () => {
  const app = await atABag({ keyword: '晚安', share: true })
  await app.tap('立即参与')
  expect([app.toast(), isOpen(app), (app.find('说点什么...') as HTMLInputElement).value]).toEqual([
    '参与前还需：分享直播间、一键发表评论',
    false,
    '晚安',
  ])
  for (const text of ['发送', '福袋']) await app.tap(text)
  expect(app.text()).toMatch(/分享直播间\s*未达成.*一键发表评论\s*已达成/)
  await app.tap('立即参与')
  expect([isOpen(app), (app.find('说点什么...') as HTMLInputElement).value, sent(app, 'joinLuckybag')]).toEqual([false, '', []])
})

test.for([
  [2, false],
  [0, true],
] as const)('a join that is answered with %i is told; the badge stays: %s', async ([code, stays]) => {
  const app = await atABag()
  app.reply('joinLuckybag', { code, msg: '来晚了' })
  await app.tap('立即参与')
  expect([app.toast(), hasBadge(app)]).toEqual(['来晚了', stays])
})

test('a bag that the server refuses to show is not shown as it was before', async () => {
  const app = await atABag()
  await app.back()
  app.reply('getLuckybag', 'refused')
  await app.tap('福袋')
  expect([app.toast(), isOpen(app)]).toEqual(['服务繁忙', false])
})
