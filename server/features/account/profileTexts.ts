import * as api from '@/features/account/profileTexts/api'
import { readJson } from '@/platform/routes'
import { forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { counsellorById } from '@server/world/counselling/counsellors'
import { CLIENT_GROUPS, textsOf, textsToMend } from '@server/world/counselling/profileTexts'

const COUNSELLORS_ONLY = refuse('请先认证咨询师')

forMembers(api.profileTexts, (_, { id }) => {
  const counsellor = counsellorById(id)
  if (!counsellor) return COUNSELLORS_ONLY
  const { parts, process, welcome, groupIds } = textsOf(counsellor)
  return {
    response_data: {
      t_content: counsellor.introduction,
      t_content_json: readJson<api.IntroductionParts>(parts),
      course: process,
      hyyu: welcome,
      goodgroup: groupIds.join(),
      goodgroupList: CLIENT_GROUPS.map(group => ({
        id: group.id,
        title: group.title,
        true: Number(groupIds.includes(group.id)),
      })),
    },
  }
})

forMembers(api.saveProfileTexts, ({ t_content, t_content_json, course, goodgroup, hyyu }, { id }) => {
  const counsellor = counsellorById(id)
  if (!counsellor) return COUNSELLORS_ONLY
  const groupIds = CLIENT_GROUPS.flatMap(group => (goodgroup.split(',').includes(String(group.id)) ? group.id : []))
  if (!t_content.trim() || !groupIds.length) return refuse('请填写完整信息')
  counsellor.introduction = t_content
  Object.assign(textsOf(counsellor), { parts: t_content_json, process: course, welcome: hyyu, groupIds })
  textsToMend().delete(id)
})

forMembers(api.saveWelcome, ({ hyyu }, { id }) => {
  const counsellor = counsellorById(id)
  if (!counsellor) return COUNSELLORS_ONLY
  textsOf(counsellor).welcome = hyyu
})

const as = '13800000002'
examples({ '/pages/min/authentication/jianjie': { as }, '/pages/min/authentication/hy': { as } })
