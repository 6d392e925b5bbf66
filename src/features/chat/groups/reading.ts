/** Gives what messaging says the form of a server's answer, so that `succeeded`, the loaders and the lists can take it. */
import type { Answer } from '@/core/endpoints'
import { NO_CONNECTION, useLoading } from '@/core/loading'
import { handleLogin } from '@/core/messaging'
import { currentMember } from '@/core/session'
import { PlatformError } from '@/platform/basics'
import { type GroupProfile, im, ImCode, type ImMessage, SystemNote } from '@/platform/im'
import { usePage } from '@/platform/pages'
import { hasToken } from '@/platform/storage'

const MOST_LISTED = 500

/** What a page says for each code of a failure, and for any other. */
type Words = { [code: number]: string; otherwise?: string }

/** A failure becomes a refusal with its code. A page that a link has opened waits for the messaging login. */
export async function askIm<T>(work: () => Promise<T>, words: Words = {}): Promise<Answer<{ data: T }>> {
  if (!hasToken()) return { code: -1, msg: '未登录' }
  try {
    await handleLogin(currentMember())
    return { code: 1, data: await work() }
  } catch (error) {
    if (!(error instanceof PlatformError)) throw error
    const code = Number(error.code)
    const unreachable = code === ImCode.loginInvalid || code === ImCode.lineDown
    return { code, msg: unreachable ? NO_CONNECTION : (words[code] ?? words.otherwise ?? error.message) }
  }
}

/** For a page that shows the failure in place of what is missing: no toast tells it. */
export const IN_PLACE = { refused() {} }

export const useImReading = <T>(read: () => Promise<T>) =>
  useLoading(
    () => askIm(read),
    answer => answer.data,
    IN_PLACE,
  )

/**
 * An open page reads again what it shows of a group, when others have changed it or ask to join. Where somebody else has
 * ended the viewer's place in it, the page closes: the chat beneath tells why.
 */
export function followGroup(groupID: string, again: () => unknown) {
  const page = usePage()
  const ends = ({ type, payload }: ImMessage) =>
    type === 'TIMSystemElem' &&
    [SystemNote.expelled, SystemNote.dismissed].some(note => note === payload.operationType) &&
    payload.groupProfile.groupID === groupID &&
    payload.operatorID !== im.userId
  const tells = ({ type, payload, to }: ImMessage) =>
    type === 'TIMSystemElem'
      ? payload.operationType === SystemNote.joinRequest && payload.groupProfile.groupID === groupID
      : type === 'TIMGroupTipElem' && to === groupID
  im.on('received', messages => {
    if (messages.some(ends)) page.whenOnTop(() => page.close())
    else if (messages.some(tells)) again()
  })
}

export const requestsTo = async (groupID: string) => (await im.groups.requests()).filter(one => one.groupID === groupID)

export async function groupWithMembers(groupID: string, count = MOST_LISTED) {
  const [group, members] = await Promise.all([im.groups.profile(groupID), im.groups.members(groupID, { offset: 0, count })])
  return { group, members }
}

export const isOwner = ({ selfInfo }: GroupProfile) => selfInfo.role === 'Owner'
export const isLeader = (group: GroupProfile) => isOwner(group) || group.selfInfo.role === 'Admin'
export const membersMayInvite = ({ fields }: GroupProfile) => fields.GroupInvitation === 'true'
export const sizeText = ({ memberCount, maxMemberCount }: GroupProfile) => `群成员(${memberCount}/${maxMemberCount})`
