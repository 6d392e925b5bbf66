/** The chapters of the course that isn't published yet. They outlive a login, so each member has a list of their own. */
import type { Numeric } from '@/core/endpoints'
import { currentMember } from '@/core/session'
import { storage } from '@/platform/storage'
import type { ReleaseChapter } from './api'

const keyOf = (author: Numeric | undefined = currentMember()?.id) => `add_local_catalog_list_${author}`

export function localChapters() {
  const list = storage.get<ReleaseChapter[]>(keyOf())
  return Array.isArray(list) ? list : null
}

export const keepLocalChapters = (list: ReleaseChapter[]) => storage.set(keyOf(), list)

/** It names the author, since the reply to publishing may come under another login. */
export const clearLocalChapters = (author?: Numeric) => storage.remove(keyOf(author))
