import { showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h, ref } from 'vue'
import TimePicker from './TimePicker.vue'
import TimeWheelPopup from './TimeWheelPopup.vue'
import { entriesOf, type Limits, type Part, PARTS, type PickedTime, startOf } from './wheels'

const usual: Limits = { beginDate: '2025-06-15', endDate: '2030', hourBegin: 1, hourEnd: 23, minutesInterval: 1 }

test.each<[Part, string, Partial<Limits>, number[]]>([
  ['year', '2025-6-15', {}, [2025, 2030, 6]],
  ['year', '2025-6-15', { endDate: '2020' }, [2025, 2025, 1]],
  ['month', '2025-6-15', {}, [6, 12, 7]],
  ['day', '2025-6-15', {}, [15, 30, 16]],
  ['day', '2026-1-9', {}, [1, 31, 31]],
  ['day', '2028-2-9', {}, [1, 29, 29]],
  ['day', '2030-1-1', {}, [1, 1, 1]],
  ['hour', '', { hourBegin: '09', hourEnd: '20' }, [9, 20, 12]],
  ['hour', '', { beginDate: '2025-6-15 11:20' }, [11, 23, 13]],
  ['minute', '', { beginDate: '2025-6-15 11:20' }, [20, 59, 40]],
  ['minute', '2025-6-16 11:00', { beginDate: '2025-6-15 11:20' }, [0, 59, 60]],
  ['minute', '', { minutesInterval: '15' }, [0, 45, 4]],
])('the %s wheel at %s with %o', (part, time, own, firstLastCount) => {
  const limits = { ...usual, ...own }
  const entries = entriesOf(part, startOf(time, PARTS, limits), limits)
  expect([entries[0], entries.at(-1), entries.length]).toEqual(firstLastCount)
})

test.each([
  ['', '2025 6 15 1 0 0'],
  ['2024/01/01 08:00:00', '2025 6 15 1 0 0'],
  ['2026-03-07 08:30:05', '2026 3 7 8 30 5'],
  ['2031-05-05 08:00:00', '2030 1 1 1 0 0'],
])('"%s" starts at %s', (time, start) => {
  expect(Object.values(startOf(time, PARTS, usual)).join(' ')).toBe(start)
})

test('a day that the new month lacks becomes 1; the mask reports nothing, and each opening starts afresh', async () => {
  const picker = ref<InstanceType<typeof TimePicker>>()
  const picked: PickedTime[] = []
  const params = { year: true, month: true, day: true, timestamp: true }
  const app = await showPart(() => [
    h('button', { onClick: () => picker.value!.open() }, '日期'),
    h(TimePicker, { ref: picker, params, defaultTime: '2024-03-31 08:00:00', onConfirm: time => picked.push(time) }),
  ])
  for (const text of ['日期', '02月', '确认', '日期', '2026年']) await app.tap(text)
  await app.tapMask()
  for (const text of ['日期', '05月', '确认']) await app.tap(text)
  expect(picked).toEqual([
    { year: '2024', month: '02', day: '01', timestamp: Date.UTC(2024, 1, 1) / 1000 },
    { year: '2024', month: '05', day: '31', timestamp: Date.UTC(2024, 4, 31) / 1000 },
  ])
})

test('the time wheel popup starts at the full hour after the parts that it is given, also beyond its last year', async () => {
  const popup = ref<InstanceType<typeof TimeWheelPopup>>()
  let chosen = ''
  const app = await showPart(() => h(TimeWheelPopup, { ref: popup, end: '2026', onConfirm: time => (chosen = time.result) }))
  popup.value!.Modal_Show([2027, 3, 7, 0, 20, 5, 1])
  await app.wait()
  for (const text of ['09日', '确定']) await app.tap(text)
  expect(chosen).toBe('2027-03-09 01:00')
})
