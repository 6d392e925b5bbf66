import { computed, reactive, ref } from 'vue'
import { isOk, quietly, signInAgain } from '@/core/answers'
import { counsellorCheck } from '@/core/api'
import { keepCurrent } from '@/core/current'
import type { Outcome } from '@/core/endpoints'
import { refreshMember } from '@/core/memberRecord'
import { handleLogin } from '@/core/messaging'
import { currentMember, logout } from '@/core/session'
import { pause } from '@/core/time'
import { memberIdentity, type MemberIdentity } from '@/features/account/profile/api'
import { type GiftedMembership, giftedMembership, waitingOrders } from '@/features/chat/noticeCounts/api'
import { refreshNoticeBadge, showNoticeBadge } from '@/features/chat/noticeCounts/tabBadge'
import { sponsorState } from '@/features/money/checkout/api'
import { signedToday } from '@/features/points/dailySignIn/api'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { settings } from '@/platform/settings'
import { hasToken, storage } from '@/platform/storage'
import * as api from './api'
import type { Standing } from './entries'

const LOGIN_REVOKED = 113004
const NO_SPONSOR = 2

const nothingKnown = () => ({
  identity: undefined as MemberIdentity | undefined,
  signedInToday: false,
  counsellor: false,
  sponsor: false,
  storeOwner: false,
  couponsExpiring: false,
  giftsWaiting: false,
  ordersToTake: false,
  /** 0: new orders, none of them to confirm. */
  ordersToConfirm: undefined as number | undefined,
  superVip: undefined as { viptime?: string } | undefined,
  giftedVip: undefined as GiftedMembership | undefined,
})
export type Mine = ReturnType<typeof nothingKnown>

/** Everything that the tab knows during one login. */
export function useMine() {
  const page = usePage()
  const mine = reactive(nothingKnown())
  const member = computed(currentMember)
  const recordAnswered = ref(false)

  /** Takes over what `read` makes of an answer. Without an answer nothing changes, and nobody is told. */
  async function learn<A>(asking: Promise<A>, read: (answer: A) => Partial<Mine> | false) {
    const answer = await quietly(asking)
    if (answer !== undefined) Object.assign(mine, read(answer))
  }

  function loggedOut(answer: Outcome) {
    if (!same(answer.error_code, LOGIN_REVOKED)) return signInAgain(answer, () => {})
    void toast(answer.error_msg)
    page.later(1200, logout)
  }

  async function loadRecord() {
    let refusal: string | undefined
    const asking = refreshMember({ loggedOut, refused: reason => (refusal = reason) })
    // On a slow line the entries must stay within reach, and what is only read again doesn't blink.
    const record = await (recordAnswered.value ? asking : withLoading('加载中', asking, { mask: false }))
    recordAnswered.value = true
    // A refusal that has ended the login shows in the card alone.
    if (hasToken()) void toast(refusal)
    void handleLogin(record)
    if (same(record?.is_sale, 1))
      await learn(waitingOrders(), answer => isOk(answer) && { ordersToTake: Number(answer.count) > 0 })
  }

  async function refresh() {
    storage.set('page_Setup', 1)
    if (!hasToken()) return showNoticeBadge(0)
    await Promise.all([
      loadRecord(),
      learn(counsellorCheck(), answer => ({ counsellor: isOk(answer) })),
      quietly(refreshNoticeBadge()),
      learn(api.expiringCoupons(), answer => Number(answer.response_data) >= 1 && { couponsExpiring: true }),
      learn(api.giftCounts(), answer => isOk(answer) && { giftsWaiting: Number(answer.count?.all) > 0 }),
      learn(memberIdentity({}), answer => isOk(answer) && { identity: answer.data }),
      learn(sponsorState(), answer => (isOk(answer) || same(answer.code, NO_SPONSOR)) && { sponsor: isOk(answer) }),
      learn(signedToday(), ({ response_data }) => response_data != null && { signedInToday: same(response_data, 1) }),
      learn(giftedMembership(), answer => ({ giftedVip: isOk(answer) && answer.data?.record_id ? answer.data : undefined })),
    ])
  }

  keepCurrent(refresh)
  page.onPullDown(() => pause(500).then(refresh))

  if (hasToken()) {
    void learn(api.superVip(), answer => isOk(answer) && { superVip: { viptime: answer.viptime } })
    page.onShow(() => {
      void learn(
        api.myStores({ store_type: 0, verif_status: 0 }),
        answer => isOk(answer) && Number(answer.count) > 0 && { storeOwner: true },
      )
      void learn(api.ordersToConfirm(), answer => ({ ordersToConfirm: isOk(answer) ? Number(answer.count) || 0 : undefined }))
    })
  }

  return {
    mine,
    who: computed(() => (member.value?.mobile ? 'member' : hasToken() && !recordAnswered.value ? 'unknown' : 'visitor')),
    /** Until the identity card has come, the stored record gives the face and the name. */
    identity: computed((): MemberIdentity => {
      const { head_img, nickname, sign } = member.value ?? {}
      return mine.identity ?? { head_img, nickname, sign }
    }),
    standing: computed((): Standing => ({
      ...mine,
      seller: same(member.value?.is_sale, 1),
      belvaneMember: same(member.value?.is_belvaneren, 1),
    })),
    developer: computed(() => settings.developerMobiles.some(mobile => same(mobile, member.value?.mobile))),
  }
}
