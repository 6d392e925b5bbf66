/** Keeps the messaging login in step with the app's. */
import { type PlatformError, same } from '@/platform/basics'
import { device } from '@/platform/device'
import { im, ImCode } from '@/platform/im'
import { getTokenStorage, hasToken, storage } from '@/platform/storage'
import { isOk, quietly } from './answers'
import { userSignature } from './api'
import type { Numeric } from './endpoints'
import type { UserInfo } from './member'
import { reportPhoneType, reportPushClient } from './reports'
import { useInitdata } from './store'

const FIRST_RETRY = 500
const SLOWEST_RETRY = 10_000

/** The login that is under way: whoever asks for the same one meanwhile shares it. */
let attempt: { key: string; done: Promise<boolean> } | undefined
/** The `key` of the login with which this phone has been reported. */
let reported = ''
/** The timer for the next try, after a login that failed for want of a connection. */
let retry: ReturnType<typeof setTimeout> | undefined
let delay = FIRST_RETRY

/** Empty when the server issues none; undefined when it couldn't be asked. */
async function askForSignature() {
  const token = getTokenStorage()
  if (!hasToken()) return ''
  const answer = await quietly(userSignature())
  if (!answer || same(answer.error_code, 'unreadable')) return undefined
  const signature = isOk(answer) && token === getTokenStorage() && answer.response_data
  return signature && typeof signature === 'string' ? (useInitdata().Sig = signature) : ''
}

/** The logged-in member's signature for messaging, calls and rooms; empty when there is none to be had. */
export const getUserSig = async () => (await askForSignature()) ?? ''

function tryAgain(id: string) {
  retry = setTimeout(() => void handleLogin({ id: Number(id) }), delay)
  delay = Math.min(delay * 2, SLOWEST_RETRY)
}

/** True when a signature was issued, whatever came of the login. */
async function signIn(userId: string, stillWanted: () => boolean) {
  const signature = await askForSignature()
  if (!stillWanted()) return false
  if (signature === undefined) tryAgain(userId)
  if (!signature) return false
  try {
    await im.login(userId, signature)
    delay = FIRST_RETRY
  } catch (error) {
    const { code, message } = error as PlatformError
    console.info(`No messaging login: ${message}`)
    if (stillWanted() && code === ImCode.lineDown) tryAgain(userId)
  }
  if (stillWanted()) useInitdata().set_im_hasLogin(im.userId === userId)
  return true
}

export function loginToMessaging(id: Numeric) {
  const key = `${id} ${getTokenStorage()}`
  if (attempt?.key === key) return attempt
  clearTimeout(retry)
  if (im.userId) logoutOfMessaging()
  const stillWanted = () => attempt === mine
  const mine: NonNullable<typeof attempt> = {
    key,
    done: signIn(String(id), stillWanted).finally(() => stillWanted() && (attempt = undefined)),
  }
  return (attempt = mine)
}

export function logoutOfMessaging() {
  attempt = undefined
  reported = ''
  clearTimeout(retry)
  delay = FIRST_RETRY
  void im.logout()
  useInitdata().$patch({ im_hasLogin: false, Sig: '' })
}

/** Logs in to messaging, unless that is done. Never rejects, and shows nothing; without a connection it tries again by itself. */
export async function handleLogin(record: Partial<UserInfo> | undefined) {
  const id = record?.id
  if (!id || same(id, 0) || same(storage.get('ishasLogin'), 2) || same(im.userId, id)) return
  const login = loginToMessaging(id)
  if (reported === login.key) return void (await login.done)
  reported = login.key
  void reportPhoneType()
  if (!(await login.done)) return void (reported = '')
  const cid = await device.pushId()
  if (cid && hasToken()) void reportPushClient(cid)
}

export async function updateMyProfile({ nickname, head_img, sex, sign }: Partial<UserInfo>) {
  const gender = same(sex, 1) ? 'male' : 'female'
  await quietly(im.updateProfile({ nick: nickname, avatar: head_img, gender, selfSignature: sign, allowType: 'AllowAny' }))
}

/** Whether a member is online in messaging; false when that can't be known. */
export const getAdminUserSig = (memberId: Numeric) => im.online(String(memberId))
