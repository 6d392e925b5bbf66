import { reactive } from 'vue'
import { listOf, quietly, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import type { GroupBuy } from '@/features/kit/notices/boxes'
import { withLoading } from '@/platform/feedback'
import { openGroups, startGroup } from './api'

export type Groups = ReturnType<typeof useGroups>

/** A course's open group buys. `id` is the one that a link named, or that was last started, joined or shared. */
export function useGroups(project_id: Numeric | undefined, linked: Numeric) {
  const groups = reactive({ open: [] as GroupBuy[], id: linked, load, start, choose })

  function choose(id: Numeric) {
    groups.id = id
  }

  async function load() {
    const answer = await quietly(openGroups({ project_id, group_id: groups.id }))
    if (answer && succeeded(answer, { loggedOut() {} })) groups.open = listOf(answer.data)
  }

  async function start() {
    const answer = await withLoading('', startGroup({ project_id, group_id: groups.id }))
    if (!succeeded(answer)) return false
    choose(answer.group_id ?? 0)
    return true
  }

  return groups
}
