/** The catalogue's records as the rows that the counsellor cards read. */
import { formatTime } from '@/core/time'
import type { CounsellorServiceRow, MemberStripRow, TeacherRow } from '@/features/counselling/counsellors/api'
import { QUALIFICATIONS } from '@/features/counselling/counsellors/qualifications'
import { concernTitle, type Counsellor, counsellorById, memberOf, type Package, type Service } from './counsellors'
import { courses } from './courses'
import { isFollowing } from './follows'
import { type Member, memberById } from './members'

export const tagsOf = ({ concernIds }: Counsellor) => concernIds.map(id => ({ id, tag_name: concernTitle(id) }))

function reviewOf({ latestReview: { memberId, text, time } }: Counsellor) {
  const { head_img, nickname } = memberById(memberId) ?? {}
  return { head_img, nickname, addtime: formatTime(time), evaluate: text }
}

export function serviceRow(offer: Service | Package): CounsellorServiceRow {
  const counsellor = counsellorById(offer.counsellorId)!
  const { id, name, head_img } = memberOf(counsellor)
  return {
    id: offer.id,
    member_id: id,
    member: {
      member_id: id,
      name,
      head_img,
      grade: counsellor.grade,
      iscoupons: Number(counsellor.givesCoupons),
      avgscore: counsellor.rating.toFixed(2),
      sale_time: `${counsellor.hoursServed}小时`,
    },
    title: offer.title,
    price: offer.price,
    price_new: offer.price,
    is_type: 'sessions' in offer ? 2 : 1,
    tag_arr: tagsOf(counsellor),
    help_count: counsellor.peopleHelped,
    yellowVip: Number(counsellor.yellowV),
    ping: counsellor.yellowV ? reviewOf(counsellor) : '',
  }
}

export function teacherRow(counsellor: Counsellor, viewer?: Member): TeacherRow {
  const { id, name, head_img, verify_types } = memberOf(counsellor)
  return {
    id,
    name,
    head_img,
    grade: counsellor.grade,
    is_attention: Number(isFollowing(viewer?.id, id)),
    verify_types_list: verify_types.map(code => ({ name: QUALIFICATIONS[code] ?? '' })),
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
