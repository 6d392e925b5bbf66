import * as api from '@/features/kit/sharing/api'
import { md5 } from '@/platform/md5'
import { answerDirect, forMembers, refuse } from '@server/frame'
import { type Deed, earn } from '@server/world/points/tasks'
import { daysAgo, nextId } from '@server/world/state'

const SHARES: Partial<Record<string, Deed>> = { 1: 'share article', 2: 'share live', 3: 'share test' }

// Each kind of share earns its points once a day.
forMembers(api.shareTaskPoints, ({ type }, member) => {
  const share = SHARES[type]
  if (!share) return refuse('任务不存在')
  const integral = earn(member, share)
  return integral || type === '3' ? { integral } : refuse('今日分享任务已完成')
})

answerDirect('rest', api.SIGNATURE_PATH, () => {
  const [timestamp, nonceStr] = [daysAgo(0), String(nextId())]
  return { data: { appId: 'local', timestamp, nonceStr, signature: md5(`${nonceStr}${timestamp}`) } }
})
