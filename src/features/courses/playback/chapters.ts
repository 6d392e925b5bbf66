import { same } from '@/platform/basics'
import type { CourseChapter } from './api'

/** The `project_type` of a course that is audio throughout. */
export const READ_ALOUD = 4

/** `type` of the audio player's route; without one it plays a whole course. */
export const AudioMode = { oneChapter: 1, meditation: 99 } as const

export const isApproved = (chapter: CourseChapter) => same(chapter.status, 1)
export const isTrial = (chapter: CourseChapter) => same(chapter.pay_type, 2)
export const isAudioFile = (address = '') => /\.(mp3|m4a|amr)$/i.test(address)
