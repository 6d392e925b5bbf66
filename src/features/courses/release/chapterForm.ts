import { reactive } from 'vue'
import { succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import { oneAtATime } from '@/core/taps'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { type ReleaseChapter, saveChapter } from './api'
import { keepLocalChapters, localChapters } from './localChapters'

export const CHAPTER_PAGE = '/pages/course/releaseCourse/addVideo'
/** The `type` of the chapter page's route. */
export const Purpose = { add: 1, edit: 2 } as const
/** The `open_id` of a course that is published. */
const ON_SERVER = 3

export function useChapterForm() {
  const page = usePage<'/pages/course/releaseCourse/addVideo'>()
  const { type, curr_index, open_id, id: project_id, name_id } = page.query
  const onServer = same(open_id, ON_SERVER)
  const editing = same(type, Purpose.edit)
  if (editing) page.setTitle('编辑视频')

  const before = editing ? page.handed<ReleaseChapter>('info') : undefined
  const chapter = reactive({
    id: onServer ? name_id : '',
    class_thumb: '',
    class_video: '',
    ...before,
    title: String(before?.title ?? ''),
    sort: String(before?.sort ?? ''),
  })

  function saveOnPhone() {
    const list = localChapters() ?? []
    list[editing && list[Number(curr_index)] ? Number(curr_index) : list.length] = chapter
    keepLocalChapters(list)
    page.close()
  }

  async function saveOnServer() {
    const { id, title, class_thumb, class_video, sort } = chapter
    const sent = saveChapter({ id: id || undefined, project_id, title, class_thumb, class_video, sort })
    if (!succeeded(await withLoading('', sent))) return
    const tellCatalogue = page.note.saved as (() => void) | undefined
    tellCatalogue?.()
    void toast('提交成功')
    page.close(2)
  }

  const save = oneAtATime(async () => {
    const complete = passes(
      [chapter.title.trim(), '课程标题不能为空'],
      [chapter.class_video, '课程视频不能为空'],
      [chapter.sort && Number(chapter.sort) >= 0, '课程章节不正确'],
    )
    if (!complete) return
    if (onServer) await saveOnServer()
    else saveOnPhone()
  })

  return { chapter, lost: editing && !before, onServer, save }
}
