import { ref } from 'vue'
import { isOk, quietly, SILENT } from '@/core/answers'
import { counsellorCheck } from '@/core/api'
import { refreshMember } from '@/core/memberRecord'
import { DepositKind, hasDeposit } from '@/features/money/deposits/api'
import { same } from '@/platform/basics'
import { agrees } from '@/platform/feedback'
import { pages, type ThisPage, usePage } from '@/platform/pages'

export const DEPOSIT_PAGE = '/pages/min/setting/paySecurity'

/** Whether the member is certified, as whoever offers something must be. Others are led to the certification first. */
export async function isCertified(page: ThisPage) {
  const answer = await quietly(counsellorCheck())
  if (!answer || isOk(answer)) return true
  if (!page.isOnTop()) return false
  if (await agrees({ title: '提示', text: '请先完成咨询师认证', ok: '去认证' }))
    pages.replace('/pages/min/authentication/my_authentication')
  else page.close()
  return false
}

/** Sends a member who has paid no deposit to its page, in place of this one. For others the returned ref turns true. */
export function useDepositGate() {
  const page = usePage()
  const passed = ref(false)
  page.onLoad(() => quietly(refreshMember({ loggedOut: SILENT.loggedOut })))
  page.onLoad(async () => {
    if (!(await isCertified(page))) return
    passed.value = !same((await quietly(hasDeposit()))?.code, 0)
    if (passed.value || !page.isOnTop()) return
    if (await agrees({ title: '提示', text: '为了用户的权益请先交纳咨询保证金', cancel: false }))
      pages.replace(DEPOSIT_PAGE, { type: DepositKind.online })
    else page.close()
  })
  return passed
}
