import { reactive, ref } from 'vue'
import { succeeded } from '@/core/answers'
import { type Check, passes } from '@/core/checks'
import { oneAtATime } from '@/core/taps'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import type { AnyAttachment } from './api'
import { type AttachmentType, KINDS } from './kinds'

/** The form of a card or a postscript. `blank` names its fields, and fills them for a new one. */
export function useAttachmentEditor<Form extends { title: string }>(
  type: AttachmentType,
  blank: Form,
  checks: (form: Form) => Check[],
) {
  const page = usePage()
  const { api } = KINDS[type]
  const given = page.handed<AnyAttachment>('info')
  const edited = page.query.type === 'edit' ? given : undefined
  const start = edited ? Object.fromEntries(Object.keys(blank).map(name => [name, String(edited[name as 'title'] ?? '')])) : blank
  const form = reactive({ ...start }) as Form
  const saved = ref(false)

  const save = oneAtATime(async () => {
    if (saved.value || !passes(...checks(form)) || (edited && !edited.id)) return
    const answer = await (edited ? api.edit({ ...form, id: edited.id }) : api.add({ ...form }))
    if (!succeeded(answer)) return
    saved.value = true
    void toast(answer.msg, { icon: 'success' })
    page.later(800, page.close)
  })

  return { form, save }
}
