import { listOf } from '@/core/answers'
import { readJson } from '@/platform/routes'
import { storage } from '@/platform/storage'

/** Holds the JSON text of the list, not the list. */
const KEY = 'OldKeys'
const MOST = 10

/** Newest first. Reactive. */
export const oldKeywords = () => listOf(readJson<unknown[]>(storage.get<string>(KEY))).filter(entry => typeof entry === 'string')

export function saveKeyword(keyword: string) {
  storage.set(KEY, JSON.stringify([keyword, ...oldKeywords().filter(other => other !== keyword)].slice(0, MOST)))
}

/** For the search bars of lists, which don't keep what reads like a missing value. */
export function saveRealKeyword(keyword: string) {
  if (!['', 'undefined', 'null'].includes(keyword)) saveKeyword(keyword)
}

export const clearKeywords = () => storage.remove(KEY)
