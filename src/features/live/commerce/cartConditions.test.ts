import { memberById } from '@server/world/account/members'
import { beginShow, closeShow, roomOf } from '@server/world/live/lives'
import { hasCart } from '@server/world/live/offers'
import { holdingsOf } from '@server/world/money/wallet'
import { ANCHOR, COUNSELLOR, startApp } from '@test/app'
import { typePin } from '@test/paying'
import { expect, test } from 'vitest'

const PAGE = '/pages/min/authentication/Certification_ofo/Certification_ofo'
const BELOW = '/pages/live_broadcast/index/index'

test('the second condition decides, the third does not', async () => {
  const app = await startApp(BELOW, {}, { as: COUNSELLOR })
  await app.open(PAGE)
  await app.tap('开通小黄车')
  expect([app.toast(), app.requests('setCondition')]).toEqual(['条件不符合', []])

  const room = roomOf(2)!
  beginShow(room, 'pushed')
  closeShow(room)
  await app.back()
  await app.open(PAGE)
  expect(app.text()).toMatch(/至少一场直播 ?已满足.*未满足/)
  await app.tap('开通小黄车')
  expect([app.toast(), hasCart(memberById(2)!)]).toEqual(['开通成功', true])
  await app.wait(600)
  expect(app.route()).toBe(BELOW)
})

test('where a deposit is due, the coins pay it', async () => {
  const app = await startApp(BELOW, {}, { as: ANCHOR, world: () => void (holdingsOf(memberById(3)!).cartDeposit = 0) })
  await app.open(PAGE)
  await app.tap('开通小黄车')
  await typePin(app)
  await app.wait(600)
  expect([app.route(), hasCart(memberById(3)!), memberById(3)!.coins]).toEqual([BELOW, true, 36_000])
})
