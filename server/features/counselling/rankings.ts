import { memberRanking, Period, StoreRanking, storeRanking } from '@/features/counselling/counsellors/api'
import { StoreType } from '@/features/stores/directory/api'
import { same } from '@/platform/basics'
import { answer, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { tagsOf } from '@server/world/counselling/counsellorRows'
import { type Counsellor, counsellors, memberOf } from '@server/world/counselling/counsellors'
import { scoreOf } from '@server/world/counselling/ratings'
import { publicStores, type Store } from '@server/world/stores/stores'

const highestFirst = <Row>(rows: Row[], score: (row: Row) => number) => [...rows].sort((a, b) => score(b) - score(a))

answer(storeRanking, ({ type, ...paging }) => {
  const score = (store: Store) => (same(type, StoreRanking.bestLiked) ? store.rating : store.peopleServed)
  const centres = publicStores().filter(({ kind }) => kind === StoreType.hypnosisCentre)
  const { data } = paged(highestFirst(centres, score), paging)
  return {
    response_data: data.map(({ id, name, picture, code, peopleServed }) => ({
      id,
      name,
      thumb: picture,
      store_code: code,
      count: peopleServed,
    })),
  }
})

/** The seeded counsellors have no past week by week, so each period ranks by another of their figures. */
const SCORES = new Map<number, (counsellor: Counsellor) => number>([
  [Period.week, ({ id }) => scoreOf(id)],
  [Period.month, ({ peopleHelped }) => peopleHelped],
  [Period.quarter, ({ hoursServed }) => hoursServed],
])

answer(memberRanking, ({ type, ...paging }) => {
  const score = SCORES.get(Number(type))
  if (!score) return refuse('榜单不存在')
  const { data } = paged(highestFirst(counsellors(), score), paging)
  return {
    response_data: data.map(counsellor => {
      const { id, nickname: name, head_img } = memberOf(counsellor)
      return { id, name, head_img, grade: counsellor.grade, tag_arr: tagsOf(counsellor) }
    }),
  }
})

examples({ '/pages/home/components/listeninggroup/listening': { query: { istype: 5, ind: 0 } } })
