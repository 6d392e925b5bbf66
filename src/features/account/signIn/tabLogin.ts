/** The login of a page that a browser opens by itself, such as the anchor's console: it lasts as long as the tab. */
import { quietly, SILENT } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { refreshMember } from '@/core/memberRecord'
import { withLoading } from '@/platform/feedback'
import { TAB_LOGIN } from '@/platform/login'
import { getTokenStorage, tabStorage } from '@/platform/storage'
import { type Credentials, login } from './api'
import { tookToken } from './token'

export interface TabMember {
  id: Numeric
  nickname: string
  head_img: string
}

/** Shorter texts are no tokens, but marks. */
const SHORTEST_TOKEN = 11

/** Under the token that the app has now. */
function keep(member: TabMember) {
  tabStorage.set(TAB_LOGIN.token, getTokenStorage())
  tabStorage.set(TAB_LOGIN.member, member)
}

const tabToken = () => String(tabStorage.get(TAB_LOGIN.token) ?? '')

/** Who is signed in in this tab. Reactive. */
export function tabMember() {
  const member = tabStorage.get<TabMember>(TAB_LOGIN.member)
  return tabToken().length >= SHORTEST_TOKEN && member?.id ? member : undefined
}

/** The app may have ended or replaced it while the tab showed another site's page, where it hears of nothing. */
export function dropEndedTabLogin() {
  if (tabToken() !== getTokenStorage()) Object.values(TAB_LOGIN).forEach(tabStorage.remove)
}

/** Nothing where nobody has signed in in this tab, or where the app's login is another by now: that one stays. */
export function resumeTabLogin() {
  dropEndedTabLogin()
  const member = tabMember()
  if (member) void quietly(refreshMember(SILENT))
  return member
}

/** With the answer to a sign-in or a registration. Nothing when it was refused; the person has been told why. */
export async function enterTab(answer: Awaited<ReturnType<typeof login>>) {
  if (!tookToken(answer)) return
  const { member_id: id = 0, nickname = '', head_img = '' } = answer.response_data ?? {}
  const member: TabMember = { id, nickname, head_img }
  keep(member)
  await quietly(refreshMember(SILENT))
  return member
}

export const signInTab = async (credentials: Omit<Credentials, 'phonecode'> & { phonecode?: string }) =>
  enterTab(await withLoading('登录中', login({ phonecode: '86', ...credentials })))
