import {
  type CounsellorProfile,
  counsellorProfile,
  memberWorks,
  Pattern,
  type TaughtCourse,
  WorksMenu,
} from '@/features/counselling/counsellors/api'
import {
  appointmentStatus,
  profileVisit,
  qualityCounsellors,
  type QualityPage,
  reviewList,
  ReviewSwitch,
  switchReview,
} from '@/features/counselling/profile/api'
import { GoodsType } from '@/features/live/commerce/api'
import { same } from '@/platform/basics'
import { readJson } from '@/platform/routes'
import { answer, forMembers, notLoggedIn, paged, refuse } from '@server/frame'
import { refreshScreensOf } from '@server/messaging/pushes'
import { examples } from '@server/routeList'
import { isHidden } from '@server/world/account/blocks'
import { favouritesOf } from '@server/world/account/favourites'
import { fansOf, followedBy, isFollowing } from '@server/world/account/follows'
import { type Member, memberById } from '@server/world/account/members'
import { recordVisit } from '@server/world/account/visits'
import { cover, icon } from '@server/samples/addresses'
import { isTalking } from '@server/world/calls/meetings'
import { articles } from '@server/world/content/articles'
import { creatorMenu } from '@server/world/content/creatorMenu'
import { articleRow } from '@server/world/content/rows'
import { offerCard, tagsOf } from '@server/world/counselling/counsellorRows'
import { type Counsellor, counsellorById, counsellors, Mode, packagesOf, servicesOf } from '@server/world/counselling/counsellors'
import { openSettingsOf } from '@server/world/counselling/openSettings'
import { expertiseOf, groupsOf, textsOf } from '@server/world/counselling/profileTexts'
import { ratings, ratingsOf, reviewRow, scoreOf } from '@server/world/counselling/ratings'
import { type Course, courses, priceOf } from '@server/world/courses/courses'
import { goodsRow } from '@server/world/live/goodsRows'
import { appointmentsOf, bookingOf, isOpenTo } from '@server/world/live/appointments'
import { type Room, roomByNumber, roomOf } from '@server/world/live/lives'
import { shopOf, ties } from '@server/world/stores/shops'

examples({
  '/pages/CreatorCenter/CreatorCenter': { as: '13800000002' },
  '/pages/new_counsel/consult/consult_details': { query: { member_id: 2, tab_index: 3 }, visitors: true },
  '/pages/min/newPage/newpages': { query: { title: '理事会成员', certificate_id: 999 }, visitors: true },
})

const MENU = [
  { menu_id: WorksMenu.posts, menu_name: '动态', is_open: 1 },
  { menu_id: WorksMenu.offers, menu_name: '咨询', is_open: 1 },
  { menu_id: WorksMenu.courses, menu_name: '课程', is_open: 1 },
]

function practiceOf(counsellor: Counsellor, member: Member): CounsellorProfile {
  const { id, grade, hoursServed } = counsellor
  const tag_arr = tagsOf(counsellor)
  return {
    pattern: Pattern.counsellor,
    menu: MENU,
    name: member.nickname,
    t_content: [counsellor.introduction, textsOf(counsellor).process].filter(Boolean).join('\n'),
    course: expertiseOf(counsellor) ?? tag_arr.map(tag => tag.tag_name).join('、'),
    goodgroupinfo: groupsOf(counsellor).map(({ title }) => title),
    tag_arr,
    grade,
    grade_price: grade * 4,
    yellow: Number(counsellor.yellowV),
    ajia: counsellor.bigV ? 'A+' : '',
    help_count: counsellor.peopleHelped,
    sale_time: `${hoursServed}小时`,
    sale_time1: { num: hoursServed, txt: '服务小时' },
    is_free: isTalking(String(id)) ? 2 : 1,
    isauto: openSettingsOf(id).isauto,
  }
}

answer(counsellorProfile, ({ member_id }, viewer) => {
  const member = member_id ? memberById(member_id) : viewer
  if (!member || member.gone) return member_id ? refuse('用户不存在') : notLoggedIn('main')
  const { id, nickname, head_img, sign, verify_types, is_sale } = member
  // Across a block the profile shows only the name and the picture.
  if (isHidden(id)) return { data: { member_id: id, nickname, head_img, pattern: Pattern.member, isme: 2, is_follow: 0 } }
  const counsellor = counsellorById(id)
  const room = roomOf(id)
  return {
    data: {
      member_id: id,
      nickname,
      head_img,
      sign,
      verify_types: verify_types.map(String),
      is_sale,
      pattern: Pattern.member,
      sale_time: '-',
      avgscore: scoreOf(id).toFixed(2),
      isme: member === viewer ? 1 : 2,
      is_follow: member === viewer ? 0 : isFollowing(viewer?.id, id) ? 1 : 2,
      fensi: fansOf(id).length,
      attention: followedBy(id).length,
      collection: favouritesOf(id).length,
      roomnumber: room?.number ?? '',
      ...nextShowOf(room, viewer),
      is_live: room?.show ? '/static/counsellors/live.svg' : '',
      shopinfo: shopOf(id) ? { shop_name: shopOf(id)!.name } : '',
      bangshop: Number(ties().some(tie => tie.memberId === id)),
      ...(counsellor && practiceOf(counsellor, member)),
      ...(!member_id && {
        menu: creatorMenu(!!counsellor),
        bgimage: cover(73),
        sex: member.sex ? icon(member.sex === 1 ? 'male' : 'female') : '',
      }),
    } satisfies CounsellorProfile,
  }
})

