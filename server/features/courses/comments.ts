import { addCourseComment, type CourseComment, courseComments } from '@/features/courses/comments/api'
import { ellipsText } from '@/core/text'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { isShown, refusalTo } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { NEIGHBOUR_IDS } from '@server/world/account/townsfolk'
import { tellMember } from '@server/world/chat/notices'
import { courseById, Sample } from '@server/world/courses/courses'
import { cycle, daysAgo, nextId, state } from '@server/world/state'
import { NO_COURSE } from './courses'

examples({ '/pages/course/courseDetail/moreComment': { query: { project_id: Sample.grouped }, visitors: true } })

interface Said {
  id: number
  author: number
  text: string
}

interface Thread extends Said {
  course: number
  at: number
  /** The oldest first; `to` is the member answered. */
  replies: (Said & { to: number })[]
}

/** A comment, and the teacher's answer if there is one. */
const SEEDS: [string, string?][] = [
  ['第一节的呼吸练习很有用，今天开会前试了一次。', '能用在生活里就最好了，慢慢来。'],
  ['老师的声音很让人安心。'],
  ['请问每天要花多长时间？', '十分钟就够，断了几天也没关系。'],
  ['原来难过也是可以被允许的。'],
  ['通勤路上刚好听完一节。'],
  ['推荐给了妹妹，我们约好一起打卡。'],
  ['第二遍看，又有新的体会。'],
  ['练习不难，难的是坚持，加油。'],
  ['讲得很实在，没有大道理。'],
  ['做完练习，睡得踏实了一些。'],
  ['希望以后有进阶的内容。'],
  ['谢谢老师，陪我度过了不容易的一个月。'],
]

const seeded = (courseId: number, count: number) =>
  SEEDS.slice(0, count).map(([text, reply], index): Thread => {
    const [id, author] = [courseId * 100 + index, cycle(NEIGHBOUR_IDS, index + courseId)]
    const replies = reply ? [{ id: id + 50, author: courseById(courseId)!.teacherId, to: author, text: reply }] : []
    return { id, course: courseId, author, text, at: daysAgo(0.3 + index * 0.2), replies }
  })

/** The newest first. */
const threads = state(() => [
  ...seeded(Sample.grouped, SEEDS.length),
  ...seeded(Sample.owned, 3),
  ...seeded(Sample.timedGroup, 2),
])
const threadsOf = (courseId: string) => threads().filter(({ course, author }) => same(course, courseId) && isShown(author))

const nameOf = (memberId: number) => memberById(memberId)?.nickname
const remark = ({ id, author, text }: Said) => ({ id, member_id: author, name: nameOf(author), content: text })

const commentRow = (thread: Thread): CourseComment => ({
  ...remark(thread),
  head_img: memberById(thread.author)?.head_img,
  created_time: thread.at,
  child: thread.replies
    .filter(({ author }) => isShown(author))
    .map(reply => ({ ...remark(reply), feather_name: nameOf(reply.to) })),
})

answer(courseComments, ({ project_id, ...paging }) => {
  const { data, count } = paged(threadsOf(project_id), paging)
  return { response_data: { lists: data.map(commentRow), count } }
})

forMembers(addCourseComment, ({ project_id, content, comment_pid }, member) => {
  const course = courseById(project_id)
  if (!course) return NO_COURSE
  const refusal = refusalTo(member.id, course.teacherId)
  if (refusal) return refusal
  if (!content.trim()) return refuse('评论内容不能为空')
  const said = { id: nextId(), author: member.id, text: content }
  const tell = (id: number, did: string) => {
    const page = routeText('/pages/course/courseDetail/moreComment', { project_id: course.id })
    const text = `${member.nickname}${did}：${ellipsText(content, 50)}`
    if (id !== member.id) tellMember(id, { title: '收到新的评论', text }, page)
  }
  const tellTeacher = () => tell(course.teacherId, `评论了《${course.title}》`)
  if (!Number(comment_pid)) {
    tellTeacher()
    return void threads().unshift({ ...said, course: course.id, at: daysAgo(0), replies: [] })
  }

  for (const thread of threadsOf(project_id)) {
    const answered = [thread, ...thread.replies].find(({ id, author }) => same(id, comment_pid) && isShown(author))
    if (!answered) continue
    tell(answered.author, `回复了您在《${course.title}》的评论`)
    if (answered.author !== course.teacherId) tellTeacher()
    return void thread.replies.push({ ...said, to: answered.author })
  }
  return refuse('该评论已删除')
})
