import { isOk, listOf, quietly, SILENT, succeeded } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { oneAtATime } from '@/core/taps'
import { chooseAndUpload } from '@/features/kit/media/chooseAndUpload'
import { agrees, toast, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import {
  boardDocuments,
  conversionOf,
  convertDocument,
  deleteBoardDocument,
  TranscodeStatus,
  type WhiteboardFileRecord,
} from './api'

const ASKED_EVERY = 2000
const { done, failed } = TranscodeStatus
const ENDED: number[] = [done, failed]

const statusOf = ({ transcode_status }: WhiteboardFileRecord) => Number(transcode_status)
export const isUsable = (document: WhiteboardFileRecord) => statusOf(document) === done

export function statusText(document: WhiteboardFileRecord) {
  const { transcode_progress = 0 } = document
  const words: Record<number, string> = {
    [TranscodeStatus.running]: `转码中 ${transcode_progress}%`,
    [done]: '转码完成',
    [failed]: '转码失败',
  }
  return words[statusOf(document)] ?? '待转码'
}

/** A room's documents for the board. Each that isn't ready yet is asked about until it is. */
export function useDocuments(room_id: string) {
  const page = usePage()
  const list = useLoading(
    () => boardDocuments({ room_id }),
    ({ data }) => listOf(data),
    { ...SILENT, refused: () => toast('获取列表失败') },
  )
  const followed = new Set<string>()

  function follow({ task_id }: WhiteboardFileRecord) {
    if (followed.has(task_id)) return
    followed.add(task_id)
    const stop = page.every(ASKED_EVERY, async () => {
      const answer = await quietly(conversionOf({ task_id }))
      if (!answer || !followed.has(task_id)) return
      const { data } = answer
      const status = isOk(answer) && data ? statusOf(data) : undefined
      if (data) list.value = list.value?.map(one => (one.task_id === task_id ? { ...one, ...data } : one))
      if (status !== undefined && !ENDED.includes(status)) return
      stop()
      followed.delete(task_id)
      if (status !== undefined) void toast(status === done ? '转码成功' : '转码失败')
    })
  }

  async function load() {
    await list.again()
    list.value?.filter(one => !ENDED.includes(statusOf(one))).forEach(follow)
  }

  return {
    list,
    load,

    upload: oneAtATime(async () => {
      const file = await chooseAndUpload({ acceptTypes: ['pdf', 'ppt', 'pptx', 'doc', 'docx'], sizeLimit: 30 })
      if (!file) return
      void toast('上传成功', { icon: 'success' })
      const answer = await convertDocument({ file_url: file.address, file_name: file.name, room_id })
      if (succeeded(answer)) void toast('转码任务已创建', { icon: 'success' })
      await load()
    }),

    async remove({ id }: WhiteboardFileRecord) {
      if (!(await agrees({ title: '确认删除', text: '确定要删除这个课件吗？' }))) return
      if (!succeeded(await withLoading('', deleteBoardDocument({ id })))) return
      void toast('删除成功', { icon: 'success' })
      await load()
    },
  }
}
