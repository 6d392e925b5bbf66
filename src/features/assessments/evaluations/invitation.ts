import type { Numeric } from '@/core/endpoints'
import type { UserInfo } from '@/core/member'
import { currentMember, NotLoggedIn } from '@/core/session'
import { shareLink } from '@/features/kit/sharing/links'
import type { ShareData } from '@/features/kit/sharing/share'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import type { Query } from '@/platform/routes'
import { settings } from '@/platform/settings'
import { Came, DETAIL } from './evaluation'

export const INVITATION = '邀请你参加测评'

interface SharedTest {
  title?: string
  thumb?: string
  detail_banner?: string
}

/** What a member shares to invite others to a test. A visitor is told, and gets nothing. */
export function testInvitationOf(id: Numeric | undefined, test: SharedTest = {}): ShareData | undefined {
  const member = currentMember()
  if (!member) return void toast('请登录')
  const href = shareLink(DETAIL, { id, from_member_id: member.id, cepin: Came.byLink })
  return { title: INVITATION, label: test.title, img_src: test.thumb ?? test.detail_banner, href }
}

/** What the page that calls this shares, in the member's name. A visitor is asked to sign in. */
export function usePageShare(words: (member: UserInfo) => ShareData | undefined, query?: () => object | undefined) {
  const { route } = usePage()
  const link = () => shareLink(route, { ...query?.(), from_member_id: currentMember()?.id })

  function data(): ShareData | undefined {
    const member = currentMember()
    if (!member) return void NotLoggedIn()
    return { ...words(member), img_src: member.head_img || settings.testShareImage, href: link() }
  }
  return { link, data }
}

/** Who reads the answers of a test that came from a chat, besides their author: told before the first question. */
export function readersNote({ cepin, chat_appraisal_id }: { cepin: number; chat_appraisal_id?: Numeric }) {
  const reader = Number(chat_appraisal_id) ? '群主' : '邀请人'
  return cepin ? `${reader}可以看到你的得分、分析和全部答案` : ''
}

/** What a page's address says of the chat that its test came from. Any other `cepin` counts as none. */
export const chatOrigin = ({ cepin, chat_appraisal_id = '0' }: Query) =>
  same(cepin, Came.fromChat) ? { cepin: Came.fromChat, chat_appraisal_id } : { cepin: 0, chat_appraisal_id: '0' }
