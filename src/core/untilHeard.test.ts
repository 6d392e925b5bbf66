import { showPart } from '@test/app'
import { expect, test } from 'vitest'
import { defineComponent, h } from 'vue'
import { events } from '@/platform/events'
import { noAnswer } from '@/platform/http'
import { pages } from '@/platform/pages'
import { HOME } from '@/platform/pageTable'
import { useUntilHeard } from './untilHeard'

async function waiting() {
  const seen = { tries: 0, refreshed: 0, answer: undefined as unknown, offline: true }
  async function ask() {
    seen.tries++
    if (seen.offline) throw noAnswer()
    return 'paid for'
  }
  const app = await showPart(
    defineComponent(() => {
      const untilHeard = useUntilHeard()
      events.on('own_records_stale', () => void seen.refreshed++)
      void untilHeard(ask).then(answer => (seen.answer = answer))
      return () => h('p')
    }),
  )
  await app.wait(4000)
  return { app, seen }
}

test('it asks until the line is back, and then everything that is one’s own is read again', async () => {
  const { app, seen } = await waiting()
  const before = [seen.tries > 1, app.busy(), seen.refreshed]
  seen.offline = false
  await app.wait(2000)
  expect([...before, seen.answer, app.busy(), seen.refreshed]).toEqual([true, true, 0, 'paid for', false, 1])
})

test('it asks no more once its page has closed', async () => {
  const { app, seen } = await waiting()
  pages.switchTab(HOME)
  await app.wait()
  const { tries } = seen
  await app.wait(20_000)
  expect([seen.tries - tries, seen.answer]).toEqual([0, undefined])
})
