import { ellipsMoblie } from '@/core/text'
import * as api from '@/features/counselling/services/api'
import { levelOf } from '@/features/kit/people/levels'
import { FavouriteKind } from '@/features/mine/lists/api'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { answer, forMembers, paged, refuse, type Sent } from '@server/frame'
import { examples } from '@server/routeList'
import { banner } from '@server/samples/addresses'
import { goneFor } from '@server/world/account/blocks'
import { isFavourite } from '@server/world/account/favourites'
import { isFollowing } from '@server/world/account/follows'
import { type Member, memberById } from '@server/world/account/members'
import { recordVisit } from '@server/world/account/visits'
import { consultationOf, paidOrderOn, slotFieldsOf } from '@server/world/counselling/consultations'
import { offerCard, tagsOf } from '@server/world/counselling/counsellorRows'
import {
  advisoryTypeOf,
  classOfConcern,
  concernTitle,
  type Counsellor,
  counsellorById,
  memberOf,
  type Offer,
  packageById,
  packagesOf,
  priceToday,
  type Service,
  serviceById,
  services,
  servicesOf,
  serviceTypeOf,
  unitPrice,
  unitText,
} from '@server/world/counselling/counsellors'
import { isOnShelf } from '@server/world/counselling/shelf'
import { PACKAGE_TERM } from '@server/world/counselling/lifetimes'
import { openSettingsOf } from '@server/world/counselling/openSettings'
import { groupsOf, textsOf } from '@server/world/counselling/profileTexts'
import { storesOf } from '@server/world/stores/affiliations'

const GONE = '该咨询不存在或已下架'

/** What is off the shelf stays open to its counsellor, and to whoever has paid for it. */
const maySee = (offer: Offer, viewer?: Member) =>
  isOnShelf(offer) || viewer?.id === offer.counsellorId || !!paidOrderOn(offer, viewer)

function fits(service: Service, fields: Sent<api.ServiceListFields>) {
  const topics = [...service.concernIds, ...service.concernIds.map(classOfConcern)]
  return [
    same(serviceTypeOf(service), fields.type),
    [fields.class_id, fields.c_class_id].map(Number).every(id => !id || topics.includes(id)),
    !Number(fields.a_city_id) || same(service.studio?.cityId, fields.a_city_id),
    priceToday(service) >= Number(fields.lower_limit) && priceToday(service) < (Number(fields.upper_limit) || Infinity),
  ].every(Boolean)
}

answer(api.serviceList, fields => {
  const { count, data } = paged(
    services().filter(service => fits(service, fields)),
    { page: fields.page, limit: fields.num },
  )
  const lists = data.map(service => {
    const { nickname, head_img } = memberById(service.counsellorId)!
    const { id, title } = service
    return { id, title, price: priceToday(service), nickname, head_img, type: advisoryTypeOf(service), tag_arr: tagsOf(service) }
  })
  return { response_data: { count, lists } }
})

/** What the two kinds of detail share. */
function factsOf(service: Service, viewer?: Member) {
  const counsellor = counsellorById(service.counsellorId)!
  const member = memberOf(counsellor)
  const shared = {
    ...slotFieldsOf(service, viewer),
    id: service.id,
    title: service.title,
    price: priceToday(service),
    advisory_type: advisoryTypeOf(service),
    member_id: member.id,
    member_head_img: member.head_img,
    member_t_content: counsellor.introduction,
    is_attention: isFollowing(viewer?.id, member.id) ? 1 : 2,
  }
  const collected = isFavourite(viewer?.id, { kind: FavouriteKind.service, id: service.id })
  return { counsellor, member, shared, collected, order: paidOrderOn(service, viewer) }
}

/** For counsellors who haven't written how they work. */
const USUAL_PROCESS = [
  '1. 先说说你的近况，不需要提前准备。',
  '2. 我们一起梳理困扰的来龙去脉，商定一个小目标。',
  '3. 可以选择文字、语音或视频，谈话内容严格保密。',
].join('\n')

const storeNames = (counsellorId: number) => storesOf(counsellorId).map(({ id, name }) => ({ id, name }))

function introductionOf(counsellor: Counsellor) {
  const { nickname: name, verify_types } = memberOf(counsellor)
  return {
    member: {
      name,
      yellow: Number(counsellor.yellowV),
      help_count: counsellor.peopleHelped,
      sale_time: `${counsellor.hoursServed}小时`,
      grade_name: levelOf(counsellor.grade),
      goodgroupinfo: groupsOf(counsellor).map(({ title }) => title),
      course: textsOf(counsellor).process || USUAL_PROCESS,
    },
    member_verify_types: verify_types.map(String),
  }
}

