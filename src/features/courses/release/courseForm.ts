import { reactive, ref } from 'vue'
import { isOk, listOf } from '@/core/answers'
import type { Check } from '@/core/checks'
import { useLoading } from '@/core/loading'
import { toCny, toFen } from '@/core/money'
import { currentMember } from '@/core/session'
import type { Category } from '@/features/counselling/counsellorSearch/api'
import { dateChecks, discountFields, termsOf } from '@/features/counselling/publishing/discount'
import type { CourseDetail } from '@/features/courses/coursePage/api'
import { usePage } from '@/platform/pages'
import { courseTags, publishCourse } from './api'
import { clearLocalChapters, localChapters } from './localChapters'

const NEW_COURSE = {
  project_type: 2,
  free_type: 1,
  bargain_num: '',
  pilot_thumb: '',
  pilot_video: '',
  pilot_radio: '',
  coupon_stime: '',
  coupon_etime: '',
}
const SHORTEST_INTRODUCTION = 50

/** With `edited` that course is changed, and the chapters on the phone are left alone. */
export function useCourseForm(edited?: CourseDetail) {
  const page = usePage()
  const record = edited ?? NEW_COURSE
  const kind = record.project_type ?? NEW_COURSE.project_type

  const form = reactive({
    cover: edited?.cover_thumb || undefined,
    title: edited?.title ?? '',
    tag: { id: edited?.project_tag_id ?? '', title: edited?.tag_name ?? '' } as Category | undefined,
    is_inside_buy: edited?.is_inside_buy ?? '',
    fee: edited ? String(toCny(edited.price)) : '',
    discount: termsOf(edited ?? {}),
    content: edited?.content ?? '',
    document: { materials: edited?.materials, materialsName: edited?.materialsname },
    pictures: listOf(edited?.info_thumb),
  })
  const uploading = reactive<{ cover?: boolean; pictures?: boolean }>({})

  const tags = useLoading(
    () => courseTags({ type: kind }),
    answer => listOf(answer.response_data?.lists).map(({ id, tag_name }): Category => ({ id, title: tag_name })),
  )
  page.onLoad(tags.again)

  const chapterCount = ref(0)
  if (!edited) page.onShow(() => (chapterCount.value = localChapters()?.length ?? 0))

  const checks = (): Check[] => [
    [!uploading.cover && !uploading.pictures, '图片上传中，请稍候'],
    [form.cover, '封面图不能为空'],
    [form.title.trim(), '标题不能为空'],
    [!Number.isNaN(Number(form.fee)), '请输入正确的价格'],
    ...dateChecks(form.discount),
    [form.content, '内容介绍不能为空'],
    [form.content.length >= SHORTEST_INTRODUCTION, '内容介绍不能小于50字'],
  ]

  async function send() {
    const author = currentMember()?.id
    const answer = await publishCourse({
      ...record,
      project_tag_id: form.tag?.id ?? '',
      title: form.title,
      content: form.content,
      price: toFen(form.fee),
      cover_thumb: form.cover,
      ...(form.cover !== edited?.cover_thumb && { head_img: form.cover }),
      info_thumb: form.pictures.join(),
      project_class: JSON.stringify(edited ? null : localChapters()),
      is_inside_buy: form.is_inside_buy,
      is_bargain: edited?.is_bargain || 1,
      ...form.document,
      ...discountFields(form.discount),
    })
    // Cleared at once: an author who leaves before the page closes itself would find these chapters in their next course.
    if (!edited && isOk(answer)) clearLocalChapters(author)
    return answer
  }

  return { form, uploading, kind, tags, chapterCount, checks, send }
}
