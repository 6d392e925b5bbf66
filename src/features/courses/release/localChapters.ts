/** The chapters of the course that isn't published yet. They outlive a login, but only their author finds them again. */
import { currentMember } from '@/core/session'
import { same } from '@/platform/basics'
import { storage } from '@/platform/storage'
import type { ReleaseChapter } from './api'

const LIST = 'add_local_catalog_list'
const AUTHOR = 'add_local_catalog_author'

export function localChapters() {
  const [list, author] = [storage.get<ReleaseChapter[]>(LIST), storage.get<number>(AUTHOR)]
  return Array.isArray(list) && (!author || same(author, currentMember()?.id)) ? list : null
}

export function keepLocalChapters(list: ReleaseChapter[] | null) {
  storage.set(LIST, list)
  storage.set(AUTHOR, list && currentMember()?.id)
}
