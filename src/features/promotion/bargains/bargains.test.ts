import { memberById } from '@server/world/account/members'
import { enrol } from '@server/world/account/logins'
import { courseById } from '@server/world/courses/courses'
import { grantCourse, owns } from '@server/world/courses/studies'
import { bargainOf } from '@server/world/promotion/bargains'
import { creditTo } from '@server/world/promotion/referrals'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { ask } from '@test/asking'
import { expect, test } from 'vitest'
import { bargainHelp } from '@/features/account/registration/api'
import { bargainInfo } from './api'

const BARGAIN = '/pages/min/poster/Bargain-price/Bargain-price'
const OWN = 36
const OVER = 38

const help = (helper: number, project_id = OWN, member_id = 1) => ask(helper, bargainHelp, { project_id, member_id })

test('each friend cuts once, the owner never, and the last cut gives the course', async () => {
  await startApp()
  expect(await help(1)).toMatchObject({ code: 0 })
  expect(await help(2)).toMatchObject({ code: 1 })
  expect(await help(2)).toMatchObject({ code: 2, msg: '您已帮好友砍过一刀' })
  expect(owns(1, OWN)).toBe(false)

  const newcomer = enrol({ mobile: '13911112222' })
  creditTo('1', newcomer)
  expect(await help(newcomer.id)).toMatchObject({ code: 1 })
  const { data } = await ask(1, bargainInfo, { project_id: OWN, from_id: 0 })
  expect(data).toMatchObject({ status: 2, scale: 100, finish_price: '139.00' })
  expect(data?.sign_list?.map(({ type }) => type)).toEqual([1, 0, 0])
  expect([owns(1, OWN), (await help(3)).code]).toEqual([true, 2])
})

test('nobody cuts the price of a course that its owner has bought meanwhile', async () => {
  await startApp()
  grantCourse(1, courseById(OWN)!)
  expect(await help(2)).toMatchObject({ code: 2, msg: '活动已结束' })
})

test("a shared link asks at once for a cut, and passes on the owner's bargain", async () => {
  const app = await startApp(BARGAIN, { open_id: OWN, from_member_id: 1, hdf: 9 }, { as: COUNSELLOR })
  await app.wait(200)
  await app.tap('帮好友砍一刀')
  expect([app.toast(), app.text()]).toEqual(['砍价成功', expect.stringContaining('立即参加活动')])
  expect(app.text()).not.toContain('助力者')
  await app.tap('立即参加活动')
  expect(app.query()).toEqual({ istype: '6' })
})

test('an ended bargain is shared no more, but begins again', async () => {
  const app = await startApp(BARGAIN, { open_id: OVER }, { as: CLIENT })
  await app.tap('分享')
  expect(app.toast()).toBe('活动已结束')
  await app.tap('重新参与活动')
  expect([app.toast(), app.text()]).toEqual(['参与成功', expect.stringContaining('邀请好友砍一刀')])
  expect(bargainOf(1, courseById(OVER))?.cuts).toEqual([])
})

test("a helper who takes part again starts a bargain of their own, not the friend's", async () => {
  const app = await startApp(BARGAIN, { open_id: OVER, from_member_id: 1, hdf: 9 }, { as: COUNSELLOR })
  await app.tap('重新参与活动')
  await app.wait(700)
  expect(app.query()).toEqual({ open_id: String(OVER) })
  expect(app.text()).toContain(`${memberById(2)!.nickname}的砍价`)
})
