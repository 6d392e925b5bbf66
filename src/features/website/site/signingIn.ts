import { computed } from 'vue'
import type { Outcome } from '@/core/endpoints'
import { signInAgain } from '@/core/answers'
import { dropEndedTabLogin, tabMember } from '@/features/account/signIn/tabLogin'
import { toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { SITE, Section } from './sections'

/** Who is signed in on the site, and the way to its own form. The site's login lasts as long as the browser's tab. */
export function useSigningIn() {
  const page = usePage()
  page.spanLogins()
  dropEndedTabLogin()
  page.onShow(dropEndedTabLogin)
  const member = computed(tabMember)
  const openForm = () => pages.open(SITE, { istype: Section.signIn })
  page.signInHere(openForm)

  function askToSignIn() {
    void toast('请登录账号')
    page.laterIfOnTop(1000, () => !member.value && openForm())
  }

  return {
    member,
    openForm,
    /** True, or the form is on its way. */
    signedIn: () => !!member.value || (askToSignIn(), false),
    /** For an action whose login turns out to be over. */
    loggedOut: (answer: Outcome) => signInAgain(answer, askToSignIn),
  }
}
