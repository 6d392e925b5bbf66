/** The list from which a buyer chooses: the store that takes the order, a sponsor's quota, or one of the recipient's courses. */
import { computed, reactive, ref, shallowRef } from 'vue'
import { listOf, quietly } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'
import { sponsorState } from './api'
import { type KindRule, needsStore } from './kinds'
import { type Affiliation, type CheckoutProps, entryOf, Entry } from './purchase'

export function usePlaces(props: CheckoutProps, rule: () => KindRule) {
  const chosen = ref<Numeric>(0)
  const sponsor = shallowRef(false)
  const ownList = shallowRef<Affiliation[]>()

  const options = computed(() =>
    listOf(ownList.value ?? props.md_affiliation_list).map(one => ({
      label: one.name ?? one.label ?? '',
      value: one.id ?? one.value ?? 0,
    })),
  )
  const offersStores = computed(
    () => !rule().selects && options.value.length > 0 && entryOf(props) === Entry.plain && !same(props.relatives, 1),
  )
  const offersQuota = computed(() => rule().selects === 'quota' && sponsor.value && same(props.ByConsulting?.is_minge, 1))
  const isNeeded = computed(() => needsStore(rule()) && offersStores.value)
  const selected = computed(
    () =>
      options.value.find(option => same(option.value, chosen.value)) ??
      // A single store leaves nothing to choose.
      (isNeeded.value && options.value.length === 1 ? options.value[0] : undefined),
  )

  /** The label of the row that opens the list; empty where there is nothing to choose. */
  const label = computed(() => {
    if (offersQuota.value) return '选择名额'
    if (offersStores.value) return '选择门店'
    return rule().selects === 'course' && options.value.length ? '选择课程' : ''
  })

  async function learnSponsor() {
    const { code } = await sponsorState()
    if (same(code, 1) || same(code, 2)) sponsor.value = same(code, 1)
  }

  function begin() {
    ownList.value = undefined
    if (rule().selects === 'quota') void quietly(learnSponsor())
  }

  function replaceList(list: Affiliation[]) {
    ownList.value = list
    chosen.value = 0
  }

  return reactive({ options, selected, offersQuota, isNeeded, label, chosen, begin, replaceList })
}