answer(api.onlineService, ({ id, caper_id, is_share }, viewer) => {
  const service = serviceById(id)
  if (!service || !maySee(service, viewer)) return goneFor(viewer, refuse(GONE), service?.counsellorId)
  recordVisit(viewer, 'service', service.id)
  const { counsellor, member, shared, collected, order } = factsOf(service, viewer)
  const { isauto, iscoupons } = openSettingsOf(member.id)
  return {
    response_data: {
      ...offerCard(service),
      ...shared,
      ...introductionOf(counsellor),
      price: same(is_share, 1) ? unitPrice(service, { is_share }) : service.price,
      price_news: unitPrice(service, { caper_id, is_share }, viewer),
      hover_txt: unitText(service),
      c_class_title: service.concernIds.map(concernTitle),
      isauto,
      iscoupons,
      is_collection: Number(collected),
      order_info: order ? { medical: Number(!!order.medical) } : ('' as const),
      affiliation_list: service.studio ? storeNames(member.id) : [],
    },
  }
})

answer(api.packageInfo, ({ id }, viewer) => {
  const bundle = packageById(id)
  if (!bundle || !maySee(bundle, viewer)) return goneFor(viewer, refuse('该套餐不存在或已下架'), bundle?.counsellorId)
  recordVisit(viewer, 'package', bundle.id)
  const counsellor = counsellorById(bundle.counsellorId)!
  const class_title = concernTitle(bundle.classId)
  return {
    response_data: {
      ...offerCard(bundle),
      ...introductionOf(counsellor),
      member_head_img: memberOf(counsellor).head_img,
      class_title,
      price_now: priceToday(bundle),
      validity: PACKAGE_TERM,
      tupian: banner(bundle.id, class_title, `${bundle.sessions} 次咨询，同一位咨询师陪你走完`),
      info: bundle.summary,
      is_collection: Number(isFavourite(viewer?.id, { kind: FavouriteKind.package, id: bundle.id })),
      is_attention: isFollowing(viewer?.id, counsellor.id) ? 1 : 2,
      affiliation_list: storeNames(counsellor.id),
    },
  }
})

answer(api.otherOffers, ({ type, id }) => {
  const offer = type === '2' ? packageById(id) : serviceById(id)
  if (!offer) return refuse(GONE)
  const others = [...servicesOf(offer.counsellorId), ...packagesOf(offer.counsellorId)].filter(one => one !== offer && one.price)
  return { data: others.slice(0, 3).map(offerCard) }
})

answer(api.serviceBanners, () => ({
  data: [
    {
      img: banner(9, '第一次咨询？', '先读一读咨询指南'),
      url: routeText('/pages/min/userDetail/userNotebookDetail', { title: '咨询指南', open_type: 103 }),
    },
    { img: banner(2, '暖心领券季', '下单之前，先领一张券'), url: routeText('/pages/min/roll_package/hud') },
  ],
}))

function offlineDetail(service: Service | undefined, viewer?: Member) {
  if (!service?.studio || !maySee(service, viewer)) return goneFor(viewer, refuse(GONE), service?.counsellorId)
  recordVisit(viewer, 'service', service.id)
  const { counsellor, member, shared, collected, order } = factsOf(service, viewer)
  const { mobile, address, province, city, area } = service.studio
  // What the app would mask isn't sent in the first place.
  const told = order ? String : ellipsMoblie
  return {
    response_data: {
      ...shared,
      thumb: service.picture,
      description: service.summary,
      mobile: told(mobile),
      address: told(address),
      a_province_name: province,
      a_city_name: city,
      a_area_name: area,
      order_info: order ? { order_status: order.status } : ('' as const),
      is_coll: collected ? 1 : 2,
      member_name: member.nickname,
      member_sex: member.sex,
      member_age: member.birthday && new Date().getFullYear() - Number(member.birthday.slice(0, 4)),
      member_level_name: levelOf(counsellor.grade),
      member_help_count: counsellor.peopleHelped,
      member_sale_level_time: counsellor.hoursServed * 3600,
      member_tag_arr: tagsOf(counsellor),
    },
  }
}

answer(api.offlineService, ({ id }, viewer) => offlineDetail(serviceById(id), viewer))
forMembers(api.orderedService, ({ sn }, member) => {
  const order = consultationOf(member, sn)
  return order ? offlineDetail(serviceById(order.serviceId), member) : refuse('订单不存在')
})

examples({
  '/pages/set-meal/set-meal': { query: { id: 2013 }, visitors: true },
  '/pages/counsel/onlineCounsel/onlineCounselDetail': { query: { id: 1002 }, visitors: true },
  '/pages/counsel/offlineCounsel/offlineCounselDetail': { query: { id: 1007 }, visitors: true },
})
