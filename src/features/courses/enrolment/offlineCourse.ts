import { computed, reactive, ref } from 'vue'
import { quietly, SILENT } from '@/core/answers'
import { keepCurrent, stepOn } from '@/core/current'
import { useLoading } from '@/core/loading'
import { refreshMember } from '@/core/memberRecord'
import { currentMember, signedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { shareLink } from '@/features/kit/sharing/links'
import { same } from '@/platform/basics'
import { usePage } from '@/platform/pages'
import { offlineCourseDetail, retrain } from './api'
import { ENROLLED, fromCourse, ofProject, ofRebooking, type Sale } from './sales'

const PROJECT = 2

interface Road {
  begin(sale: Sale): unknown
  tell(words: string): unknown
}

/** An offline course as its page was opened: to enrol, to enrol with a retrain right, or to move an enrolment to it. */
export function useOfflineCourse(road: () => Road | null) {
  const page = usePage<'/pages/min/Organizer/item'>()
  const { id, rid = 0, tt = 0, from_member_id = 0, order_id = 0, change_id = 0 } = page.query
  const rebooking = ref(same(page.query.idRebook, 1))
  const retrains = Number(rid) > 0

  const detail = useLoading(
    () => offlineCourseDetail({ id, type: tt, ...(rebooking.value ? { order_id, old_project_id: change_id } : { order_id: 0 }) }),
    ({ data, quarni_id }) => data && { ...data, quarni_id },
  )
  /** Not every link to a project says so. */
  const isProject = computed(() => [tt, detail.value?.tt].some(kind => same(kind, PROJECT)))
  keepCurrent(detail.again)
  page.onShow(() => quietly(refreshMember(SILENT)))

  const enrol = oneAtATime(async () => {
    const course = detail.value
    if (!course || !signedIn()) return
    if (rebooking.value) return road()?.begin(ofRebooking(course, order_id, change_id))
    if (!retrains) return road()?.begin((isProject.value ? ofProject : fromCourse)(course, from_member_id))
    if (await stepOn(detail.again, retrain({ pid: course.id ?? 0, rid }))) road()?.tell(ENROLLED)
  })

  function enrolled() {
    rebooking.value = false
    return detail.again()
  }

  const shareData = () =>
    signedIn()
      ? {
          title: detail.value?.title,
          label: detail.value?.title,
          img_src: detail.value?.thumb,
          href: shareLink(page.route, {
            id: detail.value?.id,
            from_member_id: currentMember()?.id,
            tt: isProject.value ? PROJECT : 0,
          }),
        }
      : undefined

  return reactive({ detail, rebooking, isProject, retrains, enrol, enrolled, shareData })
}

export type OfflineCoursePage = ReturnType<typeof useOfflineCourse>
