import { afterEach, expect, test, vi } from 'vitest'
import * as clock from './serverClock'
import { settings } from './settings'

const NOW = '2026-03-07T02:00:00Z'
const { timeZone } = settings
afterEach(() => {
  vi.useRealTimers()
  settings.timeZone = timeZone
  clock.hearTime(new Date().toISOString(), Date.now())
})

/** This phone is in Shanghai. */
function serversIn(zone: string) {
  vi.useFakeTimers({ now: new Date(NOW) })
  settings.timeZone = zone
  clock.hearTime(NOW, Date.now())
}
const text = (ms: number) => new Date(ms).toISOString().slice(0, 16)

test.for([
  ['Asia/Shanghai', '2026-03-07T10:00', '2026-03-08T11:30', ''],
  ['', '2026-03-07T10:00', '2026-03-08T11:30', ''],
  ['Asia/Kathmandu', '2026-03-07T07:45', '2026-03-08T13:45', '（UTC+5.75时间）'],
  // On that day its clocks go forward at 2:00.
  ['America/New_York', '2026-03-06T21:00', '2026-03-08T23:30', '（UTC-5时间）'],
] as const)('servers in "%s" show %s, and their half past seven in the evening is %s', ([zone, shown, evening, mark]) => {
  serversIn(zone)
  expect([text(clock.wallClock()), clock.zoneMark()]).toEqual([shown, mark])
  for (const moment of [clock.momentOf('2026-03-08', 19.5 * 60), clock.momentIn('2026-03-08 19:30')])
    expect(text(moment)).toBe(evening)
})

test('a sentence that names an hour says whose time it is, where the phone is elsewhere', () => {
  const [hours, link] = ['改签到了 12-30 20:00-21:00、22:00-23:00。', '<img src="https://10.10:8080/a.png">']
  serversIn('Asia/Shanghai')
  expect(clock.withZone(hours)).toBe(hours)
  serversIn('America/New_York')
  expect([clock.withZone(hours), clock.withZone(link)]).toEqual(['改签到了 12-30 20:00-21:00、22:00-23:00（UTC-5时间）。', link])
})

test.for([
  ['a wrong clock is put right', '2026-03-07T02:09:00Z', 100, 540_000],
  ['a second is nothing', '2026-03-07T02:00:01Z', 100, 0],
  ['a slow answer says nothing', '2026-03-07T01:59:00Z', 9000, 0],
  ['nor does one without a date', null, 100, 0],
] as const)('%s', ([, date, took, ahead]) => {
  serversIn('')
  clock.hearTime(date, Date.now() - took)
  expect(clock.serverNow() - Date.now()).toBe(ahead)
})
