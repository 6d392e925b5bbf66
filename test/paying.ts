import { PIN } from '@server/world/members'
import type { App } from './app'

/** On the keypad of the payment box or of the PIN sheet. */
export async function typePin(app: App, pin = PIN) {
  for (const digit of pin) await app.tap(digit)
}
