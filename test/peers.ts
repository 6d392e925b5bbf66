import { accountOf, signatureOf } from '@server/messaging/accounts'
import { onTestFinished, vi } from 'vitest'
import { createIm, type ImEvents } from '@/platform/im'

/** Another person's messaging client, or another tab's, logged in beside the app of a page test, with all that it has heard. */
export async function peer(userId: string, tab?: string) {
  const client = createIm(tab)
  const heard: Pick<{ [K in keyof ImEvents]: ImEvents[K][0] }, 'received' | 'modified' | 'revoked'> = {
    received: [],
    modified: [],
    revoked: [],
  }
  for (const event of ['received', 'modified', 'revoked'] as const) client.on(event, messages => heard[event].push(...messages))
  onTestFinished(client.logout)
  await client.login(userId, signatureOf(userId))
  return Object.assign(client, { heard })
}

/** The service still hears the user's lines, but nothing comes back on them. */
export const loseConfirmation = (userId: string) =>
  accountOf(userId).lines.forEach(line => vi.spyOn(line, 'send').mockImplementation(() => {}))

export const user = (id: string) => ({ type: 'C2C', id }) as const
export const group = (id: string) => ({ type: 'GROUP', id }) as const
