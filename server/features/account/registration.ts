import * as api from '@/features/account/registration/api'
import { answer } from '@server/frame'
import { examples } from '@server/routeList'
import { enrol, numberRefusal, signedIn } from '@server/world/account/logins'
import { wasHereBefore } from '@server/world/account/persons'
import { countInvitee } from '@server/world/courses/studies'
import { countInvitation } from '@server/world/points/invitations'
import { creditTo } from '@server/world/promotion/referrals'
import { cycle, nextId } from '@server/world/state'

examples({ '/pages/login/register': { query: { from_member_id: 2 }, visitors: true } })

const MOODS = ['安静的', '晒太阳的', '爱散步的', '听雨的', '慢热的', '看星星的', '早起的']
const BEINGS = ['小鹿', '海豚', '蒲公英', '云朵', '橘猫', '向日葵', '萤火虫', '松鼠', '山茶', '白鲸', '青苔']

answer(api.randomNickname, () => {
  const draw = nextId()
  return { response_data: cycle(MOODS, draw) + cycle(BEINGS, draw) }
})

answer(api.register, ({ mobile, code, nickname, phonecode, from_member_id, project_id, integral_tj_id, integral_id }) => {
  const refusal = numberRefusal(mobile, code)
  if (refusal) return refusal
  const newcomer = enrol({ mobile, phonecode, ...(nickname.trim() && { nickname }) })
  // Some links to an activity name their sharer only in `integral_tj_id`.
  creditTo(from_member_id || integral_tj_id, newcomer)
  if (wasHereBefore(newcomer)) return signedIn(newcomer)
  countInvitee(project_id, from_member_id, newcomer.id)
  countInvitation(integral_id, integral_tj_id, newcomer)
  return signedIn(newcomer)
})
