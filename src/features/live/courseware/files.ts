import { computed, shallowRef } from 'vue'
import { succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { oneAtATime } from '@/core/taps'
import { chooseAndUpload } from '@/features/kit/media/chooseAndUpload'
import type { ConsoleRoom } from '@/features/live/console/consoleRoom'
import { setCourseware } from '@/features/live/scheduled/api'
import { changeSlideFile, FileStatus, type SlideFile } from '@/features/live/show/api'
import { same } from '@/platform/basics'
import { agrees, toast, withLoading } from '@/platform/feedback'

const MOST_IN_USE = 5
const DELETED = 9

/** The files with slides of a live, as its anchor handles them. The viewers are told what that changes. */
export function useSlideFiles({ courseware, group }: ConsoleRoom) {
  /** Uploaded, and not among the live's files yet. */
  const converting = shallowRef<SlideFile[]>([])

  async function reload() {
    await courseware.load()
    void courseware.show()
  }

  async function change(id: Numeric, status: 2 | 3 | 9, done: string) {
    if (!succeeded(await withLoading('加载中', changeSlideFile({ id, status })))) return
    void toast(done)
    await reload()
  }

  return {
    rows: computed(() => [...converting.value, ...courseware.files]),

    async refresh() {
      const answer = await courseware.load()
      if (answer && succeeded(answer)) void toast('列表已刷新')
    },

    use({ id }: SlideFile) {
      const { inUse } = courseware
      if (inUse.some(file => same(file.id, id))) return toast('该课件已添加')
      if (inUse.length >= MOST_IN_USE) return toast('最多只能添加5个课件')
      return change(id, FileStatus.inUse, '已使用课件')
    },

    stopUsing: ({ id }: SlideFile) => change(id, FileStatus.ready, '取消使用课件'),

    async remove(file: SlideFile) {
      const { id, title = '' } = file
      if (!(await agrees({ title: '确认删除', text: `确定要删除课件 "${title}"吗` }))) return
      // The upload still runs: it deletes the file as soon as the server has converted it.
      if (converting.value.includes(file)) converting.value = []
      else await change(id, DELETED, '已删除课件')
    },

    upload: oneAtATime(async () => {
      const file = await chooseAndUpload({ acceptTypes: ['pdf'], sizeLimit: 30 })
      const { appointmentId: appointment_id } = group.broadcast
      if (!file || !appointment_id) return
      const before = courseware.files
      converting.value = [{ id: file.address, title: file.name, status: FileStatus.converting }]
      try {
        succeeded(await setCourseware({ filepath: file.address, file_name: file.name, appointment_id }))
        await courseware.load()
        const added = courseware.files.find(({ id }) => !before.some(known => same(known.id, id)))
        if (added && !converting.value.length) await change(added.id, DELETED, '已删除课件')
      } finally {
        converting.value = []
      }
    }),
  }
}
