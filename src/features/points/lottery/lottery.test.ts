import { memberById } from '@server/world/account/members'
import { pointsEntries } from '@server/world/points/ledger'
import { daysAgo } from '@server/world/state'
import { CLIENT, startApp } from '@test/app'
import { unheard } from '@test/network'
import { expect, test } from 'vitest'
import { drawLottery } from './api'
import { positionOf, turnedTo } from './wheel'

const ROUTE = '/pages/PointsMall/lotteryDraw'
const client = () => memberById(1)!

test.each([
  ['a first draw', 3, 0, 360 + 2880 - 135],
  ['then one that completes the turn', 0, 3105, 3105 + 135 + 2880],
  ['the same prize again', 0, 6120, 6120 + 9 * 360],
])('%s', (_, position, before, after) => {
  expect(turnedTo(position, 8, before)).toBe(after)
})

test.each([
  [{ prize_id: '12', prize_title: '甲' }, 1],
  [{ prize_id: '', prize_title: '丙' }, 2],
  [{ prize_id: 0, prize_title: '乙' }, 1],
  [{ prize_id: 99, prize_title: '丙' }, 0],
  [{}, 0],
])('%j stops the wheel at %i', (won, position) => {
  const prizes = ['甲', '乙', '丙'].map((prize_title, index) => ({ prize_id: 11 + index, prize_title }))
  expect(positionOf(won, prizes)).toBe(position)
})

/** What stands under the pointer. */
function pointedAt(all: HTMLElement[]) {
  const turned = /rotate\((\d+)deg\)/.exec(all[0]!.parentElement!.style.transform)![1]
  return all.find(prize => (Number(/[\d.]+/.exec(prize.style.transform)![0]) + Number(turned)) % 360 === 0)?.textContent
}

test('one draw at a time takes its price, stops at the prize that it names, and is recorded', async () => {
  const app = await startApp(ROUTE, {}, { as: CLIENT })
  const won: string[] = []
  for (let draw = 1; draw <= 3; draw++) {
    // Faster than the button can be disabled.
    const button = app.find('抽奖')
    button.click()
    button.click()
    await app.wait()
    await app.tap('抽奖')
    expect(app.requests('/IntegralAll/lottery')).toHaveLength(draw)
    await app.wait(4600)
    won.unshift(app.all('.prize')[0]!.textContent)
    await app.tap('知道了')
    expect(pointedAt(app.all('.wheel li'))).toBe(won[0])
  }
  expect(pointsEntries().filter(({ by, at }) => by === -10 && at > daysAgo(1))).toHaveLength(3)
  await app.tap('历史抽奖记录')
  expect(app.all('li p').map(row => row.textContent)).toEqual([...won, '5个Davoder'])
})

test('without points the wheel stands still, and can be tried again', async () => {
  const app = await startApp(ROUTE, {}, { as: CLIENT, world: () => void (client().integral = 9) })
  await app.tap('抽奖')
  expect([app.toast(), client().integral, pointedAt(app.all('.wheel li'))]).toEqual(['您的Davoder不足', 9, '5个Davoder'])
  await app.tap('抽奖')
  expect(app.requests('/IntegralAll/lottery')).toHaveLength(2)
})

test('a draw whose answer was lost is told at the next tap, and paid once', async () => {
  const app = await startApp(ROUTE, {}, { as: CLIENT, replies: { '/IntegralAll/lottery': unheard(drawLottery) } })
  await app.tap('抽奖')
  const left = client().integral
  expect(app.toast()).toBe('网络连接失败')
  app.reply('/IntegralAll/lottery', 'normal')
  await app.tap('抽奖')
  await app.wait(4600)
  expect([app.all('.prize').length, client().integral]).toEqual([1, left])
})
