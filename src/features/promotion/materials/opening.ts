import type { Numeric } from '@/core/endpoints'
import { currentMember } from '@/core/session'
import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'
import { type MaterialItem, NEW_FORM } from './api'

export const LIBRARY = '/pages/min/poster/database/database'
export const OWN_MATERIALS = '/pages/min/poster/database/my_database'
export const NEW_DETAIL = '/pages/min/poster/database/database_item_new'
export const OLD_DETAIL = '/pages/min/poster/database/database_item'
export const QR_UPLOAD = '/pages/min/yisuse/shangchuan'

/** How the page of the old form was reached: its `activity_id`. */
export const OldForm = { inApp: 99, invitation: 999 } as const

export const openOldForm = (id: Numeric) => pages.open(OLD_DETAIL, { id, uid: currentMember()?.id, activity_id: OldForm.inApp })
export const openNewForm = (id: Numeric) => pages.open(NEW_DETAIL, { id, from_id: currentMember()?.id })

export const isNewForm = ({ is_new }: Pick<MaterialItem, 'is_new'>) => same(is_new, NEW_FORM)
export const openMaterial = (row: Pick<MaterialItem, 'id' | 'is_new'>) =>
  isNewForm(row) ? openNewForm(row.id) : openOldForm(row.id)
