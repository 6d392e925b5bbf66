import { openCourse } from '@/features/kit/routes/openCourse'
import { openArticle } from '@/features/kit/routes/openers'
import { openProfile, PACKAGE, SERVICE } from '@/features/kit/routes/openProfile'
import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'
import { type Footprint, FootprintKind, HistoryKind, type HistoryRecord } from './api'

export function openFootprint({ type, objid: id, new: format }: Footprint) {
  switch (Number(type)) {
    case FootprintKind.article:
      return openArticle({ id, new: format })
    case FootprintKind.service:
      return pages.open(SERVICE, { id })
    case FootprintKind.package:
      return pages.open(PACKAGE, { id })
    case FootprintKind.course:
      return openCourse({ id })
    case FootprintKind.profile:
      return openProfile(id)
  }
}

export function openRecord(kind: number, { object_id: id, project_type, subscribe_type }: HistoryRecord) {
  if (kind === HistoryKind.course) return openCourse({ id, project_type })
  if (kind === HistoryKind.live) return pages.open('/pages/live/liveDetail/index', { open_id: id })
  return same(subscribe_type, 1)
    ? pages.open(SERVICE, { id })
    : pages.open('/pages/counsel/offlineCounsel/offlineCounselDetail', { id })
}
