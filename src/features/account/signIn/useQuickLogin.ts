import { ref } from 'vue'
import { quietly, SILENT, succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import { refreshMember } from '@/core/memberRecord'
import { setUserInfo } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { weChatAuthorisation } from '@/platform/weChatAuthorisation'
import { goHome, useLanding } from './afterLogin'
import { type Credentials, webAuthorisationApp, weChatWebLogin } from './api'
import { signInByMobile, tookToken } from './token'

async function returnFromWeChat(code: string) {
  const answer = await withLoading('登录中', weChatWebLogin({ code }))
  if (!tookToken(answer)) return false
  const { member_id, userInfo } = answer.response_data!
  setUserInfo({ id: Number(member_id), head_img: userInfo?.head_img, nickname: userInfo?.nickname })
  // This record is so short that the member would seem to have no PIN and no mobile number.
  void quietly(refreshMember(SILENT))
  await toast('登录成功')
  return true
}

/** The roads of the sign-in in a browser. Neither passes the real-name gate, which needs the phone. */
export function useQuickLogin() {
  const page = usePage()
  const { forwarded, arrive, goBack } = useLanding({ whenGuided: () => (pages.stack().length > 1 ? page.close() : goHome()) })
  const agreed = ref(false)

  const code = weChatAuthorisation.takeCode()
  if (code) page.onLoad(async () => (await returnFromWeChat(code)) && ((await goBack()) || goHome()))

  const byMobile = oneAtATime(async (credentials: Credentials) => (await signInByMobile(credentials)) && arrive())

  const byWeChat = oneAtATime(async () => {
    if (!passes([agreed.value, '请勾选下面协议'])) return
    const answer = await webAuthorisationApp()
    if (succeeded(answer)) weChatAuthorisation.leaveFor(answer.data?.appid ?? '')
  })

  return { forwarded, agreed, byMobile, byWeChat }
}
