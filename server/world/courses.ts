import { same } from '@/platform/basics'
import { cover } from '../samples/addresses'
import type { Category } from './counsellors'
import { cycle, daysAgo, state } from './state'
import { COUNSELLOR_IDS } from './townsfolk'

export const COURSE_CLASSES: Category[] = ['情绪减压', '亲密关系', '亲子教育', '职场成长', '催眠冥想'].map((title, index) => ({
  id: index + 1,
  title,
}))

export interface Course {
  id: number
  /** A counsellor's id. */
  teacherId: number
  classId: number
  title: string
  summary: string
  picture: string
  /** The `project_type`. */
  kind: number
  medium: 'audio' | 'video'
  tags: string[]
  lessons: number
  /** In fen; 0 is free. */
  price: number
  sold: number
  views: number
  /** Unix seconds. */
  published: number
}

/** Class, title, summary, price. */
const COURSES: [number, string, string, number][] = [
  [1, '21 天情绪自愈课', '每天十分钟，学会觉察、接纳和表达情绪。', 9900],
  [5, '催眠入门十二讲', '从原理到练习，认识一种专注而放松的状态。', 19_900],
  [5, '七天好眠计划', '七段睡前引导，陪你把一天轻轻放下。', 0],
  [2, '亲密关系沟通课', '把指责换成请求，让彼此重新听见。', 12_900],
  [3, '读懂青春期', '写给十到十八岁孩子父母的陪伴指南。', 15_900],
  [4, '告别职场内耗', '把力气用在事情上，而不是和自己较劲。', 6900],
  [1, '与焦虑做朋友', '八个可以随身携带的安心练习。', 1999],
  [5, '正念冥想基础', '从一次呼吸开始，回到此时此刻。', 0],
  [2, '走出失恋的十堂课', '好好告别，也好好重新开始。', 4900],
  [3, '不吼不叫的养育', '先安顿自己，再回应孩子。', 8900],
  [4, '拖延心理学', '看见拖延背后的情绪，迈出最小的一步。', 2990],
  [1, '自我关怀练习册', '学着成为自己最可靠的朋友。', 5900],
  [5, '自我催眠与深度放松', '一套在家就能做的身心放松方法。', 29_900],
  [2, '婚姻保鲜指南', '在柴米油盐里，留住两个人的时间。', 16_800],
  [3, '考前家庭减压课', '大考之前，全家一起稳住。', 990],
  [4, '高情商表达', '开会、汇报和拒绝，都可以从容一点。', 7900],
  [1, '五分钟减压小站', '通勤路上就能听完的减压练习。', 0],
  [2, '依恋类型与爱的模式', '明白自己为什么总在同一个地方受伤。', 11_900],
  [3, '陪孩子认识情绪', '用故事和游戏，给感受起个名字。', 3900],
  [5, '倾听师成长营', '系统学习倾听、共情与提问。', 59_900],
]

/** Ids 1 to 20. The first twelve counsellors teach; member 2 has course 1 and member 3 course 2. */
export const courses = state(() =>
  COURSES.map(([classId, title, summary, price], index): Course => ({
    id: index + 1,
    teacherId: cycle(COUNSELLOR_IDS.slice(0, 12), index),
    classId,
    title,
    summary,
    picture: cover(index + 2),
    kind: cycle([2, 3, 4, 1, 5], index),
    medium: index % 3 === 2 ? 'audio' : 'video',
    tags: [COURSE_CLASSES[classId - 1]!.title, cycle(['入门', '系统课', '随时听', '带练习'], index)],
    lessons: cycle([21, 12, 7, 10, 16, 8], index),
    price,
    sold: 86 + ((index * 431) % 2400),
    views: 2600 + ((index * 1777) % 18_000),
    published: daysAgo(3 + index * 6),
  })),
)

export const courseById = (id: unknown) => courses().find(course => same(course.id, id))

export interface OfflineCourse {
  id: number
  teacherId: number
  title: string
  picture: string
  organiser: string
  address: string
  /** Unix seconds. */
  starts: number
  days: number
  /** In fen. */
  price: number
  /** The online course that comes with it; 0 for none. */
  giftCourseId: number
  /** Members' ids. */
  enrolled: number[]
}

/** Title, organiser, address, days until it starts, price. */
const OFFLINE_COURSES: [string, string, string, number, number][] = [
  ['催眠技术三日工作坊', '知远催眠中心', '北京市东城区青禾路 18 号 3 层', 5, 298_000],
  ['正念减压周末营', '听松心理工作室', '上海市徐汇区梧桐里 6 号', 16, 128_000],
  ['父母成长沙龙', '小橡树家庭中心', '广州市天河区榕荫街 27 号', 30, 0],
  ['绘画疗愈体验日', '湖畔心语咨询中心', '杭州市西湖区桂雨巷 9 号', -1, 39_900],
]

/** Ids from 301. The client is enrolled in the first. */
export const offlineCourses = state(() =>
  OFFLINE_COURSES.map(([title, organiser, address, daysLeft, price], index): OfflineCourse => ({
    id: 301 + index,
    teacherId: COUNSELLOR_IDS[index + 1]!,
    title,
    picture: cover(index * 3 + 1),
    organiser,
    address,
    starts: daysAgo(-daysLeft - 0.5),
    days: cycle([3, 2, 1, 2], index),
    price,
    giftCourseId: index ? 0 : 2,
    enrolled: index ? [2, 201 + index] : [1, 2, 201],
  })),
)
