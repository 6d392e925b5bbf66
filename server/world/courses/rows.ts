/** The catalogue's records as the rows of the course lists. */
import { projectType } from '@/core/text'
import type { CourseListItem, Promotion } from '@/features/courses/cards/api'
import { video } from '../../samples/addresses'
import { memberById, type Member } from '../account/members'
import { type Advert, advertFor } from '../promotion/adverts'
import { type Course, discountOf, priceOf } from './courses'
import { cartOf, owns } from './studies'

export function courseRow(course: Course, viewer?: Member): CourseListItem {
  const teacher = memberById(course.teacherId)!
  return {
    id: course.id,
    project_type: course.kind,
    type_name: projectType(course.kind),
    title: course.title,
    cover_thumb: course.picture,
    txt: course.tags.map(name => ({ name })),
    price: priceOf(course),
    sale_num: course.sold,
    browse: course.views,
    head_img: teacher.head_img,
    name: teacher.nickname,
    tuiguang: advertFor(course)?.id ?? 0,
    is_buy: Number(owns(viewer?.id, course.id)),
    is_vip: Number(course.price > 0),
    is_cat: Number(!!viewer && cartOf(viewer.id).has(course.id)),
  }
}

/** What it costs now, and before its discount. */
export function zonePrices(course: Course) {
  const discount = discountOf(course)
  const typech = !discount ? '' : discount.kind === 3 ? `${discount.scale / 10}折` : '特价'
  return {
    is_coupon: discount?.kind ?? 1,
    price_now: priceOf(course),
    price_yuan: course.price,
    typech,
    endtime: discount?.ends ?? 0,
  }
}

export function promotionRow({ id, course, info, picture }: Pick<Advert, 'id' | 'course' | 'info' | 'picture'>): Promotion {
  const { project_type, head_img, name } = courseRow(course)
  return {
    tuiguang: id,
    project_id: course.id,
    project_type,
    member_id: course.teacherId,
    head_img,
    nickname: name,
    advert_info: info,
    advert_img: picture,
    advert_video: video(course.id),
    muted: 1,
  }
}
