/** What somebody has typed and uploaded on a page, until a server has accepted it. */
import { shallowRef } from 'vue'

type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement

const FIELDS = 'textarea, select, input:not([type=checkbox], [type=radio], [type=file], [type=range])'
/** Fields with secrets don't count: nobody wants to have those kept. */
const SECRETS = '[type=password], [autocomplete*=password], [autocomplete=one-time-code]'
/** So many characters of a text area, or so many fields and files, are worth a question. */
const A_FEW_WORDS = 10
const SEVERAL_FIELDS = 3

/** How many characters the one text has that the other lacks, between what both begin and end with. */
function written(now: string, before: string) {
  const most = Math.min(now.length, before.length)
  let start = 0
  while (start < most && now[start] === before[start]) start++
  let end = 0
  while (end < most - start && now.at(-1 - end) === before.at(-1 - end)) end++
  return now.length - start - end
}

/** A text without spaces and JSON's escapes, to find what was typed in what was sent. */
const plain = (text: string) => text.replace(/\\+[nrt]|[\s\\]/g, '')

export class Typed {
  /** A field has had the focus. */
  readonly begun = shallowRef(false)
  /** What each field held when it first had the focus, and whether it stands in a popup. */
  private held = new Map<Field, { before: string; passing: boolean }>()
  /** The addresses of a form's files. */
  private files = new Set<string>()

  focused(target: EventTarget | null) {
    const field = target as Field
    if (!field.matches(FIELDS) || field.matches(SECRETS) || this.held.has(field)) return
    this.begun.value = true
    this.held.set(field, { before: field.value, passing: !!field.closest('.popup') })
  }

  uploaded(address: string) {
    this.begun.value = true
    this.files.add(address)
  }

  /** The fields that were changed. Those of a closed popup don't count, those of a form's earlier step still do. */
  private changed() {
    return [...this.held].flatMap(([field, { before, passing }]) =>
      field.value && field.value !== before && (field.isConnected || !passing) ? [{ field, before }] : [],
    )
  }

  get isMuch() {
    const changed = this.changed()
    const isLong = ({ field, before }: (typeof changed)[number]) =>
      field.matches('textarea') && written(field.value, before) > A_FEW_WORDS
    return changed.length + this.files.size >= SEVERAL_FIELDS || changed.some(isLong)
  }

  /** For a request that a server has accepted: where it holds the longest text that was typed, the whole form counts as sent. */
  accepted(sent: unknown) {
    const [longest] = this.changed().sort((a, b) => b.field.value.length - a.field.value.length)
    if (!longest && !this.files.size) return
    const all = plain(JSON.stringify(sent) ?? '')
    for (const file of this.files) if (all.includes(file)) this.files.delete(file)
    if (!longest || !all.includes(plain(longest.field.value))) return
    for (const [field, one] of this.held) one.before = field.value
    this.files.clear()
  }

  clear() {
    this.held.clear()
    this.files.clear()
  }
}
