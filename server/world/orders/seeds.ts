/** The client's orders with the counsellor: one in every state. */
import { formatTime } from '@/core/time'
import { COUNSELLED_REPORT } from '@server/world/assessments/submissions'
import { ServicePlace } from '@server/world/counselling/calendar'
import { Commission } from '@server/world/counselling/consultationSteps'
import { Refund, seedConsultations, Status, Use } from '@server/world/counselling/consultations'
import { daysAgo } from '@server/world/state'

/** The ids of those that something else builds on. */
export const Seeded = {
  unused: 301,
  threeMinutes: 302,
  booked: 303,
  waiting: 304,
  unpaid: 305,
  finished: 306,
  inPerson: 310,
  bundle: 311,
  usedUpBundle: 312,
  underReview: 313,
  linkMic: 315,
  onSite: 320,
} as const

const [AT_ONCE, BOOKED, IN_PERSON, BUNDLE] = [{ serviceId: 1001 }, { serviceId: 1002 }, { serviceId: 1003 }, { packageId: 2001 }]
const HOUR = 3600

export const slot = (inDays: number, time: string) => ({ booking: { date: formatTime(daysAgo(-inDays)), slots: [time] } })
const over = (commission: number) => ({ status: Status.finished, use: Use.finished, secondsLeft: 0, commission })

seedConsultations(() =>
  [
    { id: Seeded.unused, days: 0.1, ...AT_ONCE, listPrice: 32_000, couponSaving: 2000, articleId: 31 },
    { id: Seeded.threeMinutes, days: 0.4, ...AT_ONCE, use: Use.used, secondsLeft: 181 },
    { id: Seeded.booked, days: 0.6, ...BOOKED, ...slot(3, '14:00-15:00'), memberSaving: 2500 },
    { id: Seeded.waiting, days: 0.15, ...BOOKED, ...slot(4, '15:00-16:00'), couponSaving: 1000, status: Status.waiting },
    { id: Seeded.unpaid, days: 1.5, ...AT_ONCE, status: Status.unpaid },
    { id: Seeded.finished, days: 5.4, ...BOOKED, ...slot(-4, '10:00-11:00'), memberSaving: 3000, ...over(Commission.issued) },
    { id: 307, days: 8, ...BOOKED, ...slot(-6, '16:00-17:00'), status: Status.refunded },
    { id: 308, days: 11, ...AT_ONCE, status: Status.redispatched },
    { id: 309, days: 12, ...AT_ONCE, status: Status.cancelled },
    { id: Seeded.inPerson, days: 2, ...IN_PERSON, ...slot(5, '16:00-17:00'), place: ServicePlace.offline, storeId: 1 },
    { id: Seeded.bundle, days: 6, ...BUNDLE, use: Use.used, secondsLeft: 2.5 * HOUR, couponSaving: 5000, articleId: 1 },
    { id: Seeded.usedUpBundle, days: 60, ...BUNDLE, ...over(Commission.underReview) },
    { id: Seeded.underReview, days: 7, ...AT_ONCE, refund: Refund.underReview },
    {
      id: 314,
      days: 20,
      ...AT_ONCE,
      fromZone: true,
      listPrice: 9900,
      reportId: COUNSELLED_REPORT,
      refund: Refund.refused,
      ...over(Commission.refused),
    },
    { id: Seeded.linkMic, days: 3, title: '连麦解惑', counsellorId: 2, seconds: 600, listPrice: 3000 },
    {
      id: Seeded.onSite,
      days: 16,
      ...BUNDLE,
      title: '情绪疏导面询套餐（8次）',
      place: ServicePlace.offline,
      storeId: 1,
      use: Use.used,
      seconds: 8 * HOUR,
      secondsLeft: 6 * HOUR,
      listPrice: 288_000,
    },
  ].map(({ days, ...terms }) => ({ ...terms, clientId: 1, paidAt: daysAgo(days) })),
)
