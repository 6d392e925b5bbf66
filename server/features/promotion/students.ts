import { students } from '@/features/promotion/referrals/api'
import { forMembers, paged } from '@server/frame'
import { examples } from '@server/routeList'
import { phoneOf } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { NEIGHBOUR_IDS } from '@server/world/account/townsfolk'
import { courseById } from '@server/world/courses/courses'
import { studies } from '@server/world/courses/studies'
import { referrerOf } from '@server/world/promotion/referrals'
import { state } from '@server/world/state'

/** Who learned with each teacher before the studies that are kept, the newest first. */
const earlier = state(
  () =>
    new Map([
      [2, NEIGHBOUR_IDS.slice(0, 4)],
      [3, NEIGHBOUR_IDS],
    ]),
)

const [DIRECT, THROUGH_A_STUDENT] = [1, 2]

forMembers(students, (fields, teacher) => {
  const now = studies().flatMap(({ member, course }) => (courseById(course)?.teacherId === teacher.id ? member : []))
  const ids = new Set([...now, ...(earlier().get(teacher.id) ?? [])])
  const rows = [...ids].map(member_id => {
    const member = memberById(member_id)!
    const { head_img, nickname, name } = member
    const recom_is = ids.has(referrerOf(member)?.id ?? 0) ? THROUGH_A_STUDENT : DIRECT
    return { member_id, head_img, nickname, name, mobile: phoneOf(member), recom_is }
  })
  return paged(rows, fields)
})

examples({ '/pages/min/user/user': { as: '13800000003' } })
