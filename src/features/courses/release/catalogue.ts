import { succeeded } from '@/core/answers'
import { usePaging } from '@/core/paging'
import { oneAtATime, singleTap } from '@/core/taps'
import { same } from '@/platform/basics'
import { agrees, toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { deleteChapter, ownChapters, PayType, type ReleaseChapter, setPayType } from './api'
import { CHAPTER_PAGE, Purpose } from './chapterForm'
import { keepLocalChapters, localChapters } from './localChapters'

/** The chapters of a published course, or without a course those on the phone. */
export function useChapterList() {
  const page = usePage<'/pages/course/releaseCourse/catalog'>()
  const { project_id, project_type = '', open_id = 0 } = page.query
  const onServer = !!project_id && project_id !== '0'

  const fromPhone = async (): ReturnType<typeof ownChapters> => ({
    code: 1,
    response_data: { list: localChapters() ?? [], count: 0 },
  })
  const list = usePaging(paging => (onServer ? ownChapters({ project_id, ...paging }) : fromPhone()), {
    num: 10,
    refused: reason => toast(`错误：${reason}`),
    whole: !onServer,
  })

  // The server's chapters are read again only after one was saved. Mostly saving closes this page too.
  let outdated = true
  page.onShow(() => {
    if (onServer && !outdated) return
    outdated = false
    return list.again()
  })

  // A chapter holds the address of media that is paid for or unpublished: it stays out of the browser's history.
  const openChapter = (query: object, info?: ReleaseChapter) =>
    pages.open(
      CHAPTER_PAGE,
      { open_id, id: onServer ? project_id : '', project_type, ...query },
      { note: { info, saved: () => (outdated = true) } },
    )
  const add = () => openChapter({ type: Purpose.add })
  const edit = (chapter: ReleaseChapter, curr_index: number) =>
    openChapter({ type: Purpose.edit, curr_index, name_id: chapter.id }, chapter)

  async function switchPayType(chapter: ReleaseChapter) {
    const pay_type = same(chapter.pay_type, PayType.paid) ? PayType.free : PayType.paid
    const answer = await setPayType({ id: chapter.id, pay_type })
    if (!succeeded(answer)) return
    chapter.pay_type = pay_type
    void toast(answer.msg ?? '')
  }

  async function removeOnServer(chapter: ReleaseChapter) {
    const answer = await deleteChapter({ id: chapter.id, project_id })
    if (!succeeded(answer)) return
    list.drop(chapter)
    void toast(answer.msg ?? '')
  }

  function removeOnPhone(chapter: ReleaseChapter) {
    list.drop(chapter)
    keepLocalChapters(list.rows)
    void toast('删除成功！')
  }

  const remove = oneAtATime(async (chapter: ReleaseChapter) => {
    if (await agrees(`确定删除“${chapter.title}”吗？`)) await (onServer ? removeOnServer : removeOnPhone)(chapter)
  })

  return {
    list,
    add,
    edit,
    switchPayType: singleTap(switchPayType),
    remove,
  }
}
