import { onWatcherCleanup, watch } from 'vue'
import { quietly } from '@/core/answers'
import { getUserSig } from '@/core/messaging'
import { pause } from '@/core/time'
import { CALL_PAGE, type CallOrderMessage, OLDER_CALL_PAGE } from '@/features/kit/roomEntry/dialling'
import { ROOM_PAGE } from '@/features/kit/roomEntry/entering'
import { TAP_FOR_SOUND } from '@/features/kit/roomEntry/talkingPage'
import { calls } from '@/platform/calls'
import { device } from '@/platform/device'
import { events } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { im, incomingRecord } from '@/platform/im'
import { createAudio } from '@/platform/media'
import { pages } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'
import { settings } from '@/platform/settings'
import { isAtDesk } from './arrivals'

const OPENS_AFTER = 180

const isOpen = (...routes: Route[]) => pages.stack().some(({ route }) => routes.includes(route))
const isOnTop = (wanted: Route) => pages.stack().at(-1)?.route === wanted

/** Opens the call page for an invitation that has an order, and rings while that page waits for an answer. */
export function setCallingListener() {
  const lastOrders = new Map<string, Partial<CallOrderMessage>>()
  let latest: object | undefined
  // One player for all calls: a browser lets one that existed at the first tap ring without another tap.
  const tone = Object.assign(createAudio(), { loop: true })
  tone.on('blocked', () => toast(TAP_FOR_SOUND, { ms: 4000 }))

  function ring() {
    if (device.volume() < 0.8) device.volume(1)
    Object.assign(tone, { src: settings.ringTone }).play()
    onWatcherCleanup(tone.stop)
  }

  im.on('received', messages => {
    for (const message of messages) {
      const order = incomingRecord<CallOrderMessage>(message)
      if (order?.order_number) lastOrders.set(message.from, order)
    }
  })
  events.on('login_ended', () => lastOrders.clear())

  calls.on('invited', async invitation => {
    latest = invitation
    const { userId, kind } = invitation
    const order = lastOrders.get(userId)
    // An order counts for one invitation: the next may come from the older call page, or be for another order.
    lastOrders.delete(userId)
    const [profiles] = await Promise.all([quietly(calls.profiles([userId])), pause(OPENS_AFTER)])
    const isWaiting = () => latest === invitation && calls.ringing()
    // The page of the last call stays for a moment after its end.
    while (isWaiting() && isOnTop(CALL_PAGE)) await pause(OPENS_AFTER)
    if (!order || !isWaiting() || isAtDesk()) return
    const query = { type: 2, userId, callType: kind, sn: order.order_number, isType: order.isType }
    pages.open(CALL_PAGE, query, { anim: 'slide-in-top', note: profiles?.[0] })
  })

  watch(
    () => !!calls.ringing() && isOpen(CALL_PAGE, OLDER_CALL_PAGE),
    waiting => waiting && ring(),
  )
  calls.listen({ signature: getUserSig, isBusy: () => isOpen(ROOM_PAGE) })
}
