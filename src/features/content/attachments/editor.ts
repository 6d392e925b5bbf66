import { reactive } from 'vue'
import type { Check } from '@/core/checks'
import { useSaving } from '@/core/saving'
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
  const send = () => (edited ? api.edit({ ...form, id: edited.id }) : api.add({ ...form }))
  const { save } = useSaving(send, { checks: () => checks(form), icon: 'success', ms: 800 })

  return { form, save: () => (!edited || edited.id) && save() }
}
