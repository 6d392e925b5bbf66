import { quietly, succeeded } from '@/core/answers'
import { getAdminUserSig, handleLogin } from '@/core/messaging'
import { currentMember } from '@/core/session'
import { oneAtATime, throttle } from '@/core/taps'
import { callPush } from '@/features/counselling/ordering/api'
import { memberIsFree } from '@/features/kit/roomEntry/api'
import { CALL_PAGE } from '@/features/kit/roomEntry/dialling'
import { BY_TAP } from '@/features/kit/roomEntry/entering'
import { openChat } from '@/features/kit/sending/openChat'
import { toMember } from '@/features/kit/sending/targets'
import { same } from '@/platform/basics'
import { type CallKind, calls } from '@/platform/calls'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import type { DemandRecord } from './api'
import { Viewer } from './routes'

const BUSY = 2
const CallPush = { toCounsellor: 23, toClient: 25 } as const
/** The call page's `isType` for a need. */
const FOR_A_NEED = 2

/** The ways to a need's other party: a call of the given kind, else the chat. */
export function useContact(viewer: () => number, peerOffline: (need: DemandRecord) => void) {
  const page = usePage()
  const isClient = () => viewer() === Viewer.client
  const peerOf = (need: DemandRecord) => String(isClient() ? need.seek_id : need.member_id)

  const call = oneAtATime(async (need: DemandRecord, callType: CallKind) => {
    if (!Number(need.hour_second)) return toast('暂无服务时长')
    const { sn } = need
    const peer = peerOf(need)
    const free = await withLoading('加载中', memberIsFree({ sn }))
    // A check that fails is told, but holds nobody up.
    if (succeeded(free) && same(free.is_free, BUSY)) return toast(free.msg)
    if (!currentMember()) return

    void quietly(callPush({ member_id: peer, id: isClient() ? CallPush.toCounsellor : CallPush.toClient }))
    await handleLogin(currentMember())
    if (!(await getAdminUserSig(peer))) return peerOffline(need)
    const [{ userId = peer, nickName, faceUrl } = {}] = await calls.profiles([peer])
    // A call opens the microphone: never for somebody who has left meanwhile.
    if (!page.isOnTop()) return
    const query = { type: 1, userId, callType, sn, is_bell: 1, isType: FOR_A_NEED }
    pages.open(CALL_PAGE, query, { anim: 'slide-in-top', note: { ...BY_TAP, nickName, faceUrl } })
  })

  return throttle(
    (need: DemandRecord, kind?: CallKind) => (kind ? call(need, kind) : openChat(toMember(peerOf(need)), { sn: need.sn })),
    1000,
  )
}
