import { main, type Numeric } from '@/core/endpoints'

export interface Friend {
  id: Numeric
  nickname: string
  head_img?: string
  /** False once a birthday gift was chosen for them. */
  nochecked?: boolean
}

/** Mutual follows whose birthday it is. */
export const birthdayFriends = main<void, { data: Friend[] }>('/birthday/friendList')

export interface Birthday {
  /** 1: it is the member's own. */
  is_birthday: Numeric
  is_birthday_friend: Numeric
  /** The first `value` is the rate in tenths. */
  rebate: { value: Numeric }[]
}
export const birthdayDiscount = main<void, { data: Birthday }>('/birthday/discount')
