import { same } from '@/platform/basics'
import { APPROVED, decideAffiliation, REFUSED } from '@/features/counsellors/api'
import { forMembers, refuse } from '../frame'
import { daysAgo } from '../world/state'
import { affiliations, storeById } from '../world/stores'

forMembers(decideAffiliation, ({ aff_id, status }, member) => {
  const application = affiliations().find(({ id }) => same(id, aff_id))
  if (!application || storeById(application.storeId)?.ownerId !== member.id) return refuse('申请不存在')
  if (application.decided) return refuse('该申请已处理')
  if (![APPROVED, REFUSED].includes(+status)) return refuse('参数错误')
  Object.assign(application, { status: +status, decided: daysAgo(0) })
})
