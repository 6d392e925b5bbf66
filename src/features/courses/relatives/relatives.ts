import { reactive, ref } from 'vue'
import { listOf } from '@/core/answers'
import { keepCurrent, stepOn } from '@/core/current'
import type { Numeric, PageFields } from '@/core/endpoints'
import { usePaging } from '@/core/paging'
import { useSaving } from '@/core/saving'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { myRelatives, type RelativeRecord, removeRelative, signIntoCamp } from './api'

const FOR_A_CAMP = 2

/** The member's relatives, and those of them who are chosen for the camp from which the page was opened. */
export function useRelatives() {
  const page = usePage<'/pages/min/Belv_style_relatives/index'>()
  const { istype, nums, open_id = 0 } = page.query
  const choosing = same(istype, FOR_A_CAMP)
  const most = choosing ? Number(nums) || 0 : 0

  const chosen = ref(listOf(page.handed<Numeric[]>('sign_ids')).map(String))
  const known = new Set<string>()
  /** Takes over the server's tick when a relative first appears. From then on the member's own ticks hold. */
  function tickAtFirst({ id, checked }: RelativeRecord) {
    const isNew = !known.has(String(id))
    known.add(String(id))
    if (isNew && same(checked, 1) && !chosen.value.includes(String(id))) chosen.value.push(String(id))
  }

  async function ask(paging: PageFields) {
    const answer = await myRelatives({ ...paging, hid: open_id })
    listOf(answer.data).forEach(tickAtFirst)
    return answer
  }
  const list = usePaging(ask, {
    limit: 20,
    rows: ({ data }) => listOf(data).filter(row => !same(row.is_self, 0)),
    byPages: true,
  })
  keepCurrent(list.again)

  const isChosen = ({ id }: RelativeRecord) => chosen.value.includes(String(id))
  const release = ({ id }: RelativeRecord) => (chosen.value = chosen.value.filter(one => one !== String(id)))

  function pick(row: RelativeRecord) {
    if (isChosen(row)) release(row)
    else if (most > 1 && chosen.value.length >= most) void toast(`最多可添加${most}人`)
    else chosen.value = [...chosen.value, String(row.id)]
  }

  async function remove(row: RelativeRecord) {
    if (!(await stepOn(list.again, removeRelative(row)))) return false
    void toast('删除成功')
    release(row)
    return true
  }

  const { save: submit } = useSaving(() => signIntoCamp({ id: open_id, value: chosen.value.join() }), {
    busy: '加载中',
    done: '添加成功',
    ms: 600,
  })

  return reactive({ choosing, list, isChosen, pick, remove, submit })
}
