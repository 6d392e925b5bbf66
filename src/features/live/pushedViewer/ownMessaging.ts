import { onScopeDispose } from 'vue'
import { quietly } from '@/core/answers'
import { getUserSig } from '@/core/messaging'
import { currentMember, signedInElsewhere } from '@/core/session'
import { randomId, same } from '@/platform/basics'
import { createIm } from '@/platform/im'

/** For a page on which people sign in while it stays: a client that speaks as whoever is signed in. */
export function useOwnMessaging() {
  const im = createIm(randomId())
  onScopeDispose(() => im.logout())
  im.on('kickedOut', signedInElsewhere)

  async function login() {
    const id = currentMember()?.id
    const signature = id && !same(im.userId, id) && (await getUserSig())
    if (signature) await quietly(im.login(String(id), signature))
  }

  return { im, login }
}
