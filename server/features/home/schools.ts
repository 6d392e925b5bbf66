import { schoolInfo, schoolList, type SchoolRecord } from '@/features/home/schools/api'
import { same } from '@/platform/basics'
import { answer, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { banner, cover, video } from '@server/samples/addresses'
import { qrPicture } from '@server/samples/inline'

/** Name, programme, introduction. */
const PROGRAMMES: [string, string, string][] = [
  ['澜屿国际大学', '应用心理学硕士', '两年制在职项目，周末线上授课，每学期有一次集中研习，由导师一对一指导论文。'],
  ['北辰人文学院', '咨询心理学硕士', '课程与督导并重，在读期间完成两百小时的实习，适合希望走上咨询道路的学习者。'],
  ['青岚教育大学', '教育心理学硕士', '面向教师与家庭教育工作者，研究学习动机、课堂关系和青少年的成长。'],
  ['圣橡文理大学', '心理学博士', '三至五年的研究型项目，小班研讨，可结合自己的工作选择课题。'],
  ['南汀商学院', '组织心理学硕士', '从招聘、激励到员工关怀，学习用心理学理解团队，中文授课。'],
  ['云杉艺术学院', '表达性艺术硕士', '以绘画、音乐和舞动为媒介，在体验中学习助人的方法，无需艺术基础。'],
]

const SCHOOLS = PROGRAMMES.map(([title, programme, introduction], index): SchoolRecord => ({
  id: index + 1,
  title,
  desc: `${programme}。${introduction}`,
  icon: cover(index, 'school'),
  video: video(index + 1),
  images: [banner(index + 1, title, programme), banner(index + 3, '校园一角', '在安静的地方读书')],
  qrcode: qrPicture(`${title}招生咨询`),
}))

answer(schoolList, fields => {
  const { count, data } = paged(SCHOOLS, fields)
  return { count, list: data }
})

answer(schoolInfo, ({ id }) => {
  const info = SCHOOLS.find(school => same(school.id, id))
  return info ? { info } : refuse('学校不存在')
})

examples({ '/pages/home/school_list': { visitors: true }, '/pages/home/school_detail': { query: { id: 1 }, visitors: true } })
