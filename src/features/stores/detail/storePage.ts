import { computed, ref, watch } from 'vue'
import { useLoading } from '@/core/loading'
import { currentMember, signedIn } from '@/core/session'
import { FollowKind } from '@/features/kit/people/api'
import { switchFollow } from '@/features/kit/people/following'
import { storeDetail, storePeople } from '@/features/stores/directory/api'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'

/** A store's record, its people, and whether the viewer follows it. */
export function useStorePage(store_id = '', { loud = false, busy }: { loud?: boolean; busy?: string } = {}) {
  const page = usePage()
  const store = useLoading(
    () => storeDetail({ store_id, type: currentMember() ? 1 : 0 }),
    answer => answer.response_data,
  )
  const people = useLoading(
    () => storePeople({ store_id, status: 2 }),
    answer => answer.response_data,
  )
  page.onLoad(() => Promise.all([store.again(), people.again()]))

  const following = ref(false)
  watch(
    () => store.value?.is_attention,
    state => (following.value = same(state, 1)),
  )

  async function follow() {
    if (!signedIn()) return
    const done = (following.value ? '已取消关注' : '已关注') + (loud ? '！' : '')
    const refused = (reason: string) => toast(loud ? `错误${reason}` : reason)
    if (await switchFollow(store_id, !following.value, { kind: FollowKind.store, busy, done, refused }))
      following.value = !following.value
  }

  return { store, people, following: computed(() => following.value), follow }
}
