/** How long a talk may last beyond its order's time, and when its end is announced. All in seconds. */

export interface Reminder {
  /** Before the end. A talk that isn't longer than that gets none. */
  before: number
  text: string
}

export interface Allowance {
  grace: number
  /** The earliest first; with the last one a push goes out. */
  reminders: Reminder[]
  /** By how much the reminders come later than they say. */
  lag?: number
}

const minutesLeft = (minutes: number): Reminder => ({
  before: minutes * 60,
  text: `您好，咨询时间马上结束，系统将在${minutes}分钟后自动挂断电话，如需继续咨询请再次下单后拨打。`,
})

export const allowances = {
  call: { grace: 120, reminders: [minutesLeft(5)], lag: 1 },
  olderCall: { grace: 0, reminders: [minutesLeft(5)], lag: 1 },
  room: { grace: 120, reminders: [15, 10, 5].map(minutesLeft) },
  voiceRoom: { grace: 10, reminders: [{ before: 135, text: '您的连麦时长不足2分钟，请及时续费。' }] },
} satisfies Record<string, Allowance>
