import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, site } from './site'
import { hasHeard, withDevices } from './talking'

test('sound arrives within 2 s of accepting a call', { retry: 2 }, async () => {
  const callee = await site.open('/pages/trtcMeeting/chatList', { as: COUNSELLOR, before: withDevices })
  const caller = await site.open('/pages/rtc/trtcCalling/trtcCalling?type=1&userId=2&callType=2&sn=Q2026000301&isType=2', {
    as: CLIENT,
    before: withDevices,
  })
  await caller.tap('确定')
  await callee.find('接听').tap({ trial: true })

  const accepted = Date.now()
  await callee.find('接听').tap()
  await expect.poll(() => Promise.all([caller, callee].map(hasHeard)), { interval: 20, timeout: 10_000 }).toEqual([true, true])
  const took = Date.now() - accepted
  await caller.tap('挂断')
  console.log(`accepting to sound at both ends: ${took} ms`)
  expect(took).toBeLessThan(2000)
})
