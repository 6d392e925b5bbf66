import { toFen } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/counselling/offers/api'
import { DiscountKind } from '@/features/counselling/publishing/discount'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { articles } from '@server/world/content/articles'
import { discountLabel } from '@server/world/counselling/counsellorRows'
import * as world from '@server/world/counselling/counsellors'
import { isDeleted, isOnShelf, type Shelved } from '@server/world/counselling/shelf'
import { allCourses, type Course, priceOf } from '@server/world/courses/courses'
import { zonePrices } from '@server/world/courses/rows'
import { isAmount } from '@server/world/money/amounts'

const { OfferKind, ReviewState, ShelfState, ShelfStep } = api

interface Own extends Shelved {
  id: number
  title: string
  /** Unix seconds. */
  published: number
}

const common = ({ id, title, shelf = ShelfState.on, published }: Own) => ({
  id,
  title,
  status: ReviewState.passed,
  is_self: shelf,
  created_time: formatTime(published, 'YYYY-MM-DD HH:MM:SS'),
})

const priced = (offer: world.Offer) => ({
  price: offer.price,
  price_now: world.priceToday(offer) / 100,
  is_coupon: world.isDiscounted(offer) ? offer.discount.kind : DiscountKind.none,
  typech: discountLabel(offer),
  head_img: offer.picture,
})

function serviceRecord(service: world.Service): api.ReleaseRecord {
  const names = service.concernIds.map(world.concernTitle)
  return {
    ...common(service),
    ...priced(service),
    is_type: OfferKind.service,
    type: world.serviceTypeOf(service),
    class: names.map(title => ({ title })),
    class_id: names.join('、'),
  }
}

/** A package with everything that the form for changing it needs. */
function packageRecord(bundle: world.Package): api.ReleaseRecord {
  const { classId, sessions, summary, discount } = bundle
  return {
    ...common(bundle),
    ...priced(bundle),
    is_type: OfferKind.package,
    class_id: classId,
    class_name: world.concernTitle(classId),
    ready_second: sessions * 3600,
    ready_ci: `${sessions}次(${sessions * 60}分钟)`,
    info: summary,
    coupon_scale: discount.kind === DiscountKind.amount ? discount.scale / 100 : discount.scale,
  }
}

function courseRecord(course: Course): api.ReleaseRecord {
  const { price, kind, picture } = course
  const { is_coupon, typech } = zonePrices(course)
  return {
    ...common(course),
    ...{ price, is_coupon, typech },
    price_now: priceOf(course) / 100,
    is_type: OfferKind.course,
    type: kind,
    cover_thumb: picture,
    head_img: picture,
  }
}

/** A reading always counts as off the shelf, so that its counsellor may delete it at any time. */
const readingRecord = (reading: world.ReadingOffer): api.ReleaseRecord => ({
  ...common(reading),
  is_type: OfferKind.reading,
  is_self: ShelfState.off,
  price: reading.price,
})

const noteRecord = (note: Own): api.ReleaseRecord => ({ ...common(note), is_type: OfferKind.note })

const entries = <Row extends Own>(rows: Row[], record: (row: Row) => api.ReleaseRecord) =>
  rows.filter(row => !isDeleted(row)).map(own => ({ own, record: () => record(own) }))

const isBy = (id: number) => (offer: { counsellorId: number }) => offer.counsellorId === id

const published: Record<string, (memberId: number) => ReturnType<typeof entries>> = {
  [OfferKind.service]: id => entries(world.allServices().filter(isBy(id)), serviceRecord),
  [OfferKind.course]: id =>
    entries(
      allCourses().filter(({ teacherId }) => teacherId === id),
      courseRecord,
    ),
  [OfferKind.package]: id => entries(world.allPackages().filter(isBy(id)), packageRecord),
  [OfferKind.note]: id =>
    entries(
      articles().filter(one => one.authorId === id && one.kind === 'article' && !one.classId && !one.source),
      noteRecord,
    ),
  [OfferKind.reading]: id => entries(world.readingOffers().filter(isBy(id)), readingRecord),
}
const ON_SHELVES = [OfferKind.service, OfferKind.course, OfferKind.package]

forMembers(api.ownOffers, ({ type, ...paging }, { id }) => {
  const all = (Number(type) ? [type] : ON_SHELVES).flatMap(kind => published[kind]?.(id) ?? [])
  const { data, count } = paged(
    all.sort((a, b) => b.own.published - a.own.published),
    paging,
  )
  return { response_data: { lists: data.map(({ record }) => record()), count } }
})

forMembers(api.changeShelf, ({ mode, status, types, object_id }, { id }) => {
  const kind = Number(mode) || Number(status)
  const own = kind === OfferKind.note ? undefined : published[kind]?.(id).find(one => same(one.own.id, object_id))?.own
  if (!own) return refuse('没有找到你发布的这项内容')
  const isSold = ON_SHELVES.some(one => one === kind)
  if (same(types, ShelfStep.delete)) {
    if (isSold && isOnShelf(own)) return refuse('请先下架再删除')
    own.shelf = ShelfState.deleted
  } else if (isSold) own.shelf = same(types, ShelfStep.putOn) ? ShelfState.on : ShelfState.off
})

forMembers(api.setSharePrice, ({ id, share_price }, member) => {
  const service = world.servicesOf(member.id).find(one => same(one.id, id))
  const fen = toFen(share_price)
  if (!service) return refuse('该咨询不存在或已下架')
  if (!isAmount(fen)) return refuse('请输入正确的价格')
  service.sharePrice = fen
})

const as = '13800000002'
examples({
  '/pages/CreatorCenter/MyConsultation/MyConsultation': { query: { type: 1 }, as },
  '/pages/min/release/index': { as },
  '/pages/min/release/selectCounselTime': { as },
})
