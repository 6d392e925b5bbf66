import { formatPrice } from '@/core/money'
import * as api from '@/features/counselling/zones/api'
import { answer, forMembers, paged, type Sent } from '@server/frame'
import { examples } from '@server/routeList'
import { banner } from '@server/samples/addresses'
import { memberById } from '@server/world/account/members'
import { discountLabel, serviceRow } from '@server/world/counselling/counsellorRows'
import {
  concernTitle,
  counsellorById,
  isDiscounted,
  Mode,
  type Package,
  packages,
  priceToday,
  type Service,
  services,
} from '@server/world/counselling/counsellors'
import { mentions } from '@server/world/keywords'

type Listed = Service | Package

function textsOf(offer: Listed) {
  const { concernIds } = 'concernIds' in offer ? offer : counsellorById(offer.counsellorId)!
  return [offer.title, memberById(offer.counsellorId)!.nickname, ...concernIds.map(concernTitle)]
}

function pageOf(offers: Listed[], { keywords, ...paging }: Sent<api.ZoneFields>, rowOf = serviceRow) {
  const { count, data } = paged(
    offers.filter(offer => mentions(keywords, ...textsOf(offer))),
    paging,
  )
  return { count, data: data.map(offer => rowOf(offer)) }
}

const discountRow = (offer: Listed) => ({
  ...serviceRow(offer),
  price: formatPrice(offer.price),
  price_now: formatPrice(priceToday(offer)),
  typech: discountLabel(offer),
  is_order: Number(offer.sold > 300),
})

const SERVICE_ZONES: Record<string, Pick<api.Zone, 'title' | 'thumb' | 'huodong'>> = {
  6: { title: '咨询优惠专区', thumb: banner(4, '安心价咨询', '把第一步，走得轻一点'), huodong: 0 },
  7: { title: '心理关怀月', thumb: banner(5, '心理关怀月', '多关照自己一点'), huodong: api.ZoneStyle.withoutPrices },
  98: { title: '代金券专区', thumb: '', huodong: 0 },
  99: { title: '等级优惠专区', thumb: '', huodong: 0 },
}

answer(api.discountedServices, fields => ({
  ...(SERVICE_ZONES[Number(fields.istype)] ?? SERVICE_ZONES[6]),
  ...pageOf(services().filter(isDiscounted), fields, discountRow),
}))

answer(api.discountedPackages, fields => ({
  title: '套餐优惠专区',
  thumb: banner(3, '套餐优惠专区', '长一点的陪伴'),
  huodong: 0,
  ...pageOf(packages().filter(isDiscounted), fields, discountRow),
}))

const PROMOTION = { thumb: '', huodong: api.ZoneStyle.promotion }
const paidServices = (mode: number) => services().filter(service => service.mode === mode && service.price)

forMembers(api.listeningOffers, fields => ({ title: '倾听专区', ...PROMOTION, ...pageOf(paidServices(Mode.atOnce), fields) }))
forMembers(api.saleOffers, fields => ({
  title: '分销专区',
  ...PROMOTION,
  ...pageOf([...packages().slice(0, 6), ...paidServices(Mode.booked)], fields),
}))

examples({ '/pages/min/ConsultationDiscounts/ConsultationDiscounts': { query: { istype: 99 } } })