answer(profileVisit, ({ member_id }, viewer) => {
  const member = memberById(member_id)
  if (member && member !== viewer) recordVisit(viewer, 'profile', member.id)
})

/** 0 there is none, 1 booked, 2 not booked. */
function nextShowOf(room: Room | undefined, viewer: Member | undefined) {
  const next = room && appointmentsOf(room, '1').find(one => isOpenTo(viewer, room, one))
  const booking = next && bookingOf(next, viewer)
  return booking ? { appointment: 1, log_id: booking.id, calendar_id_yh: booking.calendarId } : { appointment: next ? 2 : 0 }
}

answer(appointmentStatus, ({ roomnumber }, viewer) => {
  const room = roomByNumber(roomnumber)
  if (!room) return refuse('直播间不存在')
  const { appointment, ...isyy } = nextShowOf(room, viewer)
  return {
    type: appointment ? 2 : 1,
    is_appointment: Number(appointment === 1),
    isyy,
    data: { nickname: memberById(room.anchorId)!.nickname },
  }
})

const courseCover = (course: Course): TaughtCourse => ({
  id: course.id,
  project_type: course.kind,
  title: course.title,
  price: priceOf(course),
  images: [course.picture],
  tagarr: course.tags.slice(0, 1).map(tag_name => ({ tag_name })),
})

const onlineServicesOf = (id: number) => servicesOf(id).filter(({ mode }) => mode !== Mode.inPerson)

const WORKS: Record<string, (memberId: number, viewer?: Member) => object[]> = {
  [WorksMenu.posts]: (id, viewer) => articles().flatMap(one => (one.authorId === id ? articleRow(one, viewer) : [])),
  [WorksMenu.courses]: id => courses().flatMap(course => (course.teacherId === id ? courseCover(course) : [])),
  [WorksMenu.offers]: id => [...onlineServicesOf(id), ...packagesOf(id)].map(offerCard),
}

answer(memberWorks, (fields, viewer) => {
  if (fields.item_id) {
    const [id, type] = fields.item_id.split('_')
    const row = goodsRow({ type: type === GoodsType.package ? type : GoodsType.consultation, id: Number(id) })
    return paged(row ? [row] : [], {})
  }
  const member = fields.member_id ? memberById(fields.member_id) : viewer
  if (!member) return refuse('用户不存在')
  // A room asks for the caller's own offers, and names each by its `id` and `type`. It orders online, and books no slot.
  if (!fields.member_id && same(fields.type_id, WorksMenu.offers)) {
    const data = [onlineServicesOf(member.id), packagesOf(member.id)].flatMap((offers, kind) =>
      offers.map(offer => ({ ...offerCard(offer), type: kind + 1 })),
    )
    return { data, count: data.length }
  }
  return paged(Object.hasOwn(WORKS, fields.type_id) ? WORKS[fields.type_id]!(member.id, viewer) : [], fields)
})

answer(reviewList, (fields, viewer) => paged(ratingsOf(Number(fields.member_id), viewer).map(reviewRow), fields))

forMembers(switchReview, ({ id, type, operate }, member) => {
  const rating = ratings().find(one => same(one.id, id) && one.counsellorId === member.id)
  if (!rating) return refuse('评价不存在')
  if (type === ReviewSwitch.hide) rating.hidden = operate === '2'
  else rating.pinned = operate === '1'
  refreshScreensOf(rating.memberId)
  return { avgscore: scoreOf(member.id).toFixed(2) }
})

answer(qualityCounsellors, fields => {
  const { page, num } = readJson<QualityPage>(fields.page) ?? {}
  const best = counsellors().flatMap(({ id, bigV }) => {
    const { nickname, head_img } = memberById(id) ?? {}
    return bigV ? { member_id: id, nickname, head_img } : []
  })
  return { response_data: { list: paged(best, { page: String(page), limit: String(num) }).data } }
})
