import { expect, test } from 'vitest'
import type { MessageRow } from './api'
import { readingSeconds } from './burning'
import { timeLabeller, withNewest } from './rows'

const at = (...times: number[]) => times.map(time => ({ ID: String(time), time }) as MessageRow)

test('a time stands after a pause, and an older page moves none', () => {
  const label = timeLabeller()
  expect(label(at(1000, 1300, 1301, 1400))).toEqual([false, false, true, false])
  expect(label(at(900, 1000, 1300, 1301, 1400))).toEqual([false, false, false, true, false])
})

test.for([
  ['joins on', at(3, 4, 5), false, [1, 2, 3, 4, 5, 9]],
  ['leaves a gap', at(6, 7), false, [6, 7, 9]],
  ['is a cleared history', at(), true, [9]],
] as const)('the newest page %s', ([, page, isWhole, times]) => {
  const { rows } = withNewest(at(1, 2, 3, 4, 9), [...page], isWhole, row => row.time === 9)
  expect(rows.map(row => row.time)).toEqual(times)
})

test('the reading time follows the length', () => {
  const seconds = (length: number) =>
    readingSeconds({ type: 'TIMTextElem', payload: { text: '字'.repeat(length) } } as MessageRow)
  expect([0, 20, 21, 40, 41, 120, 121].map(seconds)).toEqual([60, 10, 20, 20, 30, 40, 50])
})
