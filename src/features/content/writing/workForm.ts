import { reactive, ref } from 'vue'
import { useSaving } from '@/core/saving'
import type { OwnVideo } from '@/features/content/works/api'
import type PublishedNotice from '@/features/kit/notices/PublishedNotice.vue'
import { same } from '@/platform/basics'
import { usePage } from '@/platform/pages'
import { publishWork, WorkKind } from './api'

/** To this many pixels a video's cover is cut; a course's stays as it is. */
export const UPRIGHT = { width: 702, height: 1032 }

/** A new video work, or the stored one that the page was handed: all of its fields go back. */
export function useWorkForm(news: () => InstanceType<typeof PublishedNotice> | null) {
  const stored = usePage().handed<OwnVideo>('info')
  const form = reactive({
    type: same(stored?.z_type, 2) ? WorkKind.course : (WorkKind.video as number),
    video: stored?.thumb1 ?? '',
    /** One at most. */
    covers: stored?.thumb2 ? [stored.thumb2] : [],
    title: stored?.title ?? '',
    info: stored?.info ?? '',
  })
  const uploading = ref<boolean>()

  const { save, saved } = useSaving(
    () =>
      publishWork({
        ...stored,
        id: stored?.id ?? '',
        type: form.type,
        thumb_type: 0,
        thumb1: form.video,
        thumb2: form.covers[0]!,
        thumb3: '',
        title: form.title,
        info: form.info,
      }),
    {
      busy: '发布中',
      checks: () => [
        [form.info.trim(), '描述不能为空'],
        [form.title.trim(), '标题不能为空'],
        [form.video, '视频不能为空'],
        [!uploading.value, '封面正在上传，请稍候'],
        [form.covers[0], '视频封面不能为空'],
      ],
      accepted: answer => news()?.tell(answer),
      ms: ({ intdata }) => (same(intdata?.code, 1) ? 2500 : 2000),
    },
  )
  return { form, uploading, save, saved }
}
