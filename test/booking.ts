/** For tests that order a consultation. */
import { serviceById } from '@server/world/counselling/counsellors'
import type { App } from './app'
import { typePin } from './paying'

/** The counsellor's hourly service at 99.00, which the client's coins can pay. */
export const HOURLY_SERVICE = 1002
export const priceAt99 = () => [1001, HOURLY_SERVICE, 1003].forEach(id => (serviceById(id)!.price = 9900))

/** The word under a slot's time; undefined where the slot isn't shown. */
export const slotReads = (app: App, time: string) =>
  app
    .all('.slot')
    .find(slot => slot.textContent.trim().startsWith(time))
    ?.textContent.replace(time, '')
    .trim()

export const pickedSlots = (app: App) => app.all('.slot.picked time').map(time => time.textContent)

export async function pick(app: App, day: string, ...slots: string[]) {
  for (const text of [day, ...slots]) await app.tap(text)
}

export async function payInCoins(app: App) {
  await app.tap('Quarni币支付')
  await app.tap('立即付款')
  await typePin(app)
}
