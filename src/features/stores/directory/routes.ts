import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'
import { StoreType } from './api'

const DETAIL = '/pages/min/Store-management/store_details'

/** A store of an unknown type opens nothing. */
export function openStore(store_id: Numeric, type: Numeric | undefined) {
  if (same(type, StoreType.hypnosisCentre)) pages.open(DETAIL, { store_id, port: '' })
  else if (same(type, StoreType.listeningGroup)) pages.open('/pages/www_md/items', { member_id: store_id })
  else if (same(type, StoreType.offline)) pages.open(DETAIL, { store_id, port: '', typess: 1 })
}
