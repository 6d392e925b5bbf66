import { ref } from 'vue'
import { isOk, quietly } from '@/core/answers'
import { counsellorCheck } from '@/core/api'
import { askToSignIn, logout } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { pause } from '@/core/time'
import { useDocument } from '@/features/help/documents/document'
import { dialService, SERVICE_NUMBER } from '@/features/help/support/toWXKF'
import { agrees, toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { LOGIN } from '@/platform/pageTable'
import { hasToken } from '@/platform/storage'

export function useSettings() {
  const page = usePage()
  const counsellor = ref(false)
  const cancelling = ref(false)
  const serviceNumber = useDocument(SERVICE_NUMBER)

  void quietly(counsellorCheck()).then(answer => (counsellor.value = !!answer && isOk(answer)))

  const callService = oneAtATime(async () => {
    if (!serviceNumber.value) await serviceNumber.again()
    if (!serviceNumber.value) return toast(serviceNumber.state === 'failed' ? serviceNumber.failure : '暂无客服电话')
    await dialService(serviceNumber.value.content)
  })

  function askToCancel() {
    if (hasToken()) cancelling.value = true
    else askToSignIn({ text: '您未登录请登录后查看', ms: 1000 })
  }

  async function signOut() {
    if (!(await agrees('确定要退出登录么'))) return
    logout()
    // The page's own timers have ended with its login.
    await pause(500)
    if (page.isOnTop()) pages.open(LOGIN)
  }

  return { counsellor, serviceNumber, cancelling, callService, askToCancel, signOut }
}
