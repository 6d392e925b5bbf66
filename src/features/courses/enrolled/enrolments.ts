/** What a member can do with the seats that they have. */
import { reactive, shallowRef } from 'vue'
import { listOf, SILENT } from '@/core/answers'
import { keepCurrent, stepOn } from '@/core/current'
import { useLoading } from '@/core/loading'
import { inCny } from '@/core/money'
import { usePaging } from '@/core/paging'
import { currentMember, signedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { myOfflineCourses } from '@/features/courses/cards/api'
import { refundNotes } from '@/features/courses/enrolment/api'
import { Pressed } from '@/features/kit/notices/boxes'
import { shareLink } from '@/features/kit/sharing/links'
import type { ShareData } from '@/features/kit/sharing/share'
import { same } from '@/platform/basics'
import { agrees, toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { boughtProjects, cancelEnrolment } from './api'
import type { SignUpRow } from '@/features/courses/records/rows'
import { Act } from '@/features/courses/records/signUps'

interface Boxes {
  onShowBox(name: 'user_massage_tong'): void
  onHideBox(name: 'user_massage_tong'): void
}

export function useEnrolments(boxes: () => Boxes | null, share: () => { toggleMask(): void } | null) {
  const list = usePaging(paging => myOfflineCourses({ ...paging, keywords: '' }), { limit: 20 })
  const projects = useLoading(boughtProjects, answer => listOf(answer.list), SILENT)
  /** The server's rules of cancelling. */
  const rules = useLoading(
    () => refundNotes({}),
    answer => listOf(answer.data),
    SILENT,
  )
  usePage().onLoad(rules.again)
  /** The row that the box is about. */
  const asked = shallowRef<SignUpRow>({})
  const shared = shallowRef<ShareData>()

  const load = () => Promise.all([list.again(), projects.again()])
  keepCurrent(load)

  function agreesToCancel({ title, name2, price }: SignUpRow) {
    const whose = name2 ? `${name2}在` : ''
    const back = Number(price) ? `${inCny(price)} 将原路退回。` : '用掉的名额或券会退回。'
    const question = `放弃${whose}“${title ?? ''}”的席位吗？${back}`
    const text = [question, '', ...listOf(rules.value)].join('\n')
    return agrees({ title: '取消报课', text, ok: '取消报课', cancel: '再想想' })
  }

  const cancel = oneAtATime(async (row: SignUpRow) => {
    // Nobody is asked about a course that its sponsor has called off: there is no seat to give up.
    if (same(row.pstatus, 1) && !(await agreesToCancel(row))) return
    if (await stepOn(load, cancelEnrolment({ order_id: row.order_id ?? 0 }))) void toast('取消成功')
  })

  function shareRow({ start_time, title, thumb, pid }: SignUpRow) {
    if (!signedIn()) return
    const href = shareLink('/pages/min/Organizer/item', { id: pid, from_member_id: currentMember()?.id })
    shared.value = { title: `开课时间：${start_time ?? ''}`, label: title, img_src: thumb, href }
    share()?.toggleMask()
  }

  function act(code: number, row: SignUpRow) {
    asked.value = row
    if (code === Act.cancel) return cancel(row)
    if (code === Act.rebook) return boxes()?.onShowBox('user_massage_tong')
    if (code === Act.share) return shareRow(row)
    return pages.open('/pages/min/Organizer/order_m/o_item', { id: row.id, type: row.type })
  }

  function answered(code: number) {
    boxes()?.onHideBox('user_massage_tong')
    const { pid, order_id } = asked.value
    if (code === Pressed.no) pages.open('/pages/min/Organizer/index/index', { type: 1, change_id: pid, is_open: 0, order_id })
  }

  return reactive({ list, projects, asked, shared, act, answered })
}
