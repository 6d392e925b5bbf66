/** The things of every catalogue in the one form in which rooms sell them. */
import { formatTime } from '@/core/time'
import { GoodsType, type RoomGoodsItem } from '@/features/live/commerce/api'
import { same } from '@/platform/basics'
import { goodsPicture, icon } from '../../samples/addresses'
import { offerCard } from '../counselling/counsellorRows'
import { type Package, packageById, type Service, serviceById } from '../counselling/counsellors'
import { ifOnShelf } from '../counselling/shelf'
import { COUPON_SALES, thresholdText } from '../money/coupons'
import { courseById, priceOf } from '../courses/courses'
import { offlineCourseById } from '../courses/offlineCourses'
import { liveProducts } from './lives'
import { SOLD_OUTSIDE, type Ware } from './shelves'
import { planById } from '../memberships/memberships'
import { POINTS_MEMBERSHIP } from '../orders/seats'

type Face = Omit<RoomGoodsItem, 'type' | 'item_id'>

const tags = (...titles: (string | undefined)[]) => titles.map(title => ({ title }))

function offerFace(offer: Service | Package | undefined): Face | undefined {
  if (!offer) return
  const { title, price, hover_type, iscoupons, is_coupon, ready_second, tagarr } = offerCard(offer)
  return {
    ...{ title, price, hover_type, iscoupons, is_coupon },
    thumb: offer.picture,
    hover_txt: offer.minutes,
    ready_second: `${ready_second}分钟`,
    classArray: tags(...tagarr.map(tag => tag.tag_name)),
  }
}

function courseFace(id: number): Face | undefined {
  const course = ifOnShelf(courseById(id))
  if (!course) return
  const { title, picture, chapters } = course
  return {
    title,
    price: priceOf(course),
    thumb: picture,
    is_vip: 1,
    iscoupons: 1,
    validity: `共${chapters.length}节`,
    classArray: tags(...course.tags),
  }
}

const FACES: Record<string, (id: number) => Face | undefined> = {
  [GoodsType.consultation]: id => offerFace(ifOnShelf(serviceById(id))),
  [GoodsType.package]: id => offerFace(ifOnShelf(packageById(id))),
  [GoodsType.course]: courseFace,
  [GoodsType.platformCourse]: courseFace,
  [GoodsType.live](id) {
    const product = liveProducts().find(one => one.id === id)
    return product && { title: product.title, price: product.price, thumb: product.thumb, classtitle: '直播门票' }
  },
  [GoodsType.sharersGoods]: id =>
    id === SOLD_OUTSIDE.id
      ? { title: '助眠香薰礼盒', price: 16_800, thumb: goodsPicture('candle'), classtitle: '实物商品' }
      : undefined,
  [GoodsType.membership](id) {
    const plan = planById(id)
    if (!plan) return
    const { grade, title, price, days } = plan
    return {
      title: `${grade.title} · ${title}`,
      price,
      thumb: icon('vip-2-fill'),
      validity: `有效期${days}天`,
      classtitle: '会员',
    }
  },
  [GoodsType.offlineClass](id) {
    const course = offlineCourseById(id)
    if (!course) return
    const { title, price, picture, starts } = course
    return { title, price, thumb: picture, validity: `${formatTime(starts)} 开课`, classtitle: '线下课程' }
  },
  [GoodsType.pointsMembership]() {
    const { title, fen, points } = POINTS_MEMBERSHIP
    return { title, price: fen, thumb: icon('coin-2-fill'), classtitle: `送${points}积分` }
  },
  [GoodsType.coupon](id) {
    const sale = COUPON_SALES.find(({ definition }) => same(definition.id, id))
    if (!sale) return
    const { title, value, days } = sale.definition
    const classtitle = thresholdText(sale.definition)
    return { title: `${value}元${title}`, price: sale.fen, thumb: icon('coupon-fill'), validity: `${days}天内有效`, classtitle }
  },
}

/** Nothing where its catalogue has it no longer. */
export function goodsRow({ type, id }: Ware): RoomGoodsItem | undefined {
  const face = FACES[type]?.(id)
  return face && { ...face, type, item_id: id }
}
