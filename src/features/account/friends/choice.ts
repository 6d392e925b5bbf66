/** The friend who gets a birthday gift. The choice travels through the storage, from the picker to the page that orders. */
import type { Numeric } from '@/core/endpoints'
import { pages } from '@/platform/pages'
import { storage } from '@/platform/storage'
import type { Friend } from './api'

/** 0: nobody. Reactive. */
export const chosenFriendId = () => storage.get<Numeric>('coupon_frendId') || 0

/** Without a friend it forgets the choice. */
export function chooseFriend(friend?: Friend) {
  storage.set('coupon_frendId', friend?.id ?? 0)
  storage.set('coupon_frendname', friend?.nickname ?? '')
}

export const pickFriend = () => pages.open('/pages/new_counsel/consult/c-frend', {}, { anim: 'fade-in' })
