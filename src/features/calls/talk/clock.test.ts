import { CLIENT, showPart } from '@test/app'
import { expect, test, vi } from 'vitest'
import { allowances } from './allowances'
import { useTalkClock } from './clock'

const timeOf = (seconds: number) => ({ code: 1, response_data: seconds * 1000, member_id: 2 })

/** `told` has what happened, each with the clock's reading. */
async function startClock(kind: keyof typeof allowances, reply: object | 'offline') {
  const told: string[] = []
  let clock!: ReturnType<typeof useTalkClock>
  const setup = () => {
    clock = useTalkClock({
      sn: 'Q1',
      allowance: allowances[kind],
      remind: text => told.push(`${clock.text} ${/\d+分钟/.exec(text)![0]}`),
      timeUp: () => told.push(`${clock.text} end`),
    })
    return () => ''
  }
  const app = await showPart({ setup }, { as: CLIENT, replies: { order_hour_second: reply } })
  await clock.readTime()
  clock.start()
  return { app, clock, told }
}

test.for([
  ['call', 3600, ['57:01 5分钟', '62:00 end']],
  ['call', 180, ['05:00 end']],
  ['olderCall', 310, ['00:11 5分钟', '05:10 end']],
  ['room', 181, ['00:01 5分钟', '05:01 end']],
  ['room', 780, ['05:00 10分钟', '10:00 5分钟', '15:00 end']],
  ['room', 6000, ['87:00 15分钟', '92:00 10分钟', '97:00 5分钟', '102:00 end']],
  ['voiceRoom', 300, ['02:55 2分钟', '05:10 end']],
  ['voiceRoom', 125, ['02:15 end']],
] as const)('a %s with %i seconds of order time', async ([kind, seconds, expected]) => {
  const { app, told } = await startClock(kind, timeOf(seconds))
  await app.wait((seconds + 200) * 1000)
  expect(told).toEqual(expected)
  expect(app.requests('sendpush').map(({ fields }) => [fields.id, fields.type])).toEqual(expected.length > 1 ? [['2', '10']] : [])
})

test('after a doze the clock is right at once, and only the newest reminder comes', async () => {
  const { app, told } = await startClock('room', timeOf(1080))
  vi.setSystemTime(Date.now() + 659_000)
  await app.wait(1000)
  expect(told).toEqual(['11:00 10分钟'])
})

test('without the order time nothing ends; the time counts from when it is known', async () => {
  const { app, told } = await startClock('voiceRoom', 'offline')
  await app.wait(59_000)
  app.reply('order_hour_second', timeOf(20))
  await app.wait(2000)
  await app.wait(60_000)
  expect(told).toEqual(['01:30 end'])
})
