/** The friend who gets a birthday gift. The choice travels through the storage, from the picker to the page that orders. */
import type { Numeric } from '@/core/endpoints'
import { loginStorage } from '@/platform/login'
import { pages } from '@/platform/pages'
import type { Friend } from './api'

/** 0: nobody. Reactive. */
export const chosenFriendId = () => loginStorage.get<Numeric>('coupon_frendId') || 0

/** Without a friend it forgets the choice. */
export function chooseFriend(friend?: Friend) {
  loginStorage.set('coupon_frendId', friend?.id ?? 0)
  loginStorage.set('coupon_frendname', friend?.nickname ?? '')
}

export const pickFriend = () => pages.open('/pages/new_counsel/consult/c-frend', {}, { anim: 'fade-in' })
