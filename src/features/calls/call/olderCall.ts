import { ref } from 'vue'
import { quietly } from '@/core/answers'
import { orderPush } from '@/core/api'
import { useImUser } from '@/core/imStore'
import { handleLogin } from '@/core/messaging'
import { reportCall } from '@/core/reports'
import { currentMember } from '@/core/session'
import { useInitdata } from '@/core/store'
import { oneAtATime } from '@/core/taps'
import { unixNow } from '@/core/time'
import { allowances } from '@/features/calls/talk/allowances'
import { TIME_IS_UP, useTalkClock } from '@/features/calls/talk/clock'
import { orderTime } from '@/features/kit/roomEntry/api'
import { CALL_PUSH } from '@/features/kit/roomEntry/dialling'
import { useTalkingPage } from '@/features/kit/roomEntry/talkingPage'
import { same } from '@/platform/basics'
import { type CallEnding, calls } from '@/platform/calls'
import { toast } from '@/platform/feedback'
import { im, Mark } from '@/platform/im'
import { usePage } from '@/platform/pages'
import { type CallStage, useCall, VIDEO, VOICE } from './call'

const CallEndCode = { broken: 100, declined: 105, talked: 106, unanswered: 107 } as const
const PRESENTS_AFTER = 800
/** The push that opens the answering end can be quicker than the invitation. */
const INVITATION_AWAITED = 5000
const BACK_AFTER = 1500

function endCode(how: CallEnding, before: CallStage, outgoing: boolean) {
  if (before === 'talking') return outgoing && how === 'lost' ? CallEndCode.broken : CallEndCode.talked
  return outgoing ? CallEndCode.unanswered : CallEndCode.declined
}

/** The seller's call to a buyer, at both ends. Only the answering end keeps to the order's time; only the calling end logs. */
export function useOlderCall() {
  const page = usePage<'/pages/live/rtc'>()
  const { userID = '', fromUserID = '', order_number = '', userType = 0, zixun_type } = page.query
  const talkingPage = useTalkingPage()
  const initdata = useInitdata()
  const peer = ref<{ nickName: string; faceUrl: string }>()
  let outgoing = false

  /** This call is logged only after its end: by this question the server learns on which order the two talk. */
  const nameOrder = () => void quietly(orderTime({ sn: order_number }))

  const clock = useTalkClock({
    sn: order_number,
    allowance: allowances.olderCall,
    log: nameOrder,
    timeUp() {
      call.hangup()
      void toast(TIME_IS_UP, { ms: 1000 })
    },
  })

  const call = useCall(same(zixun_type, 2) ? VOICE : VIDEO, {
    connected() {
      talkingPage.stayAlive()
      nameOrder()
      if (!outgoing) return clock.start()
      initdata.set_call_start_time(unixNow())
      clock.count()
    },
    ended(how, before) {
      clock.stop()
      useImUser().updateCallStatus(0)
      if (how === 'elsewhere') return void talkingPage.leave()
      if (before === 'idle' || !currentMember()) return
      void sendText(`cancel=1&is_now_call=${endCode(how, before, outgoing)}`)
      if (!outgoing) return
      const timelen = before === 'talking' ? clock.seconds() : 0
      void reportCall({ order_id: order_number, is_jietong: timelen ? 1 : 3, timelen, addtime: initdata.call_start_time })
    },
  })

  async function findPeer() {
    await handleLogin(currentMember())
    return (peer.value = (await quietly(calls.profiles([userID])))?.[0])
  }

  /** False where the peer is unknown. It doesn't wait for the text to arrive. */
  async function sendText(text: string) {
    if (!(await findPeer())) return void toast('用户不在线', { ms: 1000 })
    im.send(im.text({ type: 'C2C', id: userID }, text, { mark: Mark.keep })).catch(() => toast('输入内容有误', { ms: 1000 }))
    return true
  }

  const dial = oneAtATime(async () => {
    const own = currentMember()?.id
    const start = `roomId=${own}&userID=${own}&order_number=${order_number}&fromUserID=${fromUserID}&userType=${userType}`
    if (!(await sendText(start))) {
      call.end('ended')
      return void page.later(BACK_AFTER, talkingPage.leave)
    }
    if (call.isOpen() || !page.isOnTop()) return
    outgoing = true
    await call.dial(userID)
  })

  /** Without the push, nothing would ring for somebody who has left their end of the last call. */
  function dialAgain() {
    void quietly(orderPush({ id: userID, type: CALL_PUSH, order_number }))
    return dial()
  }

  function present() {
    if (call.isOpen() || !page.isOnTop() || !call.present(userID)) return
    outgoing = false
    void findPeer()
    clock.readAnew()
  }

  // The delay is for an invitation that comes with an order: meanwhile it opens the other call page.
  calls.on('invited', () => page.later(PRESENTS_AFTER, present))
  page.onBack(call.isOpen)
  page.onLoad(async () => {
    if (same(page.query.call, 1)) {
      page.later(PRESENTS_AFTER, present)
      page.later(INVITATION_AWAITED, () => call.stage === 'idle' && call.end('ended'))
    } else if (await talkingPage.isWanted('现在呼叫对方吗？')) await dial()
  })

  return { call, clock, peer, dialAgain, leave: talkingPage.leave }
}
