import { computed, reactive } from 'vue'
import { toast } from '@/platform/feedback'
import { quietly, isOk, reasonOf } from './answers'
import { smsCode, type SmsFlag } from './api'
import { useCountdown } from './countdown'

const WAIT = 60

/** The minute before another code may be asked for. */
export function useSmsCountdown() {
  const countdown = useCountdown()
  const running = computed(() => countdown.running)
  const setTimeOutLast = computed(() => (running.value ? countdown.left : WAIT))
  const rightCodeText = computed(() => (setTimeOutLast.value < WAIT ? String(setTimeOutLast.value) : '获取验证码'))
  return reactive({ setTimeOutLast, rightCodeText, running, start: () => countdown.start(WAIT), reset: countdown.stop })
}

/** `answer` is that to the arithmetic question, where one was asked. */
export function useSms() {
  const countdown = useSmsCountdown()
  let sending = false

  async function sendSms(o: { mobile: string; flag?: SmsFlag; phonecode?: string; answer?: string }) {
    if (countdown.running || sending) return false
    if (!o.mobile) return (void toast('请输入手机号'), false)
    sending = true
    const reply = await quietly(smsCode({ ...o, flag: o.flag ?? 0, tttst: o.answer === undefined ? 454 : 989 }))
    sending = false
    if (!reply || !isOk(reply)) return (void toast(reply ? reasonOf(reply) : '网络连接失败'), false)
    void toast('发送完成，请注意查收')
    countdown.start()
    return true
  }

  return Object.assign(countdown, { sendSms })
}

export type Sms = ReturnType<typeof useSms>
