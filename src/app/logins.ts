import { watch } from 'vue'
import { currentMember } from '@/core/session'
import { useCart, useInitdata } from '@/core/store'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { expiredMember, TAB_LOGIN } from '@/platform/login'
import { overlays } from '@/platform/overlays'
import { openPages, stack } from '@/platform/stack'
import { getTokenStorage, hasToken, tabStorage } from '@/platform/storage'

function loginEnded() {
  const keptFor = hasToken() ? undefined : expiredMember()
  for (const question of [...overlays]) question.answer(null)
  for (const page of openPages()) if (page.knowsLogin || page.servesVisitors) page.setAside(keptFor)
  Object.values(TAB_LOGIN).forEach(tabStorage.remove)
  useInitdata().$reset()
  useCart().$reset()
  events.emit('login_ended')
  if (stack.at(-1)?.servesVisitors) stack.at(-1)!.startAnew()
}

function memberKnown(id: number) {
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
    { flush: 'sync' },
  )
}
