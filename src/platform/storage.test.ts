import { expect, onTestFinished, test, vi } from 'vitest'
import { storage } from './storage'

test('what the browser refuses to store lasts as long as the app runs, or until it takes a later value', () => {
  const kept = new Map<string, string>()
  let full = true
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem(key: string, text: string) {
      if (full) throw new DOMException('full', 'QuotaExceededError')
      kept.set(key, text)
    },
    removeItem: (key: string) => kept.delete(key),
  })
  onTestFinished(() => void vi.unstubAllGlobals())

  storage.set('draft', 'first')
  expect([storage.get('draft'), kept.size]).toEqual(['first', 0])
  full = false
  storage.set('draft', 'second')
  expect([storage.get('draft'), kept.size]).toEqual(['second', 1])
  storage.remove('draft')
  expect([storage.get('draft'), kept.size]).toEqual([undefined, 0])
})
