import { expect, test } from 'vitest'
import { orderPackage } from '@/features/counselling/ordering/api'
import { startApp } from '@test/app'
import { quietly } from './answers'
import { viaLive } from './endpoints'

test('what is asked again after a lost answer is the same call, also over another road', async () => {
  const app = await startApp('/pages/home/search/search', {}, { replies: { '/create_order': 'offline' } })
  const ask = (num: number) => quietly(viaLive(orderPackage)({ package_id: 2001, num }))
  for (const num of [1, 2, 1]) await ask(num)
  const [first, other, again] = app.requests('/create_order').map(({ fields }) => fields.call_id)
  expect([again === first, other === first]).toEqual([true, false])
})
