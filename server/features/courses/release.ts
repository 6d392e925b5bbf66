import { formatTime } from '@/core/time'
import { DiscountKind } from '@/features/counselling/publishing/discount'
import type { CourseDetail } from '@/features/courses/coursePage/api'
import * as api from '@/features/courses/release/api'
import { same } from '@/platform/basics'
import { readJson } from '@/platform/routes'
import { answer, forMembers, paged, Refusal, refuse, type Sent } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { counsellorById } from '@server/world/counselling/counsellors'
import { discountFrom, discountModes } from '@server/world/counselling/discounts'
import { isDeleted } from '@server/world/counselling/shelf'
import {
  addCourse,
  allCourses,
  type Course,
  COURSE_CLASSES,
  courseById,
  groupOfferOf,
  putChapter,
  Sample,
} from '@server/world/courses/courses'
import { isAmount } from '@server/world/money/amounts'
import { earn } from '@server/world/points/tasks'

const TEACHER = '13800000002'
const NOT_YOURS = refuse('只能修改自己的课程')
const BAD_CHAPTER = refuse('课时信息不完整')

examples({
  '/pages/course/releaseCourse/index': { as: TEACHER },
  '/pages/course/releaseCourse/catalog': { query: { project_id: Sample.grouped, project_type: 2, open_id: 3 }, as: TEACHER },
  '/pages/course/releaseCourse/addVideo': { query: { type: 1, id: Sample.grouped, project_type: 2, open_id: 3 }, as: TEACHER },
})

/** A course for charity is simply a free one. */
const courseModes = (chosen?: number) => discountModes(true, chosen).filter(({ type }) => type !== DiscountKind.charity)

/** What its teacher's form needs of a course: the price before the discount, also one that hasn't begun or is over. */
export const editableFields = ({ price, classId, materials, insidersOnly, discount }: Course): Partial<CourseDetail> => ({
  price,
  project_tag_id: classId,
  tag_name: COURSE_CLASSES.find(({ id }) => id === classId)?.title,
  materialsname: materials?.name ?? '',
  is_inside_buy: insidersOnly ? api.Insiders.yes : api.Insiders.no,
  is_coupon: discount?.kind ?? DiscountKind.none,
  coupon_scale: discount?.scale ?? 0,
  coupon_stime: discount?.starts ? formatTime(discount.starts) : '',
  coupon_etime: discount?.ends ? formatTime(discount.ends) : '',
  activitytype: courseModes(discount?.kind),
})

answer(api.courseDiscountModes, () => ({ list: courseModes() }))
answer(api.courseTags, () => ({ response_data: { lists: COURSE_CLASSES.map(({ id, title }) => ({ id, tag_name: title })) } }))

function ownCourse(member: Member, id: string) {
  const course = courseById(id)
  return course?.teacherId === member.id && !isDeleted(course) ? course : undefined
}

/** Nothing where a part is missing. */
function chapterFrom(sent: Partial<api.ReleaseChapter> | null) {
  const chapter = {
    title: String(sent?.title ?? '').trim(),
    media: String(sent?.class_video ?? ''),
    sort: parseInt(`${sent?.sort}`),
  }
  return chapter.title && chapter.media && chapter.sort >= 0 ? chapter : undefined
}

const secondOf = (day: string, time: string) => Date.parse(`${day}T${time}`) / 1000 || undefined

function courseFrom(fields: Sent<api.CourseReleaseRecord>) {
  const [title, price] = [fields.title.trim(), Number(fields.price)]
  const category = COURSE_CLASSES.find(({ id }) => same(id, fields.project_tag_id))
  if (!title || !fields.cover_thumb || !fields.content) return refuse('课程信息不完整')
  if (!category) return refuse('请选择课程分类')
  if (!isAmount(price, 0)) return refuse('价格不正确')
  const terms = discountFrom(fields, price)
  if (terms instanceof Refusal) return terms
  const { kind, scale, from, until } = terms
  return {
    title,
    price,
    classId: category.id,
    tags: [category.title],
    summary: fields.content.split('\n')[0]!.slice(0, 30),
    introduction: fields.content,
    picture: fields.cover_thumb,
    pictures: fields.info_thumb.split(',').filter(Boolean),
    materials: fields.materials ? { address: fields.materials, name: fields.materialsName } : undefined,
    insidersOnly: same(fields.is_inside_buy, api.Insiders.yes),
    discount: scale ? { kind, scale, starts: secondOf(from, '00:00:00'), ends: secondOf(until, '23:59:59') } : undefined,
  }
}

forMembers(api.publishCourse, (fields, member) => {
  if (!counsellorById(member.id)) return refuse('请先完成咨询师认证')
  const edited = ownCourse(member, fields.id)
  if (fields.id && !edited) return NOT_YOURS
  const draft = courseFrom(fields)
  if (draft instanceof Refusal) return draft
  if (edited && draft.price <= (groupOfferOf(edited)?.price ?? -1)) return refuse('价格需高于拼团价')
  if (edited) return void Object.assign(edited, draft)

  const chapters = Object.values(readJson<api.ReleaseChapter[]>(fields.project_class) ?? []).map(chapterFrom)
  if (!chapters.length) return refuse('请先添加课程课时')
  if (!chapters.every(chapter => !!chapter)) return BAD_CHAPTER
  const course = addCourse({ ...draft, teacherId: member.id, kind: Number(fields.project_type) || 2 })
  for (const chapter of chapters) putChapter(course, chapter)
  return { integral: earn(member, 'offer') }
})

forMembers(api.ownChapters, ({ project_id, ...paging }, member) => {
  const course = ownCourse(member, project_id)
  if (!course) return NOT_YOURS
  const rows = course.chapters.map(({ id, title, picture, media, sort, status, trial }): api.ReleaseChapter => ({
    ...{ id, title, sort, status },
    project_id: course.id,
    class_thumb: picture,
    class_video: media,
    pay_type: trial ? api.PayType.free : api.PayType.paid,
  }))
  const { data: list, count } = paged(rows, paging)
  return { response_data: { list, count } }
})

const chapterIn = (course: Course | undefined, id: string) => course?.chapters.find(chapter => same(chapter.id, id))

forMembers(api.saveChapter, (fields, member) => {
  const course = ownCourse(member, fields.project_id)
  const before = chapterIn(course, fields.id)
  if (!course || (fields.id && !before)) return NOT_YOURS
  const chapter = chapterFrom(fields)
  if (!chapter) return BAD_CHAPTER
  putChapter(course, { ...chapter, id: before?.id, status: 1 })
})

forMembers(api.setPayType, ({ id, pay_type }, member) => {
  const course = allCourses().find(one => one.teacherId === member.id && chapterIn(one, id))
  const chapter = chapterIn(course, id)
  if (!chapter) return NOT_YOURS
  chapter.trial = same(pay_type, api.PayType.free)
  return { msg: '设置成功' }
})

forMembers(api.deleteChapter, ({ id, project_id }, member) => {
  const course = ownCourse(member, project_id)
  const chapter = chapterIn(course, id)
  if (!course || !chapter) return NOT_YOURS
  course.chapters = course.chapters.filter(other => other !== chapter)
  return { msg: '删除成功' }
})
