import * as api from '@/features/courses/playback/api'
import { AudioMode, isAudioFile, READ_ALOUD } from '@/features/courses/playback/chapters'
import { viewingLog, viewingPosition } from '@/features/kit/media/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { audio, cover } from '@server/samples/addresses'
import { type Member, memberById } from '@server/world/account/members'
import { type Chapter, type Course, courseById } from '@server/world/courses/courses'
import { courseFor, mayPlay, noteWatching, owns } from '@server/world/courses/studies'
import { nextId, state } from '@server/world/state'

const muse_info = { muse_title: '林间细雨', muse_img: cover(7), muse_music: audio(1) }
examples({ '/pages/new_class/other/audioPlay': { query: { type: AudioMode.meditation, muse_info }, visitors: true } })

const chapterRow = (course: Course, chapter: Chapter, viewer?: Member): api.CourseChapter => ({
  id: chapter.id,
  project_id: course.id,
  title: chapter.title,
  name: memberById(course.teacherId)?.nickname,
  class_thumb: chapter.picture,
  class_video: mayPlay(viewer?.id, course, chapter) ? chapter.media : '',
  status: chapter.status,
  pay_type: chapter.trial ? 2 : 1,
})

answer(api.chapterList, ({ project_id, ...paging }, viewer) => {
  const course = courseFor(viewer, project_id)
  const { data, count } = paged(course?.chapters.map(chapter => chapterRow(course, chapter, viewer)) ?? [], paging)
  return { response_data: { lists: data, count } }
})

/** By "member course". */
const positions = state(() => new Map<string, api.CourseWatchPosition>())

forMembers(api.savedPosition, ({ project_id }, member) => {
  const response_data = positions().get(`${member.id} ${project_id}`)
  return response_data ? { response_data } : refuse('暂无记录', api.NOTHING_SAVED)
})

/** The chapter, if this member may play it. */
function playable(member: Member, courseId: string, chapterId: string) {
  const course = courseById(courseId)
  const chapter = course?.chapters.find(({ id }) => same(id, chapterId))
  return course && chapter && mayPlay(member.id, course, chapter) ? { course, chapter } : undefined
}

forMembers(api.savePosition, ({ project_id, project_class_id, time }, member) => {
  const { course, chapter } = playable(member, project_id, project_class_id) ?? {}
  if (!course || !chapter || !owns(member.id, course.id)) return refuse('您未购买该课程')
  const key = `${member.id} ${course.id}`
  positions().set(key, { id: positions().get(key)?.id ?? nextId(), project_class_id: chapter.id, time: Number(time) || 0 })
})

const viewings = state<{ id: number; member: number; chapter: number }[]>(() => [])

forMembers(viewingLog, ({ project_id, project_class_id, look_id }, member) => {
  const { course, chapter } = playable(member, project_id, project_class_id) ?? {}
  if (!course || !chapter) return
  const known = viewings().find(one => same(one.id, look_id) && one.member === member.id && one.chapter === chapter.id)
  const viewing = known ?? { id: nextId(), member: member.id, chapter: chapter.id }
  if (!known) viewings().push(viewing)
  // The audio player tells no positions: what it has started counts as heard.
  if (course.kind === READ_ALOUD || isAudioFile(chapter.media)) noteWatching(member.id, chapter.id, 1)
  return { look_id: viewing.id }
})

forMembers(viewingPosition, ({ project_id, class_id, currenttime, duration }, member) => {
  const chapter = playable(member, project_id, class_id)?.chapter
  if (chapter && Number(duration) > 0) noteWatching(member.id, chapter.id, Number(currenttime) / Number(duration))
})
