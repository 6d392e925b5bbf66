import { groupCourses, MEMBERS_ZONE, type Zone, zoneCourses, type ZoneRow } from '@/features/promotion/zones/api'
import { answer, paged } from '@server/frame'
import { examples } from '@server/routeList'
import { banner } from '@server/samples/addresses'
import type { Member } from '@server/world/account/members'
import { groupPrice } from '@server/world/courses/coursePrices'
import { type Course, courses, discountOf, groupOfferOf, priceOf } from '@server/world/courses/courses'
import { zonePrices } from '@server/world/courses/rows'
import { mentions } from '@server/world/keywords'
import { bargainOf, isOver, isWon } from '@server/world/promotion/bargains'
import { daysAgo } from '@server/world/state'

interface Offer {
  title: string
  /** On its banner. */
  words: string
  holds(course: Course): unknown
}

/** A flash sale runs out within a day. */
const isFlash = (course: Course) => (discountOf(course)?.ends || Infinity) <= daysAgo(-1)

const zones: Record<string, Offer> = {
  1: { title: '折扣专区', words: '好课打折，学得更轻', holds: course => discountOf(course)?.kind === 3 },
  2: { title: '特价专区', words: '一口价，安心学', holds: course => discountOf(course)?.kind === 2 && !isFlash(course) },
  3: { title: '超值专区', words: '五十元以内的好课', holds: course => discountOf(course) && priceOf(course) <= 5000 },
  4: { title: '限时秒杀', words: '今天的好价，过时不候', holds: isFlash },
  [MEMBERS_ZONE]: { title: '会员免费专区', words: '会员好课，免费看', holds: course => !course.price },
  6: { title: '砍价专区', words: '好友帮忙，免费得课', holds: course => course.bargain },
}

const zoneRow = (course: Course, viewer?: Member): ZoneRow => {
  const prices = zonePrices(course)
  const bargain = bargainOf(viewer?.id, course)
  return {
    id: course.id,
    title: course.title,
    project_type: course.kind,
    cover_thumb: course.picture,
    ...prices,
    // The checkout popup reckons from `price`.
    price: prices.price_now,
    is_vip: 1,
    is_apply: !bargain || isOver(bargain) ? 0 : isWon(bargain) ? 2 : 1,
  }
}

answer(zoneCourses, ({ istype, keywords, ...paging }, viewer): Partial<Zone> => {
  const zone = zones[istype] ?? zones[1]!
  const offered = courses().filter(course => zone.holds(course) && mentions(keywords, course.title))
  const { count, data } = paged(offered, paging)
  const ends = istype === '4' ? Math.min(...offered.map(course => discountOf(course)!.ends!)) : 0
  return {
    title: zone.title,
    thumb: banner(Number(istype) || 1, zone.title, zone.words),
    time: Number.isFinite(ends) ? ends : 0,
    count,
    data: data.map(course => zoneRow(course, viewer)),
  }
})

answer(groupCourses, ({ keywords, ...paging }, viewer): Partial<Zone> => {
  const { count, data } = paged(
    courses().filter(course => groupOfferOf(course) && mentions(keywords, course.title)),
    paging,
  )
  const rowOf = (course: Course) => ({ ...zoneRow(course, viewer), price_now: groupPrice(course.group!.price, viewer) })
  return { title: '拼团专区', thumb: banner(7, '拼团专区', '几个人一起，学得更久'), count, data: data.map(rowOf) }
})

examples({ '/pages/min/poster/DiscountZone/DiscountZone': { query: { istype: 1 }, visitors: true } })
