/** The catalogue's records as the rows that the counsellor cards read. */
import type { CounsellorServiceRow, TeacherRow } from '@/features/counselling/counsellors/api'
import { qualificationsOf } from '@/features/counselling/counsellors/qualifications'
import { DiscountKind } from '@/features/counselling/publishing/discount'
import type { MemberStripRow } from '@/features/kit/people/api'
import {
  concernTitle,
  type Counsellor,
  counsellorById,
  hoverTypeOf,
  isDiscounted,
  memberOf,
  Mode,
  type Offer,
  type Package,
  priceToday,
  type Service,
  serviceTypeOf,
} from './counsellors'
import { courses } from '../courses/courses'
import { isFollowing } from '../account/follows'
import { isListening } from './openSettings'
import type { Member } from '../account/members'
import { ratingsOf, reviewRow, scoreOf } from './ratings'

export const tagsOf = ({ concernIds }: Counsellor | Service) => concernIds.map(id => ({ id, tag_name: concernTitle(id) }))

function reviewOf({ id }: Counsellor) {
  const [latest] = ratingsOf(id)
  return latest ? reviewRow(latest) : ''
}

export function serviceRow(offer: Service | Package): CounsellorServiceRow {
  const counsellor = counsellorById(offer.counsellorId)!
  const { id, nickname: name, head_img } = memberOf(counsellor)
  return {
    id: offer.id,
    member_id: id,
    member: {
      member_id: id,
      name,
      head_img,
      grade: counsellor.grade,
      iscoupons: Number(counsellor.givesCoupons),
      avgscore: scoreOf(id).toFixed(2),
      sale_time: `${counsellor.hoursServed}小时`,
    },
    title: offer.title,
    price: priceToday(offer),
    price_new: priceToday(offer),
    is_type: 'sessions' in offer ? 2 : 1,
    tag_arr: tagsOf(counsellor),
    help_count: counsellor.peopleHelped,
    yellowVip: Number(counsellor.yellowV),
    ping: counsellor.yellowV ? reviewOf(counsellor) : '',
  }
}

/** `typech`; empty outside the discount zone. */
export function discountLabel(offer: Offer) {
  const { kind, scale } = offer.discount
  if (!isDiscounted(offer)) return ''
  if (kind === DiscountKind.amount) return `立减${(offer.price - scale) / 100}元`
  return kind === DiscountKind.rate ? `${scale / 10}折特惠` : '公益'
}

/** Where it is held, as far as anybody may know: the street and the number are for whoever has paid. */
const districtOf = ({ studio }: Service) => studio && `${studio.city}${studio.area}`

/** A service or a package as the order cards and the checkout popup read it. */
export function offerCard(offer: Service | Package) {
  const { id, counsellorId, title, minutes, discount } = offer
  const inPerson = 'mode' in offer && offer.mode === Mode.inPerson
  const card = {
    id,
    member_id: counsellorId,
    title,
    price: priceToday(offer),
    typech: discountLabel(offer),
    hover_type: hoverTypeOf(offer),
    is_coupon: isDiscounted(offer) ? discount.kind : DiscountKind.none,
    iscoupons: counsellorById(counsellorId)?.givesCoupons ? 1 : 2,
    is_open_now: isListening(counsellorId) && !inPerson ? 1 : 2,
  }
  return 'sessions' in offer
    ? { ...card, type_id: 6, ready_second: minutes * offer.sessions, tagarr: tagsOf(counsellorById(counsellorId)!) }
    : {
        ...card,
        type_id: 5,
        ready_second: minutes,
        tagarr: tagsOf(offer),
        type: serviceTypeOf(offer),
        address: districtOf(offer),
      }
}

export function teacherRow(counsellor: Counsellor, viewer?: Member): TeacherRow {
  const { id, nickname: name, head_img, verify_types } = memberOf(counsellor)
  return {
    id,
    name,
    head_img,
    grade: counsellor.grade,
    is_attention: Number(isFollowing(viewer?.id, id)),
    verify_types_list: qualificationsOf(verify_types).map(name => ({ name })),
    project_list: courses()
      .flatMap(({ teacherId, title }) => (teacherId === id ? [`《${title}》`] : []))
      .join(''),
  }
}

export function stripRow({ id, head_img, nickname }: Member, viewer?: Member): MemberStripRow {
  const counsellor = counsellorById(id)
  const followed = isFollowing(viewer?.id, id) ? 1 : 2
  return {
    id,
    member_id: id,
    head_img,
    nickname,
    name: nickname,
    is_att: followed,
    is_attention: followed,
    tag_arr: counsellor ? tagsOf(counsellor) : [],
  }
}
