import { main, type Numeric } from '@/core/endpoints'

export interface DocumentEntry {
  id: Numeric
  title: string
  /** Markup that may be entity-escaped; in a set that holds a setting, the value itself. */
  content: string
}

/** `type` is the number of a set of agreements, rules or handbook entries. */
export const documentSet = main<{ type: Numeric }, { response_data: { lists: DocumentEntry[] } }>('/Website/protocol_list')
