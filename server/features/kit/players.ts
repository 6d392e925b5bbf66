import * as api from '@/features/kit/media/api'
import { same } from '@/platform/basics'
import { forMembers } from '@server/frame'
import { nextId, state } from '@server/world/state'

const viewings = state<{ id: number; member: number; course: string; chapter: string }[]>(() => [])

forMembers(api.viewingLog, ({ project_id: course, project_class_id: chapter, look_id }, { id: member }) => {
  if (!chapter) return
  const known = viewings().find(one => same(one.id, look_id) && one.member === member && one.chapter === chapter)
  const viewing = known ?? { id: nextId(), member, course, chapter }
  if (!known) viewings().push(viewing)
  return { look_id: viewing.id }
})

/** How far each chapter was watched, by "member course chapter". */
export const watched = state(() => new Map<string, { seconds: number; duration: number }>())

forMembers(api.viewingPosition, ({ project_id, class_id, currenttime, duration }, member) => {
  if (class_id && currenttime)
    watched().set(`${member.id} ${project_id} ${class_id}`, { seconds: +currenttime, duration: +duration })
})
