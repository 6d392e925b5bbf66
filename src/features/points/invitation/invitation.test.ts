import { invitationDrives, inviteesIn, RUNNING_DRIVE } from '@server/world/points/invitations'
import { referrerOf } from '@server/world/promotion/referrals'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { ask } from '@test/asking'
import { expect, onTestFinished, test, vi } from 'vitest'
import { register } from '@/features/account/registration/api'
import { type Share, social } from '@/platform/social'

const DRIVE = '/pages/vote/vote-item'

const join = (mobile: string, invitation: object) =>
  ask(undefined, register, { mobile, code: '888888', nickname: '小雨', phonecode: '86', ...invitation })

test('a friend who registers by the link of a participant takes a place, and is signed in', async () => {
  const sent: Share[] = []
  const spy = vi.spyOn(social, 'share').mockImplementation(async share => (sent.push(share), true))
  onTestFinished(() => spy.mockRestore())
  const app = await startApp(DRIVE, { id: RUNNING_DRIVE }, { as: CLIENT })
  await app.tap('邀请好友')
  expect(app.toast()).toBe('请先报名')
  await app.tap('报名活动')
  expect(app.toast()).toBe('报名成功')
  await app.tap('立即邀请好友')
  await app.tap('微信好友')
  const [, query] = /#\/pages\/login\/register\?(.*)$/.exec(sent[0]!.link!)!
  expect(query).toBe(`integral_tj_id=1&integral_id=${RUNNING_DRIVE}`)

  await join('13911110000', Object.fromEntries(new URLSearchParams(query)))
  await app.wait(1000)
  expect(app.text()).toMatch(/小雨\s*已注册\s*已登录/)
  expect(referrerOf(inviteesIn(RUNNING_DRIVE, 1)[0]!.member)?.id).toBe(1)
  await app.tap('小雨')
  expect(app.text()).toMatch(/^小雨的推广/)
})

test('only a participant’s link to a running activity counts', async () => {
  await startApp()
  await join('13911110001', { integral_tj_id: 1, integral_id: RUNNING_DRIVE })
  await join('13911110002', { integral_tj_id: 1, integral_id: invitationDrives()[1]!.id })
  await join('13911110003', { integral_id: RUNNING_DRIVE })
  expect([inviteesIn(RUNNING_DRIVE, 1).length, inviteesIn(invitationDrives()[1]!.id, 1).length]).toEqual([0, 1])
})

test.for([
  [COUNSELLOR, 0, ['上一期获奖名单已公布', '查看课程', '立即邀请好友']],
  [CLIENT, 1, ['已结束', '活动已结束']],
  [undefined, 0, ['报名活动']],
] as const)('%s at activity %i', async ([as, nth, shown]) => {
  const app = await startApp(DRIVE, { id: RUNNING_DRIVE + nth }, { as })
  for (const text of shown) expect(app.text()).toContain(text)
  if (!as) {
    await app.tap('邀请好友')
    expect(app.toast()).toBe('您未登录')
  }
})
