import { computed, reactive, ref } from 'vue'
import { toast, withLoading } from '@/platform/feedback'
import { type AttachmentType, POSTSCRIPT } from './kinds'
import type { OwnAttachments } from './own'

/** The chooser of the own postscripts and cards, on fresh lists: `sheet` holds the props of `AttachmentAdd`. */
export function useAttachmentChooser(attachments: OwnAttachments, show: () => unknown) {
  const type = ref<AttachmentType>(POSTSCRIPT)
  const sheet = computed(() => {
    const { list, selected } = attachments.of[type.value]
    return { type: type.value, attList: list.value, selectedId: selected?.id }
  })

  async function choose(kind: AttachmentType) {
    await withLoading('加载中', attachments.load())
    type.value = kind
    const { state, failure } = attachments.of[kind].list
    if (state === 'ready') show()
    else void toast(failure)
  }
  return reactive({ sheet, choose })
}
