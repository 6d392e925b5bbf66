import { computed, reactive, ref } from 'vue'
import { listOf } from '@/core/answers'
import type { Answer, Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { same } from '@/platform/basics'
import type { AnyAttachment } from './api'
import { type AttachmentType, CARD, KINDS, POSTSCRIPT } from './kinds'

export function useAttachmentList(type: AttachmentType) {
  const ask = (): Promise<Answer<{ list: AnyAttachment[] }>> => KINDS[type].api.list()
  return useLoading(ask, answer => listOf(answer.list))
}

/** The member's postscripts or cards. Selected is the one that they have picked, while it is in the list, else the first. */
function useSelection(type: AttachmentType) {
  const list = useAttachmentList(type)
  const pickedId = ref<Numeric>()
  const selected = computed(() => list.value?.find(row => same(row.id, pickedId.value)) ?? list.value?.[0])
  return reactive({ list, pickedId, selected })
}

/** The member's postscripts and cards, and the one of each that goes with the article at hand. */
export function useOwnAttachments() {
  const of = { [POSTSCRIPT]: useSelection(POSTSCRIPT), [CARD]: useSelection(CARD) }
  const both = Object.values(of)
  return {
    of,
    load: () => Promise.all(both.map(({ list }) => list.again())),
    areKnown: () => both.every(({ list }) => list.value),
    pick: (row: AnyAttachment, type: AttachmentType) => void (of[type].pickedId = row.id),
  }
}

export type OwnAttachments = ReturnType<typeof useOwnAttachments>
