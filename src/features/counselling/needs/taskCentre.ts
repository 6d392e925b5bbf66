import { ref } from 'vue'
import { keepCurrent } from '@/core/current'
import { useTabbedPaging } from '@/core/paging'
import { same } from '@/platform/basics'
import { usePage } from '@/platform/pages'
import { DemandListType, DemandState, needList } from './api'
import { stateName } from './records'
import { Viewer } from './routes'

const ALL = 0
const STATE_TABS = [ALL, ...Object.values(DemandState)].map(status => ({ status, name: stateName(status) || '全部' }))

const listsOf = (type: number, tabs: typeof STATE_TABS) =>
  useTabbedPaging(tabs, ({ status }, paging) => needList({ type, status, ...paging }), { keep: true, first: ALL })

/** The first two sections are lists, in the order of `Viewer`; the third is the message board. */
export function useTaskCentre() {
  const page = usePage<'/pages/Questionnaire/TaskCenter/TaskCenter'>()
  const sides = [
    listsOf(DemandListType.published, STATE_TABS),
    listsOf(
      DemandListType.claimed,
      STATE_TABS.filter(({ status }) => status !== DemandState.waiting),
    ),
  ]
  const section = ref<number>(same(page.query.is_type, Viewer.counsellor) ? Viewer.counsellor : Viewer.client)
  keepCurrent(async () => sides[section.value]?.again())

  function show(index: number) {
    section.value = index
    const side = sides[index]
    if (side && index === Viewer.counsellor) {
      side.current = 0
      void side.list.refresh()
    } else if (!side?.list.page) void side?.again()
  }

  /** A need that has changed moves from one state's list to another's. */
  function reload() {
    for (const list of sides[section.value]?.lists ?? []) if (list.page) void list.again()
  }

  return { sides, section, show, reload }
}
