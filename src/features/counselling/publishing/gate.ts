import { ref } from 'vue'
import { quietly, SILENT } from '@/core/answers'
import { refreshMember } from '@/core/memberRecord'
import { DepositKind, hasDeposit } from '@/features/money/deposits/api'
import { same } from '@/platform/basics'
import { modal } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'

export const DEPOSIT_PAGE = '/pages/min/setting/paySecurity'

/** Whoever has paid no deposit is sent to pay it, in place of this page. For anybody else, what it gives turns true. */
export function useDepositGate() {
  const page = usePage()
  const passed = ref(false)
  page.onLoad(() => quietly(refreshMember({ loggedOut: SILENT.loggedOut })))
  page.onLoad(async () => {
    passed.value = !same((await quietly(hasDeposit()))?.code, 0)
    if (passed.value || !page.isOnTop()) return
    const answer = await modal({ title: '提示', text: '为了用户的权益请先交纳咨询保证金', cancel: false })
    if (answer === 'ok') pages.replace(DEPOSIT_PAGE, { type: DepositKind.online })
  })
  return passed
}
