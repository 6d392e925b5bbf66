import * as api from '@/features/kit/notices/api'
import { forMembers, refuse } from '@server/frame'
import { questionnaireDeclined } from '@server/world/counselling/questionnaires'
import { placeByIds } from '@server/world/kit/regions'
import { movePoints } from '@server/world/points/ledger'
import { pointsGifts } from '@server/world/points/tasks'

forMembers(api.cancelQuestionnairePrompt, (_, member) => void questionnaireDeclined().add(member.id))

forMembers(api.completeProfile, ({ province_id, city_id, area_id, birthday, sex }, member) => {
  const place = placeByIds(province_id, city_id, area_id)
  if (!place.city_id) return refuse('请选择城市')
  Object.assign(member, place, birthday && { birthday }, sex && { sex: Number(sex) })
})

forMembers(api.openPointsGift, (_, member) => {
  const integral = pointsGifts().get(member.id)
  if (!integral) return refuse('暂无可开启的宝箱')
  pointsGifts().delete(member.id)
  movePoints(member, integral, '开启宝箱')
  return { integral }
})
