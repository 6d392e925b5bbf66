import { formatTime } from '@/core/time'
import { kindOf } from '@/features/account/certificationCentre/kinds'
import { QUALIFICATIONS } from '@/features/counselling/counsellors/qualifications'
import * as api from '@/features/courses/certificates/api'
import { same } from '@/platform/basics'
import { answer, app, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { certificate, cover } from '@server/samples/addresses'
import { certificatePicture } from '@server/samples/emblems'
import { type Member, memberById } from '@server/world/account/members'
import { type Course, courseById, Sample } from '@server/world/courses/courses'
import { certificatesOf, issue, issued, pictureOf } from '@server/world/courses/exams'
import { SampleExam } from '@server/world/courses/examSeeds'
import { scheduleOf, studiesOf } from '@server/world/courses/studies'
import { daysAgo, state } from '@server/world/state'

const TASKS = 3
const NOT_EARNED = refuse('尚未获得该证书')
const NOT_ENROLLED = refuse('您不是该课程的学员')

const studentId = (memberId: number, courseId: number) => memberId * 1_000_000 + courseId
const SEEDED_STUDENT = studentId(1, Sample.practical)
const SEEDED_PHOTOS = [11, 12, 13, 14, 15].map(n => cover(n))

examples({
  '/pages/min/writeWork/xiazaizhengshu': { query: { id: SampleExam.passed } },
  '/pages/min/writeWork/cert-it/cert-it': { query: { member_id: 2 }, visitors: true },
  '/pages/min/writeWork/tijiaozuoye': { query: { certificate_id: Sample.practical, student_id: SEEDED_STUDENT } },
  '/pages/min/writeWork/tijiaolist': { query: { student_id: SEEDED_STUDENT } },
  '/pages/min/writeWork/zuoyexiangqing': { query: { item: { thumbs: SEEDED_PHOTOS } } },
})

/** The newest first. */
const homework = state(() => [{ student: SEEDED_STUDENT, at: daysAgo(3.2), photos: SEEDED_PHOTOS }])
const homeworkOf = (student: unknown) => homework().filter(one => same(one.student, student))

const practicalCourses = (member: Member) =>
  studiesOf(member.id)
    .map(study => courseById(study.course)!)
    .filter(course => course.practical)

/** The course in which this member is that student. */
const courseOfStudent = (member: Member, student: string) =>
  practicalCourses(member).find(course => same(studentId(member.id, course.id), student))

function homeworkRow(course: Course, member: Member): api.CertificateRecord {
  const student_id = studentId(member.id, course.id)
  return {
    id: course.id,
    student_id,
    title: course.title,
    thumb: course.picture,
    status: 1,
    c_task: TASKS,
    count: homeworkOf(student_id).length,
    nickname: memberById(course.teacherId)?.nickname,
    progress: `${scheduleOf(member.id, course)}%`,
  }
}

forMembers(api.certificateList, ({ status, ...paging }, member) => {
  const certificates = certificatesOf(member).map(({ id, title, earned }): api.CertificateRecord => ({
    id,
    title,
    thumb: cover(id, 'course'),
    certificate: pictureOf(member, id),
    is_lock: earned ? 2 : 1,
  }))
  const rows = same(status, api.Listed.homework) ? practicalCourses(member).map(one => homeworkRow(one, member)) : certificates
  const { data: lists, count } = paged(rows, paging)
  return { response_data: { lists, count, true: certificates.filter(row => row.certificate).length } }
})

forMembers(api.certificateDetail, ({ id }, member) => {
  const earned = certificatesOf(member).find(one => same(one.id, id) && one.earned)
  if (!earned) return NOT_EARNED
  const picture = pictureOf(member, earned.id)
  return {
    response_data: {
      id: earned.id,
      title: earned.title,
      info: '恭喜你完成学习，并通过了考试',
      certificate: picture,
      thumb: certificate(earned.id, earned.title),
      is_generate: picture ? 2 : 1,
      bottom_info: ['证书上的姓名取自实名认证，未认证时使用昵称。', '长按证书也可以下载。'],
    },
  }
})

forMembers(api.drawCertificate, ({ id }, member) => {
  const picture = issue(member, Number(id))
  return picture ? { info: { certificate: picture } } : NOT_EARNED
})

app.get('/local/certificates/:file', context => {
  const found = issued().find(({ file }) => file === context.req.param('file'))
  if (!found) return context.notFound()
  const drawing = certificatePicture(found.number, { ...found, day: formatTime(found.at) })
  return context.body(drawing, 200, { 'content-type': 'image/svg+xml' })
})

answer(api.counsellorCertificates, ({ member_id }) => {
  const counsellor = memberById(member_id)
  if (!counsellor) return refuse('用户不存在')
  const held = counsellor.verify_types.map(Number)
  return {
    lists: held.map(code => ({
      verif_type: QUALIFICATIONS[code] ?? kindOf(code).title,
      certificate: certificate(counsellor.id * 10 + code),
    })),
  }
})

forMembers(api.handInHomework, ({ thumbs, certificate_id, student_id }, member) => {
  const course = courseOfStudent(member, student_id)
  if (!course || !same(course.id, certificate_id)) return NOT_ENROLLED
  const photos = thumbs.split(',').filter(Boolean)
  if (!photos.length) return refuse('不可提交空内容！')
  homework().unshift({ student: Number(student_id), at: daysAgo(0), photos })
  return { msg: '提交成功' }
})

forMembers(api.homeworkSubmissions, ({ student_id, page }, member) => {
  if (!courseOfStudent(member, student_id)) return NOT_ENROLLED
  const rows = homeworkOf(student_id).map(({ at, photos }) => ({
    created_time: formatTime(at, 'YYYY-MM-DD HH:MM'),
    thumbs: photos,
  }))
  return { response_data: { list: paged(rows, { page }).data } }
})
