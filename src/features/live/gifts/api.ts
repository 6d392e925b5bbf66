import { live, type Numeric } from '@/core/endpoints'

export interface GiftRecord {
  gift_id: Numeric
  gift_title: string
  gift_img?: string
  /** An SVGA file; empty where the gift has no effect. */
  gift_url?: string
  /** In hundredths of a coin. */
  gift_price: Numeric
  group_num?: Numeric
}

export const roomGifts = live<{ page: number; num: number }, { data: GiftRecord[] }>('/Lives/LiveOfo/getQnliveGift', {
  uncoded: true,
})

/** `istype`: 1 in a pushed-stream room, 2 in an interactive one. `currency` is the giver's new balance. */
export const giveGift = live<{ gift_id: Numeric; quantity: number; record_id: Numeric; istype: number }, { currency: Numeric }>(
  '/Lives/LiveOfo/brushGift',
  { once: 'untilHeard' },
)
