import { computed, ref } from 'vue'
import { listOf, quietly } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import type { UserInfo } from '@/core/member'
import { same } from '@/platform/basics'
import { type Region, regionsOf } from './api'
import { placeNames } from './places'

export interface RegionChoice {
  /** Province, city and area, joined by "-"; a missing one is a blank. */
  label: string
  /** The wheels' positions. */
  value: number[]
  /** The three ids; 0 for a missing one. */
  selectCity: Numeric[]
}

/** The region in a member's record, as a choice. */
export const regionChoice = (at: UserInfo): RegionChoice => ({
  label: placeNames(at).join('-'),
  value: [],
  selectCity: [at.province_id ?? 0, at.city_id ?? 0, at.area_id ?? 0],
})

const LEVELS = [0, 1, 2]

/** Province, city and area. Lists and positions change together, so that a choice never mixes two provinces. */
export function useRegionWheels() {
  const lists = ref<Region[][]>(LEVELS.map(() => []))
  const settled = ref([0, 0, 0])
  /** Where the wheels were turned to, while the lists for it are on their way. */
  const wished = ref<number[]>()
  let turns = 0

  /**
   * Turns the wheels to these positions; with `ids` to these regions, wherever they stand in the lists. False when a later
   * turn has taken over, or when the connection is lost and the wheels go back.
   */
  async function turnTo(positions: number[], ids: readonly (Numeric | undefined)[] = []) {
    const mine = ++turns
    const next = [...lists.value]
    const at = [...positions]
    wished.value = positions

    let stale = !next[0]?.length
    for (const level of LEVELS) {
      const parent = level ? next[level - 1]![at[level - 1]!] : { id: 0 }
      if (stale && !parent) next[level] = []
      if (stale && parent) {
        const answer = await quietly(regionsOf({ id: parent.id }))
        if (mine !== turns) return false
        if (!answer) return ((wished.value = undefined), false)
        next[level] = listOf(answer.response_data?.lists)
      }
      if (Number(ids[level])) at[level] = next[level]!.findIndex(({ id }) => same(id, ids[level]))
      if (!next[level]![at[level]!]) at[level] = 0
      stale ||= at[level] !== settled.value[level]
    }
    lists.value = next
    settled.value = at
    wished.value = undefined
    return true
  }

  function choice(): RegionChoice {
    const chosen = lists.value.map((list, level) => list[settled.value[level]!])
    return {
      label: chosen.map(region => region?.name ?? ' ').join('-'),
      value: [...settled.value],
      selectCity: chosen.map(region => region?.id ?? 0),
    }
  }

  return {
    columns: computed(() => lists.value.map(list => list.map(region => region.name))),
    positions: computed(() => wished.value ?? settled.value),
    loading: computed(() => !!wished.value),
    turnTo,
    choice,
  }
}
