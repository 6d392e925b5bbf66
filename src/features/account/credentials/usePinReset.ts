import { computed, ref, watch } from 'vue'
import { succeeded } from '@/core/answers'
import { smsCode, userInfo } from '@/core/api'
import { useLoading } from '@/core/loading'
import { useSmsCountdown } from '@/core/sms'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { checkSmsCode } from './api'

const CODE_LENGTH = 6

/** The SMS code that stands before a new PIN. It is checked as soon as it is complete. */
export function usePinReset() {
  const page = usePage()
  const code = ref('')
  const countdown = useSmsCountdown()
  const sms = computed(() => ({
    running: countdown.running,
    rightCodeText: countdown.running ? `${countdown.setTimeOutLast - 1}秒后可重新获取` : '获取验证码',
  }))

  /** As the server has it now: the stored record may still hold the number before a change. */
  const number = useLoading(userInfo, answer => {
    const { mobile, phonecode } = answer.response_data?.lists ?? {}
    return mobile ? { mobile: String(mobile), phonecode } : undefined
  })
  page.onLoad(number.again)

  async function requestCode() {
    countdown.start()
    let sent = false
    try {
      sent = succeeded(await smsCode({ ...number.value!, flag: 2, type: 1, tttst: 454 }))
    } finally {
      if (!sent) countdown.reset()
    }
  }

  watch(code, async typed => {
    if (!typed) return toast('验证码不能为空')
    if (typed.length !== CODE_LENGTH) return
    const answer = await withLoading('', checkSmsCode({ mobile: number.value!.mobile, code: typed }))
    if (!succeeded(answer, { refused: reason => toast(`错误：${reason}`) })) return
    void number.again()
    await toast('验证码正确！', { icon: 'success', ms: 1000 })
    page.laterIfOnTop(400, () => pages.replace('/pages/min/set/payPassword', {}, { note: { smsPassed: true } }))
  })

  return { number, code, sms, requestCode }
}
