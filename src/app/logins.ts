import { watch } from 'vue'
import { currentMember } from '@/core/session'
import { useCart, useInitdata } from '@/core/store'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { expiredMember, TAB_LOGIN } from '@/platform/login'
import { overlays } from '@/platform/overlays'
import { openPages, stack } from '@/platform/stack'
import { getTokenStorage, hasToken, tabStorage } from '@/platform/storage'

/** Who was signed in here last. */
let member: number | undefined
/** The member whose login has run out, and for whom things wait. */
let awaited: number | undefined

function loginEnded() {
  // While this tab slept, another member may have signed in too, and that login run out.
  awaited = !hasToken() && same(expiredMember(), member) ? member : undefined
  for (const question of [...overlays]) question.answer(null)
  for (const page of openPages()) if (page.knowsLogin || page.servesVisitors) page.setAside(awaited)
  Object.values(TAB_LOGIN).forEach(tabStorage.remove)
  useInitdata().$reset()
  useCart().$reset()
  events.emit('login_ended')
  if (!awaited) events.emit('member_left')
  if (stack.at(-1)?.servesVisitors) stack.at(-1)!.startAnew()
}

function memberKnown(id: number) {
  member = id
  if (awaited && !same(awaited, id)) events.emit('member_left')
  for (const page of openPages()) {
    page.knowsLogin = true
    if (same(page.keptFor, id)) page.resume()
    else if (page.keptFor) page.setAside()
  }
}

/** Nothing outlives its login, however that ends: here or in another tab, by a logout, the server's word or the next sign-in. */
export function followLogins() {
  const login = () => hasToken() && getTokenStorage()
  watch(login, (_, before) => before && loginEnded(), { flush: 'sync' })
  watch(
    () => currentMember()?.id,
    id => id && memberKnown(id),
    { flush: 'sync', immediate: true },
  )
}
