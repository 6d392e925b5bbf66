import { cancelAccount } from '@/features/account/settings/api'
import { ShelfState } from '@/features/counselling/offers/api'
import { AffiliationState as State } from '@/features/stores/affiliation/api'
import { ReviewState } from '@/features/stores/directory/api'
import { forMembers } from '@server/frame'
import { leftoversOf } from '@server/world/account/leftovers'
import { accountLinks, socialAccounts } from '@server/world/account/logins'
import { type Member, memberById, members, newMember } from '@server/world/account/members'
import { allCounsellors, allPackages, allServices, readingOffers } from '@server/world/counselling/counsellors'
import { consultations, Status } from '@server/world/counselling/consultations'
import { allCourses } from '@server/world/courses/courses'
import { hasEnded, offlineCourses } from '@server/world/courses/offlineCourses'
import { liveProducts } from '@server/world/live/lives'
import { anchorOf, hasBought, pastShows } from '@server/world/live/recordings'
import { orders } from '@server/world/orders/orders'
import { supervisionGroups } from '@server/world/promotion/supervision'
import { daysAgo, drop } from '@server/world/state'
import { affiliations, decideOn, leave, standingOf } from '@server/world/stores/affiliations'
import { stores } from '@server/world/stores/stores'

/** Who is gone is found and sold nowhere. What others have bought of them stays theirs. */
function takeDown(member: Member) {
  const { id } = member
  const offers = [...allServices(), ...allPackages(), ...readingOffers()].filter(({ counsellorId }) => counsellorId === id)
  const courses = allCourses().filter(({ teacherId }) => teacherId === id)
  for (const one of [...allCounsellors().filter(one => one.id === id), ...offers, ...courses]) one.shelf = ShelfState.deleted
  for (const order of orders().values())
    if (order.status === 'unpaid' && order.kind.concerns(order, memberById(order.member)!).some(({ member }) => member === id))
      order.status = 'cancelled'
  for (const order of consultations())
    if (order.counsellorId === id && order.status === Status.unpaid) order.status = Status.cancelled

  for (const store of stores()) if (standingOf(member, store)) leave(store, member)
  const theirs = stores().filter(({ ownerId }) => ownerId === id)
  for (const { id: aff_id, status } of affiliations().filter(one => theirs.some(store => store.id === one.storeId)))
    decideOn({ aff_id: String(aff_id), status: String(status === State.affiliated ? State.ended : State.refused) }, member)
  for (const store of theirs) Object.assign(store, { review: ReviewState.refused, refusal: '店主已注销' })

  for (const course of offlineCourses()) if (course.sponsorId === id && !hasEnded(course)) course.cancelled = true
  for (const group of supervisionGroups()) if (group.organiserId === id) group.closes = Math.min(group.closes, daysAgo(0))
  drop(liveProducts(), ({ anchorId }) => anchorId === id)
  for (const show of pastShows())
    if (anchorOf(show) === id && !members().some(one => hasBought(show, one))) show.recording.hidden = true
}

// The empty record stays, since orders and comments of others still point to it.
function forget(member: Member) {
  const { id, logins } = member
  const empty = { head_img: '', mobile: '', passwordDigest: '', pinDigest: '', logins: logins + 1, gone: true }
  Object.assign(member, newMember(id, '已注销用户', empty))
  for (const [account, owner] of socialAccounts()) if (owner === id) socialAccounts().delete(account)
  for (const [link, pair] of accountLinks()) if (pair.includes(id)) accountLinks().delete(link)
}

forMembers(cancelAccount, (_, member) => {
  const lists = leftoversOf(member)
  if (lists.length) return { error_code: 1, error_msg: '账号内还有未处理的内容，暂时不能注销', response_data: { lists } }
  takeDown(member)
  forget(member)
})
