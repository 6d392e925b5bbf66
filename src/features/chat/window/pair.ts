/** What only a one-to-one chat has: the pair's settings, the peer's link-mic offer, and the greeting of a first contact. */
import { shallowReactive } from 'vue'
import { isOk, type Judging, quietly, SILENT, succeeded } from '@/core/answers'
import { counsellorCheck } from '@/core/api'
import type { Numeric } from '@/core/endpoints'
import type { ChatHistory } from '@/features/chat/history/history'
import { pairSource } from '@/features/chat/history/sources'
import { type ChatBuddySettings, editPairSettings, pairSettings } from '@/features/kit/sending/api'
import { toMember } from '@/features/kit/sending/targets'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { im, Mark } from '@/platform/im'
import { usePage } from '@/platform/pages'
import { freeMessages, linkMicOffer, type MicLinkOffer } from './api'
import { FIRST_CONTACT, useQuota } from './quota'

const GREETING_ID = '14411524964545-15'

export function usePair(peer: string, opener: Numeric, history: ChatHistory) {
  const page = usePage()
  const source = pairSource(peer)
  const pair = shallowReactive({
    quota: useQuota(() => '免费次数已用完'),
    settings: undefined as ChatBuddySettings | undefined,
    offer: undefined as MicLinkOffer | undefined,
    /** The viewer is a certified counsellor. */
    certified: false,
    load: () => Promise.all([loadCertified(), loadSettings(), loadOffer(), loadQuota(history.newest(source))]),
    stopBurning,
  })

  async function loadCertified() {
    const answer = await quietly(counsellorCheck())
    if (answer) pair.certified = isOk(answer)
  }

  async function loadSettings() {
    const answer = await quietly(pairSettings({ to_account: peer }))
    if (answer && succeeded(answer)) pair.settings = answer.data
  }

  async function stopBurning() {
    const answer = await quietly(editPairSettings({ to_account: peer, burn: '2' }))
    if (answer && succeeded(answer)) await loadSettings()
  }

  async function loadOffer(judging?: Judging) {
    const answer = await quietly(linkMicOffer({ to_member_id: peer }))
    if (answer && succeeded(answer, judging)) pair.offer = answer.data
  }

  async function loadQuota(listed: Promise<void>) {
    const answer = await quietly(freeMessages({ stuff_id: peer, type: opener }))
    if (!answer || !succeeded(answer)) return listed
    pair.quota.set(answer.count)
    await listed
    if (same(answer.count, FIRST_CONTACT) && answer.hua) await sayHello(answer.hua)
  }

  /** Shows the peer's greeting like a message, though it is neither sent nor stored. */
  async function sayHello(text: string) {
    const { nick = '', avatar = '' } = (await quietly(im.profiles([peer])))?.[0] ?? {}
    const greeting = im.text(toMember(peer), text, { mark: Mark.keep })
    if (history.loaded && !history.rows.length)
      history.append({ ...greeting, ID: GREETING_ID, from: peer, flow: 'in', time: 0, nick, avatar })
  }

  // The peer comes and goes, and either may lift a block.
  events.on('own_records_stale', () => page.isOnTop() && Promise.all([loadSettings(), loadOffer(SILENT)]))
  events.on('block_switched', () => loadOffer(SILENT))

  return pair
}
