/** A service's detail page leaves its record in the storage, for the slot pages that ask the server nothing. */
import type { Numeric } from '@/core/endpoints'
import { loginStorage } from '@/platform/login'
import type { SlotFields } from './marks'

export interface StoredDetail extends SlotFields {
  id?: Numeric
  /** Of one slot, in fen. */
  price?: Numeric
  advisory_type?: Numeric
}

type Mode = 'online' | 'offline'

export const storeDetail = (mode: Mode, record: StoredDetail | null) => loginStorage.set(`${mode}_counsel_detail`, record)
export const storedDetail = (mode: Mode): StoredDetail => loginStorage.get<StoredDetail>(`${mode}_counsel_detail`) || {}
