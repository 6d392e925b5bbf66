import { shallowRef, watch } from 'vue'
import { quietly } from '@/core/answers'
import { dialLog, type DialLog } from '@/core/api'
import type { Numeric } from '@/core/endpoints'
import { handleLogin } from '@/core/messaging'
import { currentMember } from '@/core/session'
import { useInitdata } from '@/core/store'
import { unixNow } from '@/core/time'
import { allowances } from '@/features/calls/talk/allowances'
import { TIME_IS_UP, useTalkClock } from '@/features/calls/talk/clock'
import { TASK_CENTRE, Viewer, viewerOf } from '@/features/counselling/needs/routes'
import type { CallOrderMessage } from '@/features/kit/roomEntry/dialling'
import { MY_ORDERS } from '@/features/kit/routes/openers'
import { useTalkingPage } from '@/features/kit/roomEntry/talkingPage'
import { same } from '@/platform/basics'
import { type CallEnding, calls } from '@/platform/calls'
import { events } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { im, Mark } from '@/platform/im'
import { pages, usePage } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'
import { useCall, VIDEO, VOICE } from './call'

const DialLogState = { talking: 1, ended: 2, connected: 8, dialled: 9 } as const

const PRIVILEGE_ORDERS = '/pages/min/qy/index/index'
/** A call that was opened from one of these pages goes back to it. */
const ORDER_LISTS: Route[] = [MY_ORDERS, PRIVILEGE_ORDERS, TASK_CENTRE]
/** By the `isType` of the caller's page: the one that the callee's page gets. */
const ORIGINS: Record<string, number> = { 1: 6, 2: 7, 3: 8 }
const ABOUT_A_NEED = 7
const calleeLists = (needViewer: number): Record<string, [Route, object?]> => ({
  6: [MY_ORDERS],
  [ABOUT_A_NEED]: [TASK_CENTRE, { is_type: needViewer }],
  8: [PRIVILEGE_ORDERS],
})

const LEAVES_AFTER: Partial<Record<CallEnding, number>> = { cancelled: 300, noAnswer: 300, timeout: 300, rejected: 300 }
const REJECTION_LEAVES_AFTER = 100
const RETURNS_AFTER = 800

/** A call that is billed to an order, at the caller's end or the callee's. `warn` shows a text, and without one closes it. */
export function useOrderCall(warn: (text?: string) => void) {
  const page = usePage<'/pages/rtc/trtcCalling/trtcCalling'>()
  const { userId = '', sn = '', callType = '', isType = '' } = page.query
  /** Never from the address, which could pair the id with anybody's name and face. */
  const peer = shallowRef(page.note as { nickName?: string; faceUrl?: string })
  const talkingPage = useTalkingPage()
  const initdata = useInitdata()
  let logId: Numeric = 0
  let needViewer: number = Viewer.client
  if (same(isType, ABOUT_A_NEED)) void viewerOf(sn).then(viewer => (needViewer = viewer))

  async function log(is_jietong: number, more?: Partial<DialLog>) {
    const answer = await quietly(dialLog({ sn, is_jietong, id: 0, addtime: unixNow(), endtime: unixNow(), ...more }))
    logId = Number(answer?.id) || logId
  }
  const logTalk = (timelen: number) => log(DialLogState.talking, { timelen, id: logId, addtime: initdata.call_start_time })
  const update = (msg: number) => events.emit('update', { msg })

  const clock = useTalkClock({
    sn,
    allowance: allowances.call,
    remind: warn,
    log: logTalk,
    timeUp() {
      call.hangup()
      void toast(TIME_IS_UP, { ms: 4000 })
    },
  })

  const call = useCall(same(callType, VIDEO) ? VIDEO : VOICE, {
    connected() {
      void log(DialLogState.connected)
      initdata.set_call_start_time(unixNow())
      talkingPage.stayAlive()
      clock.start()
    },
    ended(how, before) {
      const rejecting = before === 'invited'
      clock.stop()
      warn()
      // The tab that has answered logs the call.
      if (how === 'elsewhere') return void talkingPage.leave()
      const delay = LEAVES_AFTER[how]
      if (how === 'cancelled' || how === 'timeout' || rejecting) update(2)
      if (!delay) void (clock.seconds() > 1 ? logTalk(clock.seconds()) : log(DialLogState.ended))
      page.later(delay ?? (rejecting ? REJECTION_LEAVES_AFTER : 0), leave)
    },
  })

  function leave() {
    void log(DialLogState.ended)
    update(9)
    const below = pages.stack().at(-2)?.route
    if (below && ORDER_LISTS.includes(below)) return talkingPage.leave()
    const list = calleeLists(needViewer)[isType]
    page.later(RETURNS_AFTER, () => talkingPage.leave(() => (list && pages.replace(...list)) || talkingPage.leave()))
  }

  async function findPeer() {
    if (peer.value.nickName || !userId) return
    await handleLogin(currentMember())
    const [found] = (await quietly(calls.profiles([userId]))) ?? []
    if (found) peer.value = found
  }

  async function dial() {
    await quietly(findPeer())
    if (!(await talkingPage.isWanted(`现在呼叫${peer.value.nickName || '对方'}吗？`))) return
    await handleLogin(currentMember())
    if (call.stage !== 'idle' || !page.isOnTop()) return
    const order: CallOrderMessage = { order_number: sn, callType, isType: ORIGINS[isType] }
    if (userId)
      void quietly(im.send(im.custom({ type: 'C2C', id: userId }, { data: JSON.stringify(order) }, { mark: Mark.keep })))
    void log(DialLogState.dialled)
    await call.dial(userId, { ringsBack: same(page.query.is_bell, 1) })
  }

  watch(
    () => call.stage,
    stage => stage === 'accepted' && update(2),
  )

  // The order is named by the caller or by a link: a talk with somebody who isn't a party to it must not be charged to it.
  watch(
    () => Number(clock.pushTo),
    party => {
      if (!party || same(party, userId) || same(party, currentMember()?.id)) return
      call.hangup()
      void toast('对方不是该订单的成员')
    },
  )

  void clock.readTime()
  page.onLoad(() => {
    if (!same(page.query.type, 2)) return dial()
    void quietly(findPeer())
    return call.present(userId) || call.end('cancelled')
  })
  page.onBack(() => true)
  page.onHide(() => {
    update(2)
    if (call.isOpen()) void log(DialLogState.ended)
  })

  return { call, clock, peer }
}
