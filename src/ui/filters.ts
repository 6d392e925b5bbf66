import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'

export interface FilterOption {
  name: string
  value: Numeric
}

/** Options of which one can be chosen. */
export interface FilterGroup {
  /** Its name in the model: best the request's own field. */
  key: string
  title?: string
  options: readonly FilterOption[]
  /** Its value while nothing is chosen; 0 unless given. */
  none?: Numeric
}

export interface FilterEntry {
  title: string
  /** list: the groups are columns, each below the one before; a tap in the last decides. chips: with 重置 and 确定. */
  look: 'list' | 'chips'
  groups: readonly FilterGroup[]
  /** Hears the choices in the open panel before they count, to fill a column that depends on another. */
  browse?(draft: Filters): unknown
}

export type Filters = Record<string, Numeric | undefined>

export const noneOf = (group: FilterGroup) => group.none ?? 0
export const isChosen = (filters: Filters, group: FilterGroup, option: FilterOption) =>
  same(filters[group.key] ?? noneOf(group), option.value)
export const cleared = (groups: readonly FilterGroup[]): Filters =>
  Object.fromEntries(groups.map(group => [group.key, noneOf(group)]))

/** What the bar shows for an entry: its narrowest choice, or for a panel of several groups how many are in force. */
export function headingOf(entry: FilterEntry, filters: Filters) {
  const inForce = entry.groups.filter(group => !same(filters[group.key] ?? noneOf(group), noneOf(group)))
  if (!inForce.length) return { text: entry.title, inForce: false }
  if (entry.look === 'chips' && entry.groups.length > 1) return { text: `${entry.title}·${inForce.length}`, inForce: true }
  const names = inForce.map(group => group.options.find(option => isChosen(filters, group, option))?.name)
  return { text: names.filter(Boolean).at(-1) ?? entry.title, inForce: true }
}
