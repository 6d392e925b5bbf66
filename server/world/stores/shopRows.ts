/** The things of a shop as its lists show them. */
import { type ShopItemFields, type ShopItemRow, SmallShopItemType as Type } from '@/features/stores/personalShop/api'
import { StoreType } from '@/features/stores/directory/api'
import { same } from '@/platform/basics'
import { paged, type Sent } from '../../frame'
import { isShown } from '../account/blocks'
import { type Member, memberById } from '../account/members'
import { offerCard, tagsOf } from '../counselling/counsellorRows'
import { counsellorById, packageById, priceToday, type Service, serviceById } from '../counselling/counsellors'
import { PACKAGE_TERM } from '../counselling/lifetimes'
import { ifOnShelf } from '../counselling/shelf'
import { courseById, priceOf } from '../courses/courses'
import { mentions } from '../keywords'
import { storesOf } from './affiliations'
import { distributionOf, isSame, shopOf, type ShopWare } from './shops'

interface Face {
  seller: Member
  row: ShopItemRow
}

export function serviceFace(service: Service): Face {
  const seller = memberById(service.counsellorId)!
  const { grade, hoursServed } = counsellorById(seller.id)!
  const { title, price, tagarr } = offerCard(service)
  const member = { name: seller.nickname, grade, sale_time: `${hoursServed}小时` }
  return { seller, row: { title, price, head_img: service.picture, member, tag_arr: tagarr } }
}

const FACES: Record<number, (id: number) => Face | undefined> = {
  [Type.service](id) {
    const service = ifOnShelf(serviceById(id))
    return service && serviceFace(service)
  },
  [Type.package](id) {
    const bundle = ifOnShelf(packageById(id))
    if (!bundle) return
    const { counsellorId, title, picture, minutes, sessions } = bundle
    const seller = memberById(counsellorId)!
    const [tag] = tagsOf(counsellorById(counsellorId)!)
    const ready_second = `${(minutes * sessions) / 60}小时`
    const about = { nickname: seller.nickname, tag_name: tag?.tag_name, ready_second, validity: PACKAGE_TERM }
    return { seller, row: { title, price: priceToday(bundle), head_img: picture, ...about } }
  },
  [Type.course](id) {
    const course = ifOnShelf(courseById(id))
    if (!course) return
    const { teacherId, title, picture, kind } = course
    return { seller: memberById(teacherId)!, row: { title, price: priceOf(course), cover_thumb: picture, project_type: kind } }
  },
  [Type.rights](id) {
    const seller = isShown(id) ? memberById(id) : undefined
    return seller && { seller, row: { nickname: seller.nickname, head_img: seller.head_img } }
  },
}

/** 0 for a counsellor on their own. */
const storeKindOf = (counsellorId: number) => storesOf(counsellorId)[0]?.kind ?? 0
/** The kind of store whose counsellors each value of `order_by` asks for; 0 for counsellors without a store. */
const SELLERS: Record<string, number> = { 1: StoreType.hypnosisCentre, 2: StoreType.listeningGroup, 3: 0 }

const allows = (wanted: string, held: number) => !Number(wanted) || same(wanted, held)

function fits({ seller, row }: Face, { keywords, province_id, city_id, order_by }: Sent<ShopItemFields>) {
  return (
    mentions(keywords, seller.nickname, row.title ?? '') &&
    allows(province_id, seller.province_id) &&
    allows(city_id, seller.city_id) &&
    (!Number(order_by) || SELLERS[order_by] === storeKindOf(seller.id))
  )
}

/** One page of those that their viewer has asked for. */
export function shopRows(wares: ShopWare[], fields: Sent<ShopItemFields>, viewer?: Member) {
  const own = shopOf(viewer?.id)?.wares ?? []
  const offered = viewer ? distributionOf(viewer.id).offered : []
  const found = wares.flatMap(ware => {
    const face = allows(fields.type, ware.type) && FACES[ware.type]?.(ware.id)
    return face && fits(face, fields) ? { ware, ...face } : []
  })
  const { count, data } = paged(found, { page: fields.page, limit: fields.limit || fields.pageSize })
  return {
    count,
    data: data.map(({ ware, seller, row }) => ({
      ...row,
      id: ware.id,
      is_type: ware.type,
      store_type: storeKindOf(seller.id),
      is_my: own.some(isSame(ware)) ? 1 : 2,
      retail: offered.some(isSame(ware)) ? 1 : 2,
    })),
  }
}
