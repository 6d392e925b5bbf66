import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { isOk, listOf, quietly } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { currentMember } from '@/core/session'
import { viewingPosition } from '@/features/kit/media/api'
import type SunnyVideo from '@/features/kit/media/SunnyVideo.vue'
import type { Position } from '@/features/kit/media/viewingReport'
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { miniPlayer } from '@/platform/media'
import { pages, usePage } from '@/platform/pages'
import { routeText } from '@/platform/routes'
import { chapterList, type CourseChapter, type CourseWatchPosition, NOTHING_SAVED, savedPosition, savePosition } from './api'
import { AudioMode, isApproved, isAudioFile, READ_ALOUD } from './chapters'

interface PlayedCourse {
  is_have?: Numeric
  member_id?: Numeric
  project_type?: Numeric
  pilot_radio?: string
  pilot_thumb?: string
  cover_thumb?: string
}

export type Playback = ReturnType<typeof useCoursePlayback>

/** A course's chapters and which of them plays. The page places `<SunnyVideo v-bind="playback.video" />`, which `player` gives. */
export function useCoursePlayback(
  project_id: Numeric | undefined,
  course: () => PlayedCourse | undefined,
  player: () => InstanceType<typeof SunnyVideo> | null,
) {
  const page = usePage()
  const chapters = useLoading(
    () => chapterList({ project_id, page: 1, num: 1000 }),
    answer => listOf(answer.response_data?.lists),
  )
  const currentId = ref<Numeric>()
  const saved = shallowRef<CourseWatchPosition>()
  let position: Position | undefined

  const owned = computed(() => same(course()?.is_have, 1))
  const readAloud = computed(() => same(course()?.project_type, READ_ALOUD))
  const teaches = computed(() => !!currentMember() && same(currentMember()?.id, course()?.member_id))
  const all = computed(() => chapters.value ?? [])
  const listed = computed(() => all.value.filter(chapter => teaches.value || isApproved(chapter)))
  const current = computed(() => all.value.find(chapter => same(chapter.id, currentId.value)))
  const whichCourse = () => ({ open_id: project_id, project_type: course()?.project_type })

  function report() {
    const { currentTime: currenttime = '', duration = '' } = position ?? {}
    const class_id = (current.value ?? all.value[0])?.id ?? ''
    if (project_id) void quietly(viewingPosition({ project_id, class_id, currenttime, duration }))
  }

  function listenTo(chapter: CourseChapter) {
    const query = { now: listed.value.indexOf(chapter), is_have: Number(owned.value), ...whichCourse() }
    const [type, project_info] = readAloud.value ? [undefined, listed.value] : [AudioMode.oneChapter, chapter]
    pages.open('/pages/new_class/other/audioPlay', { ...query, type }, { note: { project_info } })
  }

  /** Makes a chapter the current one. False for sound, which plays in the audio player and not in the video player. */
  function select(chapter: CourseChapter) {
    if (chapter !== current.value && position) {
      report()
      position = undefined
    }
    currentId.value = chapter.id
    const heard = readAloud.value || isAudioFile(chapter.class_video)
    if (heard && page.isOnTop()) listenTo(chapter)
    return !heard
  }

  function choose(chapter: CourseChapter) {
    if (owned.value) select(chapter)
    else void toast(readAloud.value ? '您未购买该本书暂无法观看！' : '您未购买该课程暂无法观看！')
  }

  function play(chapter: CourseChapter) {
    if (select(chapter)) void player()?.changePlay()
  }

  function moveOn() {
    const next = current.value && listed.value[listed.value.indexOf(current.value) + 1]
    if (owned.value && next) play(next)
  }

  async function resume() {
    const answer = await quietly(savedPosition({ project_id }))
    if (!answer) return
    if (isOk(answer)) saved.value = answer.response_data
    const chapter = same(answer.code, NOTHING_SAVED)
      ? listed.value[0]
      : listed.value.find(({ id }) => same(id, saved.value?.project_class_id))
    // The member may have chosen a chapter meanwhile.
    if (chapter && !current.value) select(chapter)
  }
  watch(
    () => !!course() && all.value.length > 0,
    () => owned.value && page.later(200, resume),
    { once: true },
  )

  let inSmallWindow = false
  const pause = () => void (inSmallWindow || player()?.changePause())

  page.onHide(() => {
    report()
    pause()
  })
  page.onBack(() => {
    const playing = player()?.video
    if (!playing || playing.paused) return
    const { currentTime: time } = playing
    void quietly(savePosition({ project_id, project_class_id: currentId.value, time, id: saved.value?.id ?? 0 }))
    inSmallWindow = owned.value && device.platform !== 'ios' && miniPlayer.supported()
    if (inSmallWindow) void quietly(miniPlayer.start(playing, routeText(page.route, whichCourse())))
  })

  const video = computed(() => ({
    src: current.value ? current.value.class_video : course()?.pilot_radio || all.value[0]?.class_video,
    title: current.value?.title,
    poster: course()?.pilot_thumb || course()?.cover_thumb,
    obj_info: current.value,
    seekTime: current.value && same(current.value.id, saved.value?.project_class_id) ? Number(saved.value?.time) || 0 : 0,
    onPlay: miniPlayer.stop,
    onTimeupdate: (now: Position) => (position = now),
    onVideoEnded: moveOn,
  }))

  return reactive({ chapters, all, listed, current, owned, teaches, readAloud, video, choose, play, pause })
}
