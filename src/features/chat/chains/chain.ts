import { computed, reactive, ref, watch } from 'vue'
import { listOf, succeeded } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { currentMember } from '@/core/session'
import { oneAtATime, throttle } from '@/core/taps'
import { pause } from '@/core/time'
import { ownNick } from '@/features/chat/groups/changes'
import { followGroup } from '@/features/chat/groups/reading'
import { sendCard } from '@/features/kit/sending/send'
import { toGroup } from '@/features/kit/sending/targets'
import { same } from '@/platform/basics'
import { actionSheet, agrees, toast, withLoading } from '@/platform/feedback'
import { im, type ImMessage } from '@/platform/im'
import { usePage } from '@/platform/pages'
import { chainDetail, createChain, deleteChainEntry, editChainEntry, type Entry, joinChain } from './api'
import { isCardOf, postChainTip, rewriteCard } from './posting'
import { cardOf, chainTip, GENERAL, KINDS } from './rules'

const JOINING = 3

export const isMine = ({ member_id }: Pick<Entry, 'member_id'>) => same(member_id, currentMember()?.id)
const newEntry = (content: string): Entry => ({ nickname: ownNick(), member_id: currentMember()?.id ?? '', content })

/** A word chain as its page shows it: a new one, or the one of the route's `id`, to join or to read. */
export function useChain() {
  const page = usePage<'/TUIKit/solitaire-chain/solitaire-chain'>()
  const { group_id = '', id: relay_id, type } = page.query
  const card = page.handed<ImMessage>('info')

  const tab = ref(0)
  const kind = computed(() => KINDS[tab.value] ?? GENERAL)
  const title = ref('')
  /** The entry that the member is filling in. */
  const draft = ref(relay_id ? undefined : newEntry(''))

  watch(kind, preset => {
    title.value = preset.title
    draft.value = newEntry(preset.reply)
  })

  const record = useLoading(
    () => chainDetail({ relay_id: relay_id!, group_id }),
    ({ data }) => (data?.id ? { ...data, join: listOf(data.join) } : undefined),
  )

  watch(
    () => record.value,
    (chain, before) => {
      if (!chain) return
      // Others' entries arrive while the initiator types another title.
      if (!before || title.value === before.content) title.value = chain.content
      if (before || !same(type, JOINING)) return
      const preset = same(chain.type, GENERAL.type) ? '' : (chain.join[0]?.content ?? '')
      // The card that offered joining may be older than the member's own entry.
      draft.value = { ...(chain.join.find(isMine) ?? newEntry(preset)) }
    },
  )
  if (relay_id) {
    page.onLoad(record.again)
    followGroup(group_id, record.again)
    im.on('modified', messages => void (messages.some(one => isCardOf(relay_id, one)) && record.again()))
  }

  const entries = computed(() => {
    const saved = record.value?.join ?? []
    const own = draft.value
    if (!own) return saved
    return own.record_id ? saved.map(entry => (same(entry.record_id, own.record_id) ? own : entry)) : [...saved, own]
  })

  /** The chains created here, by what was typed: where only the card failed, another try creates no second chain. */
  const started = new Map<string, Awaited<ReturnType<typeof createChain>>>()

  async function create({ content }: Entry) {
    const fields = { content: title.value, type: kind.value.type, joinContent: content }
    const made = started.get(JSON.stringify(fields)) ?? (await createChain(fields))
    if (!succeeded(made)) return false
    started.set(JSON.stringify(fields), made)
    const detail = await chainDetail({ relay_id: made.relay_id ?? '', group_id })
    return succeeded(detail) && !!detail.data && !!(await sendCard(toGroup(group_id), cardOf(detail.data)))
  }

  async function renewCard() {
    const detail = await chainDetail({ relay_id: relay_id!, group_id })
    if (!succeeded(detail) || !detail.data) return false
    record.value = { ...detail.data, join: listOf(detail.data.join) }
    return rewriteCard(card, record.value)
  }

  const isRetitled = () => title.value !== record.value?.content

  async function save(own: Entry) {
    const { record_id, content: joinContent } = own
    const fields = { relay_id: relay_id!, joinContent }
    const content = isRetitled() ? title.value : undefined
    if (!succeeded(await (record_id ? editChainEntry({ ...fields, record_id, content }) : joinChain(fields)))) return false
    await postChainTip(group_id, chainTip(ownNick(), title.value, joinContent))
    const renewed = await renewCard()
    own.record_id ??= record.value?.join.find(isMine)?.record_id
    return renewed
  }

  const send = oneAtATime(async () => {
    // A new title travels with the initiator's entry, also when they haven't chosen to edit that.
    const own = draft.value ?? (isRetitled() ? entries.value.find(isMine) : undefined)
    if (!own) return toast('请先编辑自己的接龙')
    if (!(await withLoading('', (relay_id ? save : create)(own)))) return
    void toast(relay_id ? '接龙成功' : '发送成功')
    await pause(300)
    page.close()
  })

  async function remove({ record_id = '' }: Entry) {
    if (!succeeded(await deleteChainEntry({ relay_id: relay_id!, record_id }))) return
    draft.value = undefined
    if (await renewCard()) void toast('删除成功')
  }

  async function choose(entry: Entry) {
    if (!isMine(entry)) return toast('仅发起者可操作')
    const chosen = await actionSheet(['编辑接龙', '删除接龙'])
    if (chosen === 0) {
      draft.value = { ...entry }
      void toast('请修改接龙内容')
    }
    if (chosen === 1 && (await agrees({ title: '提示', text: '确定要删除这条接龙吗？' }))) await withLoading('', remove(entry))
  }

  return reactive({
    isNew: !relay_id,
    tab,
    kind,
    title,
    draft,
    record,
    entries,
    send: throttle(send, 1000),
    /** Only among the results does a row take taps. */
    choose: relay_id && !same(type, JOINING) ? choose : undefined,
  })
}
