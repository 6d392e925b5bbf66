import { formatTime } from '@/core/time'
import { Collectable, favouriteSwitch, restFavouriteSwitch } from '@/features/kit/favourites/api'
import { FavouriteKind as Kind, favourites } from '@/features/mine/lists/api'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { favouritesOf, switchFavourite } from '@server/world/account/favourites'
import { type Member, memberById } from '@server/world/account/members'
import { articleById, caseFor, works } from '@server/world/content/articles'
import { articleRow, caseRow } from '@server/world/content/rows'
import { type Offer, packageById, priceToday, serviceById } from '@server/world/counselling/counsellors'
import { ifSellerShown } from '@server/world/counselling/shelf'
import { courseById } from '@server/world/courses/courses'
import { courseRow } from '@server/world/courses/rows'

const offerFields = (offer: Offer | undefined) =>
  offer && { title: offer.title, price: priceToday(offer), nickname: memberById(offer.counsellorId)?.nickname }

/** Each gives nothing for what has been withdrawn. */
const fieldsByKind: Record<number, (id: number, viewer: Member) => object | undefined> = {
  [Kind.service]: id => offerFields(ifSellerShown(serviceById(id))),
  [Kind.package]: id => offerFields(ifSellerShown(packageById(id))),
  [Kind.post](id, viewer) {
    const article = articleById(id)
    return article && { ...articleRow(article, viewer), created_time: formatTime(article.published) }
  },
  [Kind.course](id) {
    const course = ifSellerShown(courseById(id))
    return course && { ...courseRow(course), thumb_type: 1, thumb1: course.picture }
  },
  [Kind.video](id) {
    const work = works().find(one => one.id === id)
    if (!work) return
    const { id: member_id, head_img, nickname } = memberById(work.authorId)!
    return {
      title: work.title,
      thumb2: work.picture,
      zan: work.likes,
      member_id,
      member_head_img: head_img,
      member_nickname: nickname,
    }
  },
  [Kind.case](id, viewer) {
    const kept = caseFor(viewer, id)
    if (!kept) return
    const { member, case_title, tagsarr, addtime, case_img } = caseRow(kept)
    return { member, case_title, tagsarr, adtime: addtime, thumb1: case_img }
  },
}

forMembers(favourites, (fields, member) => {
  const asked = Number(fields.type)
  const rows = favouritesOf(member.id).flatMap(({ kind, id }) => {
    const own = (asked === Kind.all || asked === kind) && fieldsByKind[kind]!(id, member)
    return own ? [{ ...own, id, type_id: kind }] : []
  })
  return paged(rows, fields)
})

const COLLECTED: Record<string, number> = {
  [Collectable.service]: Kind.service,
  [Collectable.course]: Kind.course,
  [Collectable.package]: Kind.package,
}

function collect(member: Member, kind: number | undefined, id: number) {
  if (!kind || !fieldsByKind[kind]!(id, member)) return refuse('收藏的内容不存在')
  switchFavourite(member.id, { kind, id })
}

forMembers(favouriteSwitch, ({ type, id }, member) => collect(member, COLLECTED[type], Number(id)))
forMembers(restFavouriteSwitch, ({ object_id }, member) => collect(member, Kind.service, Number(object_id)))

examples({ '/pages/min/my/enshrine': { as: '13800000002' } })
