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

/** The names of what is chosen, for each group that has a choice in force. */
const chosenIn = (groups: readonly FilterGroup[], filters: Filters) =>
  groups
    .filter(group => !same(filters[group.key] ?? noneOf(group), noneOf(group)))
    .map(group => group.options.find(option => isChosen(filters, group, option))?.name)

/** For `PagedList`: everything that was chosen or typed, in words. An order hides nobody, so leave its group out. */
export const soughtIn = (groups: readonly FilterGroup[], filters: Filters, keywords?: string) =>
  [...chosenIn(groups, filters), keywords].filter(Boolean).join(' ')

/** What the bar shows for an entry: its narrowest choice, or for a panel of several groups how many are in force. */
export function headingOf(entry: FilterEntry, filters: Filters) {
  const names = chosenIn(entry.groups, filters)
  if (!names.length) return { text: entry.title, inForce: false }
  if (entry.look === 'chips' && entry.groups.length > 1) return { text: `${entry.title}·${names.length}`, inForce: true }
  return { text: names.filter(Boolean).at(-1) ?? entry.title, inForce: true }
}
