import { READ_ALOUD } from '@/features/courses/playback/chapters'
import { banner, cover, mp3, pdf, video } from '../../samples/addresses'
import type { Category } from '../counselling/counsellors'
import type { Chapter, Course } from './courses'
import { cycle, daysAgo } from '../state'
import { COUNSELLOR_IDS } from '../account/townsfolk'

/** What a teacher files a course under. */
export const COURSE_CLASSES: Category[] = ['情绪减压', '亲密关系', '亲子教育', '职场成长', '催眠冥想'].map((title, index) => ({
  id: index + 1,
  title,
}))

/** The courses that show something special. */
export const Sample = {
  /** Member 2's: a trailer, a last chapter that waits for its review, and an open group. */
  grouped: 1,
  /** Member 3's, at 199.00. */
  plain: 2,
  /** Its group offer ends, and two groups are open. */
  timedGroup: 4,
  /** It can be earned by inviting two. */
  invited: 5,
  discounted: 6,
  /** Read aloud: the client has the first, and two chapters of the second are free. */
  ownedAudio: 8,
  audio: 13,
  /** A practical course that the client has begun. */
  practical: 20,
  /** The client has finished it. Its third chapter is a sound file. */
  owned: 21,
} as const

/** Class, title, summary, price. */
const DRAFTS: [number, string, string, number][] = [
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
  [5, '七天睡眠修复课', '找回身体本来就会的那件事。', 9900],
  [1, '情绪日记写作课', '一支笔，一页纸，把心事理清楚。', 3900],
  [2, '学会好好吵架', '冲突不可怕，可怕的是不再开口。', 6900],
  [3, '做六十分的父母', '放下完美，孩子需要的是真实的你。', 7900],
  [4, '职业倦怠自救指南', '在耗尽之前，先为自己充一次电。', 8800],
  [1, '停止反刍思维', '给转个不停的脑袋按下暂停键。', 4900],
  [2, '建立健康的边界', '温和而坚定地说出“不”。', 5900],
  [3, '二孩家庭相处课', '让每个孩子都觉得被看见。', 6800],
  [4, '当众讲话不紧张', '把心跳加速，变成你的助力。', 9800],
  [5, '午间十分钟小憩', '在工位上也能做的恢复练习。', 1990],
  [1, '与愤怒相处', '听懂怒气想替你说的话。', 4500],
  [2, '异地恋沟通手册', '隔着屏幕，也能靠得很近。', 3600],
  [3, '陪孩子交朋友', '从被拒绝到被接纳的社交练习。', 5200],
  [4, '新人入职心理课', '安稳度过最初的九十天。', 2900],
  [1, '高敏感使用说明', '敏感不是缺点，是另一种天赋。', 8600],
  [2, '与原生家庭和解', '理解来处，才能选择去处。', 13_900],
  [5, '身体扫描练习', '从头到脚，和自己打个招呼。', 2600],
  [4, '专注力训练营', '一次只做一件事的底气。', 10_900],
  [1, '哀伤陪伴课', '允许想念，也允许继续生活。', 6600],
  [3, '隔代养育沟通课', '两代人，一起爱同一个孩子。', 4800],
]

const CHAPTERS = ['从这里开始', '看见自己的模式', '身体知道答案', '换一种说法', '带进每一天', '回顾与出发']

function chaptersOf(courseId: number, titles: string[], { free = 1, heard = false } = {}) {
  return titles.map((title, index): Chapter => {
    const id = courseId * 100 + index + 1
    return {
      id,
      title,
      sort: index + 1,
      media: heard ? mp3(id) : video(id),
      picture: cover(id, 'course', title),
      status: 1,
      trial: index < free,
    }
  })
}

const changing = (chapters: Chapter[], at: number, change: Partial<Chapter>) =>
  chapters.map((chapter, index) => (index === at ? { ...chapter, ...change } : chapter))

const specials = (): Record<number, Partial<Course>> => ({
  [Sample.grouped]: {
    trailer: video(0),
    chapters: changing(chaptersOf(1, ['第一周：觉察情绪', '第二周：接纳情绪', '第三周：表达情绪', '加餐：情绪急救箱']), 3, {
      status: 2,
    }),
    group: { size: 2, price: 6900, hours: 24, ends: 0 },
  },
  [Sample.timedGroup]: { group: { size: 3, price: 8900, hours: 48, ends: daysAgo(-5.4) } },
  [Sample.invited]: { invitesNeeded: 2 },
  [Sample.discounted]: { discount: { kind: 3, scale: 80, ends: daysAgo(-2.3) } },
  [Sample.audio]: { chapters: chaptersOf(Sample.audio, CHAPTERS.slice(0, 4), { free: 2, heard: true }) },
  [Sample.practical]: { practical: true },
  [Sample.owned]: {
    teacherId: 3,
    materials: { address: pdf(Sample.owned), name: '课后练习.pdf' },
    chapters: changing(chaptersOf(21, ['认识你的睡眠', '给白天收个尾', '睡前放松引导', '半夜醒来怎么办']), 2, { media: mp3(21) }),
  },
})

/** Puts a seeded course into the discount zone, by its id: with a rate, a price, a price for one day, a bargain or a group. */
function offerOf(id: number): Partial<Course> {
  if (id > 21 && id < 26) return { discount: { kind: 3, scale: 60 + (id % 4) * 10 } }
  if (id > 25 && id < 30) return { discount: { kind: 2, scale: 2900 + (id % 4) * 500 } }
  if (id > 29 && id < 34) return { discount: { kind: 2, scale: 990 + (id % 4) * 200, ends: daysAgo(-0.8) } }
  if (id === 14 || (id > 34 && id < 39)) return { bargain: true }
  return id > 38 ? { group: { size: 3, price: 2900 + id * 10, hours: 48, ends: 0 } } : {}
}

/** Ids 1 to 40. The first twelve counsellors teach; member 2 has course 1 and member 3 course 2. */
export function seedCourses() {
  const special = specials()
  return DRAFTS.map(([classId, title, summary, price], index): Course => {
    const id = index + 1
    const kind = index < 20 ? cycle([2, 3, 4, 1, 5], index) : index < 37 ? 2 : 7
    const titles = CHAPTERS.slice(0, cycle([5, 6, 4], index))
    return {
      id,
      teacherId: cycle(COUNSELLOR_IDS.slice(0, 12), index),
      classId,
      title,
      summary,
      introduction: `${summary}\n每一节都从一个生活里的小场景讲起，再带你做一次简短的练习。不需要心理学基础，按自己的节奏来就好；哪一节触动了你，不妨停下来多看一遍。`,
      picture: cover(id, 'course', title),
      pictures: [banner(id, title, summary)],
      kind,
      tags: [COURSE_CLASSES[classId - 1]!.title, cycle(['入门', '系统课', '随时听', '带练习'], index)],
      chapters: chaptersOf(id, titles, { free: price ? 1 : Infinity, heard: kind === READ_ALOUD }),
      price,
      sold: 86 + ((index * 431) % 2400),
      views: 2600 + ((index * 1777) % 18_000),
      published: daysAgo(3 + index * 6),
      ...offerOf(id),
      ...special[id],
    }
  })
}
