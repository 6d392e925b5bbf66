import { quietly } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { encode } from '@/features/live/group/protocol'
import { same } from '@/platform/basics'
import { giveOpeningVouchers, type LiveCouponCard } from './api'

/** The coupons that a room offers. */
export class Coupons extends RoomPart<{ noneLeft: [] }> {
  cards: LiveCouponCard[] = []
  /** What the anchor can issue in this show. */
  vouchers: LiveCouponCard[] = []

  constructor(group: RoomGroup) {
    super(group)
    group.when('answered', answer => 'coupon' in answer && Array.isArray(answer.coupon) && (this.cards = answer.coupon))
    group.hear('coupon', ({ id }) => this.drop(id))
    group.hear('coupons', ({ card }) => {
      if (!this.cards.some(({ id }) => same(id, card.id))) this.cards = [...this.cards, { ...card, is_receive: 0, jiacan: 1 }]
    })
  }

  /** The server has said that it can be had no longer: it leaves every page of the room. */
  gone({ id }: LiveCouponCard) {
    this.drop(id)
    this.group.tell(encode.couponGone(id))
  }

  change({ id }: LiveCouponCard, facts: Partial<LiveCouponCard>) {
    this.cards = this.cards.map(card => (same(card.id, id) ? { ...card, ...facts } : card))
  }

  giveOpeningVouchers() {
    const { flowNumber = '', recordId } = this.group.broadcast
    void quietly(giveOpeningVouchers({ GroupId: this.group.id, flowNumber, record_id: recordId }))
  }

  private drop(id: Numeric) {
    this.cards = this.cards.filter(card => !same(card.id, id))
    if (!this.cards.length) this.emit('noneLeft')
  }
}
