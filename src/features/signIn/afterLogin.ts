import { ref } from 'vue'
import { isOk, quietly, reasonOf } from '@/core/answers'
import { refreshMember } from '@/core/memberRecord'
import { handleLogin } from '@/core/messaging'
import { mayCollectDeviceData } from '@/core/reports'
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { toast, withLoading } from '@/platform/feedback'
import { position } from '@/platform/location'
import { pages, usePage } from '@/platform/pages'
import { HOME } from '@/platform/pageTable'
import { prase, readJson, routeText } from '@/platform/routes'
import { guideStatus, loginPositionLog } from './api'

export const goHome = () => pages.switchTab(HOME)

async function logPosition(member_id: number) {
  if (!(await mayCollectDeviceData())) return
  const address = JSON.stringify(await position())
  await loginPositionLog({ member_id, type: 1, address, version_number: device.version })
}

/** Stores the new member's record, logs messaging in and tells where the login happened. No landing waits for it. */
export async function settleIn() {
  const member = await quietly(refreshMember({ loggedOut() {} }))
  if (member) await Promise.all([handleLogin(member), quietly(logPosition(member.id))])
}

/** To the first-login guide while that is unfinished, else to `whenGuided`. */
export async function landByGuide(whenGuided: () => unknown = goHome) {
  const status = await withLoading('登录中', guideStatus())
  if (!isOk(status)) return toast(reasonOf(status))
  const { window: step, account, identity } = status.data ?? {}
  if (same(step, 2) || !pages.open('/pages/login/new_people', { account, identity })) whenGuided()
}

function callbackRoute(text?: string) {
  const { url, roomId, member_id, appointment_id, HostID, share_id } = readJson<Record<string, unknown>>(text) ?? {}
  return typeof url === 'string' ? routeText(url, { roomId, member_id, appointment_id, HostID, share_id }) : undefined
}

/** Where a sign-in page leads, by its arguments `goback`, `pages` and `callbackUrl`. Once it has given way, it only passes people on. */
export function useLanding(whenGuided?: () => unknown) {
  const page = usePage()
  const forwarded = ref(false)
  const waiting = [page.query.pages && prase(page.query.pages), callbackRoute(page.query.callbackUrl)].filter(Boolean)

  function forward() {
    forwarded.value = true
    if (!pages.go(waiting.shift())) goHome()
  }
  page.onShow(() => forwarded.value && forward())

  async function land() {
    if (!page.isOnTop()) return
    if (same(page.query.goback, 1) && pages.stack().length > 1) page.close()
    else if (waiting.length) forward()
    else await landByGuide(whenGuided)
  }

  return { forwarded, land }
}
