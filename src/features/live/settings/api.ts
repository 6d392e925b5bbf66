import { live, type Numeric } from '@/core/endpoints'

export interface EntryGroup {
  identify: Numeric
  identify_name: string
}

export const entryGroups = live<void, { data: EntryGroup[] }>('/Lives/TrtcChamber/getIdentifyList')
