import { PIN } from '@server/world/account/members'
import type { App } from './app'

/** On the keypad of the payment box or of the PIN sheet. */
export async function typePin(app: App, pin = PIN) {
  for (const digit of pin) await app.tap(digit)
}

/** Through the checkout popup that is open, with a coupon if one is named. */
export async function checkOut(app: App, coupon?: string) {
  if (coupon) {
    await app.tap('优惠券')
    await app.tap(coupon)
    await app.wait(1000)
  }
  const tick = app.all('[role=checkbox]')[0]!
  if (tick.getAttribute('aria-checked') !== 'true') tick.click()
  await app.tap('立即下单')
}
