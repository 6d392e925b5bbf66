import { computed, reactive, ref } from 'vue'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { quietly, isOk, reasonOf } from './answers'
import { smsCode, type SmsFlag } from './api'

const WAIT = 60

/** The minute before another code may be asked for. It reads the clock: the SMS is read in another app, where timers doze. */
export function useSmsCountdown() {
  const page = usePage()
  const setTimeOutLast = ref(WAIT)
  const running = ref(false)
  let stop = () => {}

  function reset() {
    stop()
    running.value = false
    setTimeOutLast.value = WAIT
  }

  function start() {
    reset()
    running.value = true
    const end = Date.now() + WAIT * 1000
    stop = page.every(1000, () => {
      setTimeOutLast.value = Math.round((end - Date.now()) / 1000)
      if (setTimeOutLast.value <= 0) reset()
    })
  }

  const rightCodeText = computed(() => (setTimeOutLast.value < WAIT ? String(setTimeOutLast.value) : '获取验证码'))
  return reactive({ setTimeOutLast, rightCodeText, running, start, reset })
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
    void toast('发送完成成请注意查收')
    countdown.start()
    return true
  }

  return Object.assign(countdown, { sendSms })
}

export type Sms = ReturnType<typeof useSms>
