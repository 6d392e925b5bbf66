import { getTokenStorage } from '@/platform/storage'
import { type Judging, succeeded } from './answers'
import { userInfo } from './api'
import { currentMember, setUserInfo } from './session'

/** Fetches and stores the member's record. An answer that belongs to an earlier login is dropped. */
export async function refreshMember(judging?: Judging) {
  const token = getTokenStorage()
  const answer = await userInfo()
  if (token !== getTokenStorage() || !succeeded(answer, judging)) return undefined
  const record = answer.response_data?.lists
  if (!record?.id) return undefined
  setUserInfo(record)
  return record
}

/** For a screen that judges by the record: right after a login there may be none stored yet. */
export const knownMember = async (judging?: Judging) => currentMember() ?? (await refreshMember(judging))
