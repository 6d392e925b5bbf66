import { onScopeDispose, reactive } from 'vue'
import { quietly, reasonOf, SILENT, succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import { refreshMember } from '@/core/memberRecord'
import { giveCoupons, reportDevice } from '@/core/reports'
import { signedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { permittedOnAndroid } from '@/features/kit/permissions/permitted'
import { device } from '@/platform/device'
import { toast, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { hasToken } from '@/platform/storage'
import { landByGuide, useWayBack } from './afterLogin'
import { bindMobile, guideStatus } from './api'
import { mobileAndCodeChecks } from './callingCodes'
import { dropPendingLogin, holdLogin, keepLogin } from './pendingLogin'
import { deviceRecord, passGate } from './realName'

/** Gives a social login its mobile number, then goes on as after any login. */
export function useBinding() {
  const page = usePage()
  page.spanLogins()
  const goBack = useWayBack()
  const form = reactive({ mobile: '', code: '' })
  let bound = false

  holdLogin()
  onScopeDispose(() => bound || dropPendingLogin())
  if (signedIn()) void device.id().then(reportDevice)

  async function bind() {
    if (!passes(...mobileAndCodeChecks(form))) return false
    await permittedOnAndroid('READ_PHONE_STATE')
    const answer = await withLoading('', bindMobile({ ...(await deviceRecord()), ...form }))
    if (!succeeded(answer) || !passes([answer.response_data, reasonOf(answer)])) return false
    // The screen was left meanwhile, and its login ended with it.
    if (!hasToken()) return false
    keepLogin()
    void giveCoupons(1, 0)
    return true
  }

  // Once the number is bound, another tap only repeats what failed after it.
  const submit = oneAtATime(async () => {
    if (!signedIn() || !(bound ||= await bind())) return
    if (!(await passGate({ ...(await deviceRecord()), mobile: form.mobile, is_true: 1 }, 'binding'))) return
    await toast('登录成功', { mask: true })
    const record = quietly(refreshMember(SILENT))
    page.later(1000, async () => (await goBack(record)) || landByGuide(page, await guideStatus()))
  })

  return { form, submit }
}
