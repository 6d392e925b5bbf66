import { isOk, quietly, SILENT, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { minutesAndSeconds } from '@/core/time'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { drawLuckyBag, type LuckyBag, luckyBagWinners, type LuckyBagWinners } from './api'

export interface LuckyBagRules {
  /** This page asks for the draw when the time is up. */
  draws?: boolean
  tellsRefusedDraw?: boolean
  /** The member can win, and hears how the draw went. */
  takesPart?: boolean
}

interface Events {
  timeUp: []
  won: [coins: Numeric]
  winners: [list: LuckyBagWinners]
}

/** The lucky bag that runs in a room; a new one takes its place. */
export class LuckyBags extends RoomPart<Events> {
  bag?: LuckyBag = undefined
  /** From the countdown's first second to its end. */
  private counting = false
  private hidden = false
  private secondsLeft = 0

  constructor(
    group: RoomGroup,
    private rules: LuckyBagRules,
  ) {
    super(group)
    group.hear('luckybag', ({ bag }) => this.start(bag))
    if (!rules.takesPart) return
    group.hear('luckybag_draw', ({ winners }) => {
      const mine = winners.find(({ member_id }) => same(member_id, group.myId))
      if (mine) this.emit('won', mine.win_price ?? 0)
      else void toast('很遗憾，您未中奖')
      // The anchor may draw before the time.
      if (this.counting) this.timeUp()
    })
  }

  get shown() {
    return this.counting && !this.hidden
  }

  /** Whole hours are left out. */
  get timeLeft() {
    return this.bag ? minutesAndSeconds(this.secondsLeft % 3600) : '99:99'
  }

  start(bag: LuckyBag) {
    this.bag = bag
    if (!(Number(bag.countdown) > 0)) return
    this.hidden = false
    // It shows 00:00 for a second before its time is up.
    this.timers.countDown('countdown', Math.ceil(Number(bag.countdown)) + 1, left => this.tick(left - 1))
  }

  hide() {
    this.hidden = true
  }

  async draw() {
    const { bag } = this
    const answer = bag && (await quietly(drawLuckyBag({ lucky_id: bag.lucky_id })))
    if (!answer || !succeeded(answer, this.rules.tellsRefusedDraw ? {} : SILENT) || bag !== this.bag) return
    this.stopCounting()
    await this.showWinners()
  }

  async showWinners() {
    const answer = this.bag && (await quietly(luckyBagWinners({ lucky_id: this.bag.lucky_id })))
    if (answer?.data && isOk(answer) && Number(answer.data.total_win_count) > 0) this.emit('winners', answer.data)
  }

  private tick(secondsLeft: number) {
    if (secondsLeft < 0) return this.timeUp()
    this.counting = true
    this.secondsLeft = secondsLeft
  }

  private stopCounting() {
    this.timers.stop('countdown')
    this.counting = false
    this.secondsLeft = 0
  }

  private timeUp() {
    this.stopCounting()
    if (this.rules.draws) void this.draw()
    else this.emit('timeUp')
  }
}
