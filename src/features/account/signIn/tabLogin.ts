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

/** Keeps the member for this tab, with the token that the app has. */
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

/** Drops a tab's login if the app has ended or replaced it meanwhile: while another site's page shows, the tab isn't told. */
export function dropEndedTabLogin() {
  if (tabToken() !== getTokenStorage()) Object.values(TAB_LOGIN).forEach(tabStorage.remove)
}

/** Gives whoever is signed in in this tab. Undefined where nobody is, or where the app has another login, which stays. */
export function resumeTabLogin() {
  dropEndedTabLogin()
  const member = tabMember()
  if (member) void quietly(refreshMember(SILENT))
  return member
}

/** Begins the tab's login with the answer to a sign-in or a registration. After a refusal, the person has been told why. */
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
