import { succeeded } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { oneAtATime } from '@/core/taps'
import { same } from '@/platform/basics'
import { agrees, toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { DELETED, saveWeeklyTime, setWeeklyTime, weeklyTime } from './api'

interface Draft {
  /** The slots, in the order of their choosing. */
  timelist: string[]
  /** Absent until some were confirmed. */
  weekdays?: number[]
}

export function toggleSlot(draft: Draft, slot: string) {
  draft.timelist = draft.timelist.includes(slot) ? draft.timelist.filter(other => other !== slot) : [...draft.timelist, slot]
}

const items = (text: unknown) => (text ? String(text).split(',') : [])

/** One weekly entry: a new one, or with `del` 99 the one that `listID` names. */
export function useEntryEditor() {
  const page = usePage<'/pages/min/creatTime/creatTime'>()
  const { page: mode, del, listID } = page.query
  const id = same(del, DELETED) ? (listID ?? '') : undefined

  const draft = useLoading(
    () => weeklyTime({ id }),
    ({ response_data: entry }): Draft | undefined =>
      entry && { timelist: items(entry.time_range), weekdays: items(entry.week).map(Number) },
  )
  if (id === undefined) draft.value = { timelist: [] }
  else page.onLoad(draft.again)

  const showTable = () => page.isOnTop() && pages.replace('/pages/min/Store-management/y-time', { page: mode })

  const save = oneAtATime(async ({ timelist: time_range, weekdays: week = [] }: Draft) => {
    if (id !== undefined && !week.length) return toast('星期不能为空')
    if (!succeeded(await withLoading('', saveWeeklyTime({ week, time_range, type: mode, id })))) return
    void toast('保存成功')
    showTable()
  })

  const remove = oneAtATime(async () => {
    if (!(await agrees({ title: '提醒', text: '你确定要删除当前时间段吗' }))) return
    const answer = await withLoading('', setWeeklyTime({ id, status: DELETED }))
    if (!succeeded(answer) || !same(answer.response_data, 1)) return
    void toast('删除成功')
    page.later(500, showTable)
  })

  return { isNew: id === undefined, draft, save, remove }
}
