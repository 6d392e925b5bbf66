import { listOf } from '@/core/answers'
import { knownMember } from '@/core/memberRecord'
import { askToSignIn, openAsMember } from '@/core/session'
import { throttle } from '@/core/taps'
import { mayRunShop, PERSONAL_SHOP } from '@/features/stores/personalShop/personalShop'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'
import { QR_UPLOAD } from './entries'
import { hasToken } from '@/platform/storage'

const BELVANE_CERTIFIED = 3

/** Gives `openPage`: the way to a page that needs a login, and whatever else that page asks of a member. */
export function useLoginGate() {
  const page = usePage()

  async function isBelvaneCertified() {
    const member = await knownMember()
    const certified = listOf(member?.verify_types).some(type => same(type, BELVANE_CERTIFIED))
    if (member && !certified) void toast('请先完成Belvane高级认证')
    return certified
  }

  const conditions: Partial<Record<Route, () => Promise<boolean>>> = {
    [QR_UPLOAD]: isBelvaneCertified,
    [PERSONAL_SHOP]: () => mayRunShop(page),
  }

  return throttle(async (route: Route, query?: object) => {
    const condition = conditions[route]
    const first = { text: '请登录后再进行查看！', ms: 1000 }
    if (!hasToken()) return condition ? askToSignIn(first) : openAsMember(route, query, first)
    if (!condition || ((await condition()) && page.isOnTop())) pages.open(route, query)
  })
}
