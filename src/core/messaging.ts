/** Keeps the messaging login in step with the app's. */
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { im } from '@/platform/im'
import { getTokenStorage, hasToken, storage } from '@/platform/storage'
import { isOk, quietly } from './answers'
import { userSignature } from './api'
import type { Numeric } from './endpoints'
import type { UserInfo } from './member'
import { limitsequipment, setCid } from './reports'
import { useInitdata } from './store'

/** The login that is under way: whoever asks for the same one meanwhile shares it. */
let attempt: { key: string; done: Promise<boolean>; reported?: boolean } | undefined

/** The logged-in member's signature for messaging, calls and rooms; empty when the server issues none. */
export async function getUserSig() {
  const token = getTokenStorage()
  const answer = hasToken() ? await quietly(userSignature()) : undefined
  const signature = answer && isOk(answer) && token === getTokenStorage() && answer.response_data
  return signature && typeof signature === 'string' ? (useInitdata().Sig = signature) : ''
}

/** True when a signature was issued, whatever came of the login. */
async function signIn(userId: string, stillWanted: () => boolean) {
  const signature = await getUserSig()
  if (!signature || !stillWanted()) return false
  await im.login(userId, signature).catch((error: Error) => console.info(`No messaging login: ${error.message}`))
  if (stillWanted()) useInitdata().set_im_hasLogin(im.userId === userId)
  return true
}

export function loginToMessaging(id: Numeric) {
  const key = `${id} ${getTokenStorage()}`
  if (attempt?.key === key) return attempt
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
  void im.logout()
  useInitdata().$patch({ im_hasLogin: false, Sig: '' })
}

/** Costs nothing while the login holds. It never rejects and shows nothing: the next call tries again. */
export async function handleLogin(record: Partial<UserInfo> | undefined) {
  const id = record?.id
  if (!id || same(id, 0) || same(storage.get('ishasLogin'), 2) || same(im.userId, id)) return
  const login = loginToMessaging(id)
  if (login.reported) return void (await login.done)
  login.reported = true
  void limitsequipment()
  const cid = (await login.done) && (await device.pushId())
  if (cid && hasToken()) void setCid(cid)
}

export async function updateMyProfile({ nickname, head_img, sex, sign }: Partial<UserInfo>) {
  const gender = same(sex, 1) ? 'male' : 'female'
  await quietly(im.updateProfile({ nick: nickname, avatar: head_img, gender, selfSignature: sign, allowType: 'AllowAny' }))
}

/** Whether a member is online in messaging; false when that can't be known. */
export const getAdminUserSig = (memberId: Numeric) => im.online(String(memberId))
