import server from '@server/index'
import { memberById, tokenOf } from '@server/world/account/members'
import type { Endpoint } from '@/core/endpoints'
import { addressOf } from '@/platform/http'

/** A member's request to the local server, without an app. */
export async function ask<Fields, Payload>(memberId: number, to: Endpoint<Fields, Payload>, fields: Partial<NoInfer<Fields>>) {
  const body = new URLSearchParams({ ...(fields as object), access_token: tokenOf(memberById(memberId)!) })
  const reply = await server.fetch(new Request(`http://local${addressOf(to.road, to.path)}`, { method: 'POST', body }))
  return (await reply.json()) as Awaited<ReturnType<typeof to>>
}
