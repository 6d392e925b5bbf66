import { startApp } from '@test/app'
import { expect, test, vi } from 'vitest'
import { calendar } from './calendar'

test('the event file rings five minutes before, and no text can add a line to it', async () => {
  await startApp()
  const saved = vi.spyOn(URL, 'createObjectURL')
  await calendar.add({
    title: '甲;乙\r\nURL:x',
    link: 'a\\\rb\u2028c\x85d\0e\x1Ef',
    note: '长😀'.repeat(40),
    start: Date.UTC(2026, 2, 9, 12),
  })
  const text = await (saved.mock.lastCall![0] as Blob).text()
  expect(Math.max(...text.split('\r\n').map(line => new TextEncoder().encode(line).length))).toBeLessThanOrEqual(75)
  expect(text.replaceAll('\r\n ', '').split('\r\n')).toEqual(
    expect.arrayContaining([
      'DTSTART:20260309T120000Z',
      'SUMMARY:甲\\;乙\\nURL:x',
      'LOCATION:a\\\\\\nb\\nc\\nd e f',
      `DESCRIPTION:${'长😀'.repeat(40)}`,
      'TRIGGER:-PT5M',
    ]),
  )
})
