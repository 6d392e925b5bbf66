import { ref } from 'vue'
import { isOk, quietly, reasonOf } from '@/core/answers'
import type { Answer } from '@/core/endpoints'
import type { UserInfo } from '@/core/member'
import { refreshMember } from '@/core/memberRecord'
import { handleLogin } from '@/core/messaging'
import { mayCollectDeviceData } from '@/core/reports'
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { toast, withLoading } from '@/platform/feedback'
import { position } from '@/platform/location'
import { pages, usePage } from '@/platform/pages'
import { HOME } from '@/platform/pageTable'
import { isRoute, prase, readJson, readRoute, routeText } from '@/platform/routes'
import { type GuideStatus, guideStatus, loginPositionLog } from './api'

export const goHome = () => pages.switchTab(HOME)
export const goToMiravel = () => pages.switchTab('/pages/home/index')

async function logPosition(member_id: number) {
  if (!(await mayCollectDeviceData())) return
  const address = JSON.stringify(await position())
  await loginPositionLog({ member_id, type: 1, address, version_number: device.version })
}

/** Stores the new member's record, and logs messaging in. */
export async function settleIn() {
  const member = await quietly(refreshMember({ loggedOut() {} }))
  void handleLogin(member)
  return member
}

/** Opens the first-login guide while that is unfinished, else runs `whenGuided`. */
export function landByGuide(
  page: Pick<ReturnType<typeof usePage>, 'whenOnTop'>,
  status: Answer<{ data: GuideStatus }>,
  whenGuided: () => unknown = goHome,
) {
  if (!isOk(status)) return toast(reasonOf(status))
  const { window: step, account, identity } = status.data ?? {}
  if (same(step, 2) || !pages.open('/pages/login/new_people', { account, identity })) whenGuided()
  // Whoever comes back from the guide has signed in already.
  else page.whenOnTop(goHome)
}

/**
 * Gives the way back to the page that asked for the sign-in, past all that the sign-in has opened over it, and on to what was to
 * be opened there. `goback` is 1, or that page's address. False where no page has asked, and where it waits for another member.
 */
export function useWayBack() {
  const open = [...pages.stack()]
  let first = open.length - 1
  // A page with a sign-in of its own outlasts logins too, but it is the page to return to.
  while (open[first - 1]?.spansLogins && !open[first - 1]?.signIn) first--
  const asker = open[first - 1]
  const keptFor = asker?.keptFor
  const { goback, pages: onward } = open[first]?.query ?? {}

  return async (record?: Promise<Pick<UserInfo, 'id'> | undefined>) => {
    // With the record, a page that was kept for this member wakes up, and for any other it starts anew.
    const awaited = keptFor && same(keptFor, (await record)?.id)
    if (!asker && isRoute(readRoute(goback ?? '').path)) {
      // A reload has closed the page that asked: it opens anew.
      goHome()
      pages.go(goback, { quiet: true })
      return true
    }
    if (!asker || !(goback || awaited)) return false
    pages.back(pages.stack().length - first)
    if (onward) pages.go(prase(onward), { quiet: true })
    return true
  }
}

function callbackRoute(text?: string) {
  const { url, roomId, member_id, appointment_id, HostID, share_id } = readJson<Record<string, unknown>>(text) ?? {}
  return typeof url === 'string' ? routeText(url, { roomId, member_id, appointment_id, HostID, share_id }) : undefined
}

interface Landing {
  callbackUrl?: string
  /** Where the first-login guide is done. */
  whenGuided?: () => unknown
  /** The guide isn't asked for. */
  unguided?: boolean
}

/** Where a sign-in page leads, by its arguments `goback` and `pages`, and a `callbackUrl`. Once it has given way, it only passes people on. */
export function useLanding({ callbackUrl, whenGuided = goHome, unguided }: Landing = {}) {
  const page = usePage()
  page.spanLogins()
  const goBack = useWayBack()
  const forwarded = ref(false)
  const returnRoute = page.query.pages && prase(page.query.pages)
  const waiting = [returnRoute, callbackRoute(callbackUrl)].filter(Boolean)

  function forward() {
    forwarded.value = true
    if (!pages.go(waiting.shift(), { quiet: true })) goHome()
  }
  page.onShow(() => forwarded.value && forward())

  async function land(record: Promise<UserInfo | undefined>) {
    if (!page.isOnTop() || (await goBack(record)) || !page.isOnTop()) return
    if (returnRoute) return forward()
    if (unguided) return whenGuided()
    const status = await withLoading('登录中', quietly(guideStatus()))
    if (!page.isOnTop()) return
    if (waiting.length) forward()
    else if (status) await landByGuide(page, status, whenGuided)
    // The member is in: without an answer the guide waits for the next login.
    else goHome()
  }

  async function arrive() {
    await toast('登录成功', { mask: true })
    const record = settleIn()
    void record.then(member => member && quietly(logPosition(member.id)))
    await land(record)
  }

  return { forwarded, arrive, land, goBack }
}
