import * as api from '@/features/kit/sharing/api'
import { md5 } from '@/platform/md5'
import { answerDirect, forMembers, refuse } from '@server/frame'
import { daysAgo, nextId, state } from '@server/world/state'

const POINTS: Record<string, number> = { 1: 5, 2: 10, 3: 5 }
const rewarded = state(() => new Set<string>())

// Each kind of share earns its points once a day.
forMembers(api.shareTaskPoints, ({ type }, member) => {
  const integral = POINTS[type]
  if (!integral) return refuse('任务不存在')
  const task = `${member.id} ${type} ${new Date().toDateString()}`
  if (rewarded().has(task)) return type === '3' ? { integral: 0 } : refuse('今日分享任务已完成')
  rewarded().add(task)
  member.integral += integral
  return { integral }
})

answerDirect('rest', api.SIGNATURE_PATH, () => {
  const [timestamp, nonceStr] = [daysAgo(0), String(nextId())]
  return { data: { appId: 'local', timestamp, nonceStr, signature: md5(`${nonceStr}${timestamp}`) } }
})
