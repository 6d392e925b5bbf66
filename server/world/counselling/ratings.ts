/** What clients have said of a counsellor after an order. */
import { formatTime } from '@/core/time'
import type { Review } from '@/features/counselling/profile/api'
import { allPackages, allServices, packageById, serviceById } from './counsellors'
import { allCourses, courseById } from '../courses/courses'
import { isShown } from '../account/blocks'
import { type Member, memberById } from '../account/members'
import { cycle, daysAgo, nextId, state } from '../state'
import { COUNSELLOR_IDS, NEIGHBOUR_IDS } from '../account/townsfolk'

const KINDS = {
  1: { name: '咨询', find: serviceById },
  2: { name: '套餐', find: packageById },
  3: { name: '课程', find: courseById },
  // What a client has confided isn't shown beside their words.
  4: { name: '倾诉', find: () => undefined },
}

export interface Rating {
  id: number
  counsellorId: number
  /** Who wrote it. */
  memberId: number
  /** 1 a service, 2 a package, 3 a course, 4 a need */
  kind: keyof typeof KINDS
  itemId: number
  /** 0 where the order is no longer known. */
  orderId: number
  /** Each 1 to 5 stars. */
  attitude: number
  ability: number
  degree: number
  /** The first is the evaluation, every later one a follow-up. */
  texts: string[]
  /** Unix seconds. */
  at: number
  hidden: boolean
  pinned: boolean
}

const TEXTS = [
  '第一次觉得有人真的听懂了我，聊完心里松了很多。',
  '老师很温和，不评判，给的小练习也很实用。',
  '困扰了半年的事，终于理出了头绪，谢谢您。',
  '那天晚上睡了很久以来最踏实的一觉。',
  '一开始不知道从哪里说起，老师一直很耐心地等我。原来这些感受都是可以被理解的，下周还想继续聊。',
  '没有讲大道理，而是陪我一点点把事情看清楚。',
  '和家人的关系缓和了不少，会继续约。',
  '很准时，也很专业，一个小时过得很快。',
  '哭了一场，但是是轻松的那种。',
  '学会了在情绪上来的时候先停一停，这对我很重要。',
  '节奏很舒服，不会被追着问。',
]

function seedsOf(counsellorId: number, index: number) {
  const items = [
    ...allServices().flatMap(offer => (offer.counsellorId === counsellorId ? [[1, offer.id] as const] : [])),
    ...allPackages().flatMap(offer => (offer.counsellorId === counsellorId ? [[2, offer.id] as const] : [])),
    ...allCourses().flatMap(course => (course.teacherId === counsellorId ? [[3, course.id] as const] : [])),
  ]
  return Array.from({ length: 13 - (index % 7) }, (_, place): Rating => {
    const [kind, itemId] = cycle(items, place)
    const stars = (every: number) => ((place + index) % every === every - 1 ? 4 : 5)
    return {
      id: index * 20 + place + 1,
      counsellorId,
      memberId: cycle(NEIGHBOUR_IDS, index + place),
      kind,
      itemId,
      orderId: 0,
      attitude: stars(11),
      ability: stars(5 + (index % 4)),
      degree: stars(3 + (index % 5)),
      texts: [cycle(TEXTS, index + place)],
      at: daysAgo(1 + (index % 9) + place * 4.3),
      hidden: false,
      pinned: false,
    }
  })
}

/** The newest first. */
export const ratings = state(() => COUNSELLOR_IDS.flatMap(seedsOf))

export function addRating(given: Omit<Rating, 'id' | 'at' | 'hidden' | 'pinned'>) {
  const rating: Rating = { ...given, id: nextId(), at: daysAgo(0), hidden: false, pinned: false }
  ratings().unshift(rating)
  return rating
}

export const ratingOfOrder = (orderId: number) => ratings().find(rating => rating.orderId === orderId)

const openRatingsOf = (id: number) => ratings().filter(({ counsellorId, hidden }) => counsellorId === id && !hidden)

/** The pinned ones first. Only the counsellor sees them all, the hidden ones too. */
export const ratingsOf = (counsellorId: number, viewer?: Member) =>
  (viewer?.id === counsellorId
    ? ratings().filter(rating => rating.counsellorId === counsellorId)
    : openRatingsOf(counsellorId).filter(({ memberId }) => isShown(memberId))
  ).sort((a, b) => Number(b.pinned) - Number(a.pinned))

/** Out of 5, the same for everybody; 0 without any. */
export function scoreOf(counsellorId: number) {
  const stars = openRatingsOf(counsellorId).flatMap(({ attitude, ability, degree }) => [attitude, ability, degree])
  return stars.length && stars.reduce((sum, one) => sum + one) / stars.length
}

export function reviewRow({ id, memberId, kind, itemId, texts, at, hidden, pinned }: Rating): Review {
  const { head_img, nickname } = memberById(memberId) ?? {}
  const item = KINDS[kind].find(itemId)
  return {
    id,
    head_img,
    nickname,
    addtime: formatTime(at),
    status: hidden ? '2' : '1',
    top: pinned ? '1' : '0',
    evaluate: texts.filter(Boolean).join('\n'),
    title: item?.title ?? '',
    to_head_img: item?.picture,
    type_name: KINDS[kind].name,
    type: String(kind),
    item_id: itemId,
  }
}
