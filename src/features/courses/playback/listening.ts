import { computed, onBeforeUnmount, reactive, ref } from 'vue'
import { isOk, listOf, quietly } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { currentMember } from '@/core/session'
import type { MuseItem } from '@/features/kit/columns/api'
import { viewingLog } from '@/features/kit/media/api'
import { shareLink } from '@/features/kit/sharing/links'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { miniPlayer } from '@/platform/media'
import { pages, type ThisPage, usePage } from '@/platform/pages'
import { readJson } from '@/platform/routes'
import type { CourseChapter } from './api'
import { AudioMode, isTrial } from './chapters'

const COURSE = '/pages/course/courseDetail/index'

const asChapter = (track: MuseItem): CourseChapter => ({
  id: 0,
  title: track.muse_title,
  class_thumb: track.muse_img,
  class_video: track.muse_music,
})

function chaptersFor({ query, handed }: ThisPage) {
  const given = handed('project_info')
  return listOf((same(query.type, AudioMode.oneChapter) ? [given] : given) as CourseChapter[]).filter(Boolean)
}

/** The audio player's queue: a whole course, one chapter, or a track of the meditation zone. */
export function useListening() {
  const page = usePage<'/pages/new_class/other/audioPlay'>()
  const { type, now, is_have, open_id, project_type, muse_info } = page.query
  const track = same(type, AudioMode.meditation) ? readJson<MuseItem>(muse_info) : undefined
  const queue = track ? [asChapter(track)] : chaptersFor(page)
  const position = ref(queue[Number(now)] ? Number(now) : 0)
  const current = computed(() => queue[position.value])

  if (current.value) miniPlayer.stop()

  function move(by: 1 | -1, atTheEnd: string, unpaid: string) {
    const next = queue[position.value + by]
    if (!next) void toast(atTheEnd)
    else if (next.class_video && (same(is_have, 1) || isTrial(next))) position.value += by
    else void toast(unpaid)
  }

  let look_id: Numeric = 0
  async function log() {
    if (track || !current.value) return
    const { id: project_class_id, project_id = '' } = current.value
    const answer = await quietly(viewingLog({ project_id, project_class_id, look_id }))
    if (answer && isOk(answer)) look_id = answer.look_id ?? 0
  }
  page.onHide(log)
  onBeforeUnmount(log)

  function shareData() {
    const { title, class_thumb } = current.value ?? {}
    const course = { open_id, project_type, open_type: 2, from_member_id: currentMember()?.id, t_r: Math.random() }
    const href = track ? shareLink(page.route, { muse_info: track, type }) : shareLink(COURSE, course)
    return { title, label: title, img_src: class_thumb, href }
  }

  return reactive({
    current,
    /** Opens the course of the chapters, which still has them after a reload, when this page has lost them. */
    toCourse: open_id ? () => pages.replace(COURSE, { open_id, project_type }) : undefined,
    previous: () => move(-1, '当前是第一段', '上一段是付费内容'),
    next: () => move(1, '当前是最后一段', '下一段是付费内容'),
    log,
    shareData,
  })
}
