/** What a member can do with the seats that they have. */
import { reactive, ref, shallowRef } from 'vue'
import { isOk, listOf, quietly, SILENT } from '@/core/answers'
import { keepCurrent, stepOn } from '@/core/current'
import { useLoading } from '@/core/loading'
import { usePaging } from '@/core/paging'
import { currentMember, signedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { myOfflineCourses } from '@/features/courses/cards/api'
import { refundNotes } from '@/features/courses/enrolment/api'
import { Pressed } from '@/features/kit/notices/boxes'
import { shareLink } from '@/features/kit/sharing/links'
import type { ShareData } from '@/features/kit/sharing/share'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { boughtProjects, cancelEnrolment } from './api'
import type { SignUpRow } from '@/features/courses/records/rows'
import { Act } from '@/features/courses/records/signUps'

interface Boxes {
  onShowBox(name: 'user_massage' | 'user_massage_tong'): void
  onHideBox(name: 'user_massage' | 'user_massage_tong'): void
}

export function useEnrolments(boxes: () => Boxes | null, share: () => { toggleMask(): void } | null) {
  const list = usePaging(paging => myOfflineCourses({ ...paging, keywords: '' }), { limit: 20 })
  const projects = useLoading(boughtProjects, answer => listOf(answer.list), SILENT)
  const rules = ref<string[]>([])
  /** The row that a box is about. */
  const asked = shallowRef<SignUpRow>({})
  const shared = shallowRef<ShareData>()

  const load = () => Promise.all([list.again(), projects.again()])
  keepCurrent(load)

  async function learnRules() {
    const answer = await quietly(refundNotes({}))
    if (answer && isOk(answer)) rules.value = listOf(answer.data)
  }

  const cancel = oneAtATime(async () => {
    if (await stepOn(load, cancelEnrolment({ order_id: asked.value.order_id ?? 0 }))) void toast('取消成功')
  })

  async function askToCancel(row: SignUpRow) {
    // What its sponsor has called off goes back whole: the rules say nothing about it.
    if (!same(row.pstatus, 1)) return cancel()
    if (!rules.value.length) await learnRules()
    boxes()?.onShowBox('user_massage')
  }

  function shareRow({ start_time, title, thumb, pid }: SignUpRow) {
    if (!signedIn()) return
    const href = shareLink('/pages/min/Organizer/item', { id: pid, from_member_id: currentMember()?.id })
    shared.value = { title: `开课时间：${start_time ?? ''}`, label: title, img_src: thumb, href }
    share()?.toggleMask()
  }

  function act(code: number, row: SignUpRow) {
    asked.value = row
    if (code === Act.cancel) return askToCancel(row)
    if (code === Act.rebook) return boxes()?.onShowBox('user_massage_tong')
    if (code === Act.share) return shareRow(row)
    return pages.open('/pages/min/Organizer/order_m/o_item', { id: row.id, type: row.type })
  }

  function answered(code: number) {
    boxes()?.onHideBox('user_massage')
    boxes()?.onHideBox('user_massage_tong')
    const { pid, order_id } = asked.value
    if (code === Pressed.main) return cancel()
    if (code === Pressed.no) pages.open('/pages/min/Organizer/index/index', { type: 1, change_id: pid, is_open: 0, order_id })
  }

  return reactive({ list, projects, rules, asked, shared, act, answered })
}
