import * as api from '@/features/kit/notices/api'
import { forMembers, refuse } from '@server/frame'
import { questionnaireDeclined } from '@server/world/counselling/questionnaires'
import { placeByIds } from '@server/world/kit/regions'
import { state } from '@server/world/state'
forMembers(api.cancelQuestionnairePrompt, (_, member) => void questionnaireDeclined().add(member.id))

forMembers(api.completeProfile, ({ province_id, city_id, area_id, birthday, sex }, member) => {
  const place = placeByIds(province_id, city_id, area_id)
  if (!place.city_id) return refuse('请选择城市')
  Object.assign(member, place, birthday && { birthday }, sex && { sex: Number(sex) })
})

/** The points in each member's unopened box. */
export const pointsGifts = state(() => new Map([[1, 20]]))

forMembers(api.openPointsGift, (_, member) => {
  const integral = pointsGifts().get(member.id)
  if (!integral) return refuse('暂无可开启的宝箱')
  pointsGifts().delete(member.id)
  member.integral += integral
  return { integral }
})
