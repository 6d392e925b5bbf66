import { students } from '@/features/promotion/referrals/api'
import { forMembers, paged } from '@server/frame'
import { examples } from '@server/routeList'
import { memberById } from '@server/world/account/members'
import { NEIGHBOUR_IDS } from '@server/world/account/townsfolk'
import { state } from '@server/world/state'

/** Who joined through each teacher's course activities, the newest first. */
const recruits = state(
  () =>
    new Map([
      [2, NEIGHBOUR_IDS.slice(0, 4)],
      [3, [1, ...NEIGHBOUR_IDS]],
    ]),
)

forMembers(students, (fields, member) => {
  const rows = (recruits().get(member.id) ?? []).map((member_id, index) => {
    const { head_img, nickname, name, mobile } = memberById(member_id)!
    return { member_id, head_img, nickname, name, mobile, recom_is: index % 3 === 2 ? 2 : 1 }
  })
  return paged(rows, fields)
})

examples({ '/pages/min/user/user': { as: '13800000003' } })
