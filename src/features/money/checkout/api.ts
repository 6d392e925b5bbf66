import { main, type Numeric } from '@/core/endpoints'

/** `code` 1: the member is a sponsor; 2: not. */
export const sponsorState = main('/FloorClass/is_Sponsor')

/** What copies of a course to give away cost together, in fen; 0 where that number has no price. */
export const giftCopiesPrice = main<{ project_id?: Numeric; number: number; zone: Numeric }, { price: Numeric; info: string }>(
  '/GiveProject/getGiveProjectPrice',
)

/** The member's paid counselling orders. */
export const orderCount = main<void, { count: Numeric }>('/Subscribe/one_order')

export const linkMicNotice = main<void, { text: string }>('/Tarot/getLianMaiWenAn')

/** `ready_second` carries minutes. `code` 1: the coins suffice. A refusal, too, names the price and the coins, both in fen. */
export const linkMicPrice = main<
  { to_member_id: Numeric; ready_second: number; type?: 1; coupon_id?: Numeric },
  { price: Numeric; have_price: Numeric }
>('/Tarot/getMemberMoney')
