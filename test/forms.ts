import { expect } from 'vitest'
import type { App } from './app'

/** Fills a form step by step. Before each step, a tap on the button must name what is still missing. */
export async function fillAsTold(app: App, button: string, steps: [missing: string, supply: () => Promise<unknown>][]) {
  for (const [missing, supply] of steps) {
    await app.tap(button)
    expect(app.toast()).toBe(missing)
    await supply()
  }
  await app.tap(button)
}

/** Opens a row's picker and takes what it stands on. */
export async function pick(app: App, row: string, confirm = '确定') {
  await app.tap(row)
  await app.tap(confirm)
  await app.wait(400)
}
