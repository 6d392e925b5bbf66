import { isAnswered } from '@server/frame'
import '@server/index'
import { expect, test } from 'vitest'
import type { Endpoint } from '@/core/endpoints'

const endpoints = Object.entries(import.meta.glob<Record<string, unknown>>('/src/**/api.ts', { eager: true })).flatMap(
  ([file, exports]) =>
    Object.values(exports)
      .filter((value): value is Endpoint<object, object> => typeof value === 'function' && 'road' in value)
      .map(({ road, path }) => ({ file, road, path })),
)

test('the local server answers every endpoint', () => {
  expect(endpoints.filter(endpoint => !isAnswered(endpoint))).toEqual([])
})

test('no endpoint is written twice', () => {
  const names = endpoints.map(({ road, path }) => `${road} ${path.toLowerCase()}`)
  expect(endpoints.filter((_, index) => names.indexOf(names[index]!) !== names.lastIndexOf(names[index]!))).toEqual([])
})
