import { listOf, quietly, succeeded } from '@/core/answers'
import { currentMember, setUserInfo } from '@/core/session'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { encode, type Person } from '@/features/live/group/protocol'
import type { Chat } from '@/features/live/talk/chat'
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { type GiftRecord, giveGift, roomGifts } from './api'

export interface GiftBanner {
  /** Stays the same throughout a combo. */
  key: number
  gift: GiftRecord
  giver: Person
  count: number
}

export interface GiftEffect {
  url: string
  /** Changes whenever the file is to be played from its start. */
  play: number
}

/** For each side of the room: what its own switch says, when on and when off. */
const SWITCH_WORDS = {
  viewer: ['已开启直播间礼物特效、音效', '已屏蔽直播间礼物特效、音效'],
  anchor: ['已开启主播端礼物特效、音效', '已屏蔽主播端礼物特效、音效'],
}

const BANNER_STAYS = 3800
const BETWEEN_PLAYS = 300
const REPEATS_FROM = 3

/** Giving, the two banners, and the effect that fills the screen. */
export class Gifts extends RoomPart<{ combo: [] }> {
  list: GiftRecord[] = []
  banners: (GiftBanner | undefined)[] = [undefined, undefined]
  /** The button that gives the last gift again is offered. */
  repeating = false
  effect?: GiftEffect = undefined
  /** This member's own switch. */
  effectsOn = true
  /** The anchor's switch for the viewers. */
  audienceEffects = true

  private last?: GiftRecord
  /** Settles with the gift that was given last. */
  private latest: Promise<unknown> = Promise.resolve()
  private running = { price: 0, playsOwed: 0 }
  private serial = 0

  constructor(
    group: RoomGroup,
    private side: keyof typeof SWITCH_WORDS,
    private chat?: Chat,
  ) {
    super(group)
    group.hear('gift', ({ gift_id, count, from }) => {
      const gift = this.list.find(known => same(known.gift_id, gift_id))
      if (gift) this.show(gift, from, count)
    })
    group.hear('AudienceEffectsChecked', ({ on }) => {
      this.audienceEffects = on
      if (!this.showsEffects) this.effect = undefined
    })
  }

  /** In hundredths of a coin. */
  get balance() {
    return Number(currentMember()?.currency) || 0
  }

  get showsEffects() {
    return this.effectsOn && (this.side === 'anchor' || this.audienceEffects)
  }

  async load() {
    this.list = listOf((await quietly(roomGifts({ page: 1, num: 30 })))?.data)
  }

  /** Every call buys one, once the last has been answered: until then the same gift would pass for the same request. */
  give(gift: GiftRecord) {
    this.last = gift
    const given = this.latest.then(() => this.buy(gift))
    this.latest = given.catch(() => {})
    return given
  }

  private async buy(gift: GiftRecord) {
    const { kind, recordId } = this.group.broadcast
    const giverId = currentMember()?.id
    const answer = await giveGift({ gift_id: gift.gift_id, quantity: 1, record_id: recordId, istype: kind })
    const me = currentMember()
    if (!succeeded(answer) || !me || me.id !== giverId) return
    device.vibrate()
    if (answer.currency != null) setUserInfo({ ...me, currency: Number(answer.currency) })
    if (this.group.isOver) return

    const giver = { userId: String(me.id), nickName: me.nickname ?? '', faceUrl: me.head_img ?? '' }
    const count = (this.banners[this.comboSlot(gift, giver)]?.count ?? 0) + 1
    this.show(gift, giver, count)
    this.group.tell(encode.gift(gift.gift_id, count))
    void this.chat?.say(`送出${gift.gift_title}`)
    if (count < REPEATS_FROM) return
    this.repeating = true
    this.emit('combo')
  }

  async repeat() {
    if (this.last) await this.give(this.last)
  }

  /** The effect's file has been played through, or can't be played. */
  effectEnded() {
    const { effect } = this
    if (--this.running.playsOwed < 1) this.effect = undefined
    else this.timers.later('replay', BETWEEN_PLAYS, () => effect && this.effect === effect && this.play(effect.url))
  }

  /** False when the anchor's block leaves a viewer no choice. */
  switchEffects(on: boolean) {
    if (this.side === 'viewer' && !this.audienceEffects) {
      void toast('主播已屏蔽礼物特效、音效')
      return false
    }
    this.effectsOn = on
    if (!on) this.effect = undefined
    void toast(SWITCH_WORDS[this.side][on ? 0 : 1])
    return true
  }

  switchAudienceEffects(on: boolean) {
    this.audienceEffects = on
    this.group.tell(encode.switched('AudienceEffectsChecked', on))
    void toast(on ? '已开启观众端礼物特效、音效' : '已屏蔽观众端礼物特效、音效')
  }

  private show(gift: GiftRecord, giver: Person, count: number) {
    if (this.showsEffects && device.platform === 'android') this.queueEffect(gift)
    const running = this.comboSlot(gift, giver)
    const slot = running < 0 ? this.freeSlot(gift) : running
    if (slot < 0) return
    this.banners = this.banners.with(slot, { key: this.banners[slot]?.key ?? ++this.serial, gift, giver, count })
    this.timers.later(`banner ${slot}`, BANNER_STAYS, () => {
      this.banners = this.banners.with(slot, undefined)
      this.repeating &&= this.banners.some(banner => same(banner?.giver.userId, currentMember()?.id))
    })
  }

  private comboSlot({ gift_title }: GiftRecord, { userId }: Person) {
    return this.banners.findIndex(banner => banner?.gift.gift_title === gift_title && banner.giver.userId === userId)
  }

  /** The upper slot takes no gift that the lower one shows. */
  private freeSlot({ gift_title }: GiftRecord) {
    const [upper, lower] = this.banners
    if (!upper && lower?.gift.gift_title !== gift_title) return 0
    return lower ? -1 : 1
  }

  /** A dearer gift takes the running effect's place, its equal adds a play, and a cheaper one is left out. */
  private queueEffect({ gift_url: url, gift_price }: GiftRecord) {
    if (!url) return
    const price = Number(gift_price)
    if (this.effect && (url === this.effect.url || price === this.running.price)) this.running.playsOwed++
    else if (!this.effect || price > this.running.price) {
      this.running = { price, playsOwed: 1 }
      this.play(url)
    }
  }

  private play(url: string) {
    this.effect = { url, play: ++this.serial }
  }
}
