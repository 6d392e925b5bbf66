import { ref } from 'vue'
import { isOk, quietly, reasonOf } from '@/core/answers'
import type { Answer } from '@/core/endpoints'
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
import { type GuideStatus, guideStatus, loginPositionLog } from './api'

export const goHome = () => pages.switchTab(HOME)
export const goToMiravel = () => pages.switchTab('/pages/home/index')

async function logPosition(member_id: number) {
  if (!(await mayCollectDeviceData())) return
  const address = JSON.stringify(await position())
  await loginPositionLog({ member_id, type: 1, address, version_number: device.version })
}

/** Stores the new member's record, logs messaging in and tells where the login happened. */
async function settleIn() {
  const member = await quietly(refreshMember({ loggedOut() {} }))
  if (member) void Promise.all([handleLogin(member), quietly(logPosition(member.id))])
  return member
}

/** To the first-login guide while that is unfinished, else to `whenGuided`. */
export function landByGuide(status: Answer<{ data: GuideStatus }>, whenGuided: () => unknown = goHome) {
  if (!isOk(status)) return toast(reasonOf(status))
  const { window: step, account, identity } = status.data ?? {}
  if (same(step, 2) || !pages.open('/pages/login/new_people', { account, identity })) whenGuided()
}

function callbackRoute(text?: string) {
  const { url, roomId, member_id, appointment_id, HostID, share_id } = readJson<Record<string, unknown>>(text) ?? {}
  return typeof url === 'string' ? routeText(url, { roomId, member_id, appointment_id, HostID, share_id }) : undefined
}

/** Where a sign-in page leads, by its arguments `goback` and `pages`, and a `callbackUrl`. Once it has given way, it only passes people on. */
export function useLanding({ callbackUrl, whenGuided }: { callbackUrl?: string; whenGuided?: () => unknown }) {
  const page = usePage()
  page.spanLogins()
  const forwarded = ref(false)
  const returnRoute = page.query.pages && prase(page.query.pages)
  const waiting = [returnRoute, callbackRoute(callbackUrl)].filter(Boolean)

  function forward() {
    forwarded.value = true
    if (!pages.go(waiting.shift(), { quiet: true })) goHome()
  }
  page.onShow(() => forwarded.value && forward())

  async function land(returning: boolean) {
    if (!page.isOnTop()) return
    if ((returning || same(page.query.goback, 1)) && pages.stack().length > 1) return page.close()
    if (returnRoute) return forward()
    const status = await withLoading('登录中', quietly(guideStatus()))
    if (!page.isOnTop()) return
    if (waiting.length) forward()
    else if (status) await landByGuide(status, whenGuided)
    // The member is in: without an answer the guide waits for the next login.
    else goHome()
  }

  async function arrive() {
    const keptFor = pages.stack().at(-2)?.keptFor
    await toast('登录成功', { mask: true })
    const settling = settleIn()
    // Whose token had merely run out goes back to what they were doing.
    await land(!!keptFor && same(keptFor, (await settling)?.id))
  }

  return { forwarded, arrive }
}
