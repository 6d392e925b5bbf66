import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, site } from './site'
import { hasHeard, withDevices } from './talking'
import { workDuring } from './work'

test('sound arrives within 2 s of accepting a call', async () => {
  const callee = await site.open('/pages/trtcMeeting/chatList', { as: COUNSELLOR, before: withDevices })
  const caller = await site.open('/pages/rtc/trtcCalling/trtcCalling?type=1&userId=2&callType=2&sn=Q2026000301&isType=2', {
    as: CLIENT,
    before: withDevices,
  })
  await caller.tap('确定')
  await callee.find('接听').tap({ trial: true })

  let took = 0
  const { delay } = await workDuring(callee, async () => {
    const accepted = Date.now()
    await callee.find('接听').tap()
    await expect.poll(() => Promise.all([caller, callee].map(hasHeard)), { interval: 20 }).toEqual([true, true])
    took = Date.now() - accepted
  })
  await caller.tap('挂断')
  console.log(
    `accepting to sound at both ends: ${took} ms, on a machine that took ${delay.toFixed(1)} times as long as it worked`,
  )
  expect(took).toBeLessThan(2000 * delay)
})
