import server from '@server/index'
import { memberById, tokenOf } from '@server/world/account/members'
import { expect } from 'vitest'
import type { Endpoint } from '@/core/endpoints'
import { addressOf } from '@/platform/http'
import { watchWhoIsTold } from './concerned'
import { watchRepeats } from './repeated'

/** A member's request to the local server, or a visitor's, without an app. */
export async function ask<Fields, Payload>(
  memberId: number | undefined,
  to: Endpoint<Fields, Payload>,
  fields: Partial<NoInfer<Fields>>,
) {
  const member = memberById(memberId)
  const body = new URLSearchParams({ ...(fields as object), access_token: member ? tokenOf(member) : '' })
  const faults: string[] = []
  const watches = [watchWhoIsTold, watchRepeats].map(watch => watch(text => faults.push(text)))
  const reply = await server.fetch(new Request(`http://local${addressOf(to.road, to.path)}`, { method: 'POST', body }))
  watches.reverse().forEach(end => end())
  expect(faults).toEqual([])
  return (await reply.json()) as Awaited<ReturnType<typeof to>>
}
