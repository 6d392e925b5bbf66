import { expect, test, vi } from 'vitest'
import { storage } from './storage'

test('what the browser refuses to store lasts as long as the app runs, or until it takes a later value', () => {
  const kept = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  storage.set('draft', 'first')
  expect(storage.get('draft')).toBe('first')
  kept.mockRestore()
  storage.set('draft', 'second')
  expect(storage.get('draft')).toBe('second')
  storage.remove('draft')
  expect(storage.get('draft')).toBeUndefined()
})
