/** What is taught at a place: classes, and what is sold like them. Who comes is told by `enrolments.ts`. */
import { same } from '@/platform/basics'
import { cover } from '../../samples/addresses'
import { isShown } from '../account/blocks'
import { whenGone } from '../account/departures'
import { COUNSELLOR_IDS } from '../account/townsfolk'
import { placeIn } from '../kit/regions'
import { cycle, DAY, daysAgo, SEEDS_FROM, state } from '../state'

/** Prices are in fen, times in Unix seconds. */
export interface OfflineCourse {
  id: number
  /** A project has no schedule and no seats. A camp is held online and stands in no list of courses. */
  kind: 'class' | 'project' | 'camp'
  teacherId: number
  title: string
  picture: string
  introduction: string
  /** The member who runs it, and under which name. */
  sponsorId: number
  organiser: string
  provinceId: number
  address: string
  starts: number
  days: number
  price: number
  /** The price before a reduction; 0 without one. */
  formerPrice: number
  /** For moving an enrolment here. */
  changeFee: number
  /** 0: as many as come. */
  seats: number
  /** The online course that comes with it; 0 for none. */
  giftCourseId: number
  /** Members may enrol others too. */
  takesStudents: boolean
  /** A place that comes with rights, and isn't on sale: 103 can be passed on, 104 can't. */
  special?: 103 | 104
  /** Of a project, as the site sorts them. */
  categoryId?: number
  /** An evening of talk, which also stands among its members' salons. */
  salon?: true
  /** Its sponsor has called it off. */
  cancelled?: boolean
}

type Seed = [
  title: string,
  organiser: string,
  city: string,
  address: string,
  daysLeft: number,
  price: number,
  own?: Partial<OfflineCourse>,
]

const ANCHOR = 3
const CENTRE = '知远催眠中心'

/** Ids from 301. */
const SELLING: Seed[] = [
  ['催眠技术三日工作坊', CENTRE, '北京', '青禾路 18 号 3 层', 5, 298_000, { giftCourseId: 2, formerPrice: 368_000 }],
  ['正念减压周末营', '听松心理工作室', '上海', '梧桐里 6 号', 16, 128_000],
  ['父母成长沙龙', '小橡树家庭中心', '广州', '榕荫街 27 号', 30, 0, { salon: true }],
  ['绘画疗愈体验日', '湖畔心语咨询中心', '杭州', '桂雨巷 9 号', -2, 39_900, { days: 3 }],
]

const teaching: Partial<OfflineCourse> = { takesStudents: true, sponsorId: ANCHOR }
const PROJECT = `一年期的系统学习：线上录播、每月督导和三次线下实操。
购买后由学习顾问与您联系，安排入学时间。`
const project: Partial<OfflineCourse> = { kind: 'project', sponsorId: ANCHOR, introduction: PROJECT, categoryId: 3 }

/** With the name of an icon. The first is category 1. */
export const PROJECT_CATEGORIES = [
  ['催眠技术', 'eye-close'],
  ['心理咨询', 'chat-3'],
  ['家庭教育', 'home-4'],
  ['情绪与睡眠', 'moon-stars'],
] as const

export const SampleClass = {
  forStudents: SEEDS_FROM.courses,
  affordable: SEEDS_FROM.courses + 1,
  full: SEEDS_FROM.courses + 2,
  passedOn: SEEDS_FROM.courses + 3,
  project: SEEDS_FROM.courses + 4,
  left: SEEDS_FROM.courses + 6,
  refunded: SEEDS_FROM.courses + 8,
  free: SEEDS_FROM.courses + 13,
  calledOff: SEEDS_FROM.courses + 24,
  held: SEEDS_FROM.courses + 25,
  attended: SEEDS_FROM.courses + 26,
  rated: SEEDS_FROM.courses + 27,
  camp: SEEDS_FROM.courses + 40,
  online: SEEDS_FROM.courses + 60,
  salon: SEEDS_FROM.courses + 70,
} as const

/** Ids from `SampleClass.forStudents`. */
const MORE: Seed[] = [
  ['倾听师面授班（第 12 期）', CENTRE, '北京', '青禾路 18 号 2 层', 12, 48_000, teaching],
  [
    '呼吸与放松一日课',
    CENTRE,
    '北京',
    '青禾路 18 号 1 层',
    9,
    19_900,
    { ...teaching, formerPrice: 29_900, changeFee: 2000, days: 1 },
  ],
  ['沙盘体验小组', '听松心理工作室', '上海', '梧桐里 6 号', 8, 16_800, { seats: 2 }],
  ['催眠师年度研修会', CENTRE, '北京', '青禾路 18 号 5 层', 41, 36_000, { sponsorId: ANCHOR, special: 103 }],
  ['Belvane亲子陪伴师项目', 'Belvane学堂', '北京', '', 0, 46_800, { ...project, formerPrice: 59_800 }],
  ['Belvane家庭疗愈师项目', 'Belvane学堂', '北京', '', 0, 198_000, project],
  ['舞动疗愈周末', '湖畔心语咨询中心', '杭州', '桂雨巷 9 号', 18, 32_000],
  ['亲密关系工作坊', '小橡树家庭中心', '广州', '榕荫街 27 号', 20, 45_000],
  ['青春期家长课堂', '小橡树家庭中心', '深圳', '海棠道 3 号', 22, 9900],
  ['情绪急救一日营', '晴川心理', '成都', '竹影巷 11 号', 24, 26_000, { days: 1 }],
  ['叙事疗法入门', '晴川心理', '成都', '竹影巷 11 号', 26, 58_000],
  ['家庭系统排列体验', '安和家庭研究所', '南京', '银杏里 5 号', 27, 39_800],
  ['睡眠调理面授课', '安和家庭研究所', '南京', '银杏里 5 号', 29, 22_000],
  ['职场减压公开课', '听松心理工作室', '上海', '梧桐里 6 号', 31, 0],
  ['儿童游戏治疗基础', '小橡树家庭中心', '广州', '榕荫街 27 号', 33, 88_000],
  ['音乐放松工作坊', '湖畔心语咨询中心', '杭州', '桂雨巷 9 号', 35, 18_800],
  ['哀伤陪伴小组', '晴川心理', '重庆', '江月路 2 号', 36, 12_000],
  ['危机干预技能训练', CENTRE, '天津', '海河里 20 号', 38, 49_000, teaching],
  ['书写疗愈一日课', '长亭书院', '西安', '槐荫路 7 号', 40, 8800, { days: 1 }],
  ['团体带领者训练', '长亭书院', '西安', '槐荫路 7 号', 44, 128_000],
  ['戏剧疗愈体验', '听海工作室', '青岛', '栈桥街 14 号', 46, 26_800],
  ['焦虑自助面授班', '听海工作室', '青岛', '栈桥街 14 号', 48, 29_900],
  ['正念父母八周课', '安和家庭研究所', '苏州', '桂花巷 8 号', 52, 47_000],
  ['社区倾听志愿者培训', '晴川心理', '武汉', '樱园路 1 号', 55, 0],
  ['园艺疗愈一日营', '湖畔心语咨询中心', '杭州', '桂雨巷 9 号', 14, 19_900, { cancelled: true, days: 1 }],
  ['讲师共修名额', CENTRE, '北京', '青禾路 18 号 5 层', -60, 36_000, { sponsorId: ANCHOR, special: 104 }],
  ['自我催眠面授课', CENTRE, '北京', '青禾路 18 号 3 层', -12, 29_800, { sponsorId: ANCHOR }],
  ['倾听技巧周末班', CENTRE, '北京', '青禾路 18 号 3 层', -40, 39_800, { sponsorId: ANCHOR }],
]

const taught = (title: string, price: number, categoryId: number, introduction: string, formerPrice = 0): Seed => {
  const text = `${introduction}\n\n课程按班级在线直播授课，讲师随堂答疑。\n购买后由学习顾问与您联系，安排入学时间。`
  return [title, 'Belvane学堂', '北京', '', 0, price, { ...project, categoryId, introduction: text, formerPrice }]
}

/** Ids from `SampleClass.online`. */
const ONLINE: Seed[] = [
  taught('催眠基础三十讲', 19_900, 1, '从放松、聚焦到唤醒，用三十个短课认识催眠的全过程。每讲都有一段可以跟着做的练习。', 29_900),
  taught('催眠师系统进阶', 368_000, 1, '面向已有基础的学习者：个案评估、暗示语设计、常见困难的应对，配六次小组督导。', 398_000),
  taught('心理咨询基础技能', 128_000, 2, '倾听、提问、反映和总结，四项基本功逐一拆解。每个单元都有示范会谈和作业反馈。'),
  taught('会谈技术实训', 69_800, 2, '二十段真实改编的会谈录像，停在关键处，先想一想您会怎么说，再看资深咨询师的做法。'),
  taught('温和而坚定的家长课', 29_900, 3, '不吼不吓，也不放任。用十二个家里常见的场景，练习和孩子商量规则。'),
  taught('青春期沟通课', 39_900, 3, '孩子关上房门以后，父母还能做什么。从少说一句、多问一句开始。', 49_900),
  taught('八周改善睡眠', 49_900, 4, '每周一个小改变：作息、光线、担忧时间和睡前练习，附睡眠日记和个人建议。'),
  taught('情绪急救入门', 12_900, 4, '心慌、愤怒、突然想哭的时候，先照顾好自己的十个方法，每个不超过五分钟。'),
  taught('正念减压线上课', 59_900, 4, '八周的呼吸、身体扫描和行走练习，适合工作繁忙、难以停下来的人。'),
]

const salon: Partial<OfflineCourse> = { salon: true, teacherId: ANCHOR, sponsorId: ANCHOR, days: 1 }
/** Ids from `SampleClass.salon`. */
const SALONS: Seed[] = [
  ['读书会：学会告别', CENTRE, '北京', '青禾路 18 号 1 层', 5, 0, salon],
  ['夜谈：和焦虑聊一聊', CENTRE, '北京', '青禾路 18 号 1 层', 2, 0, { ...salon, cancelled: true }],
  ['冥想体验沙龙', CENTRE, '北京', '和平里 5 号', -9, 0, salon],
]

/** Ids from `SampleClass.camp`. */
const CAMPS: Seed[] = [
  ['21天疗愈成长营', CENTRE, '北京', '', 6, 19_900, { days: 21 }],
  ['好眠疗愈营', '安和家庭研究所', '南京', '', 11, 9900, { days: 7 }],
  ['亲子和解营', '小橡树家庭中心', '广州', '', 15, 0, { days: 14 }],
  ['情绪急救营', '晴川心理', '成都', '', -30, 9900, { days: 7 }],
]

const CAMP_INTRODUCTION = `每晚一小时，在家里就能参加。

先听讲师讲一个方法，再跟着做一遍，最后在小组里说说当天的感受。
错过的晚上可以看回放。`

const INTRODUCTION = `小班面授，讲师全程带领练习，不需要基础。
先认识方法，再两两练习，最后带着自己的课题来，现场督导。
请穿舒适的衣服，提前 15 分钟到场签到。场地备有茶水和午餐。`

/** When its days begin, and how long each of them lasts, in seconds. A camp meets for an hour in the evening. */
const hoursOf = (kind: OfflineCourse['kind']) =>
  kind === 'camp' ? { hour: 20, minute: 0, lasts: 3600 } : { hour: 9, minute: 30, lasts: 27_000 }

/** When a course begins that is so many full days away; Unix seconds. */
function startAfter(days: number, kind: OfflineCourse['kind']) {
  const { hour, minute } = hoursOf(kind)
  return new Date(daysAgo(-days - 1) * 1000).setHours(hour, minute, 0, 0) / 1000
}

const seeded = (firstId: number, kind: OfflineCourse['kind'], seeds: Seed[]) =>
  seeds.map(([title, organiser, city, address, daysLeft, price, own], index): OfflineCourse => {
    const place = placeIn(city)
    return {
      id: firstId + index,
      kind,
      teacherId: cycle(COUNSELLOR_IDS, index + 1),
      title,
      picture: cover(firstId + index, 'workshop', title),
      introduction: INTRODUCTION,
      sponsorId: cycle(COUNSELLOR_IDS, index + 9),
      organiser,
      provinceId: place.province_id,
      address: address && `${place.city_name}${place.area_name}${address}`,
      starts: startAfter(daysLeft, kind),
      days: cycle([3, 2, 1, 2], index),
      price,
      formerPrice: 0,
      changeFee: 5000,
      seats: 30,
      giftCourseId: 0,
      takesStudents: false,
      ...own,
    }
  })

export const offlineCourses = state(() => [
  ...seeded(301, 'class', SELLING).map(course => ({ ...course, sponsorId: ANCHOR })),
  ...seeded(SampleClass.forStudents, 'class', MORE),
  ...seeded(SampleClass.camp, 'camp', CAMPS).map(camp => ({ ...camp, introduction: CAMP_INTRODUCTION })),
  ...seeded(SampleClass.online, 'project', ONLINE),
  ...seeded(SampleClass.salon, 'class', SALONS),
])

export const offlineCourseById = (id: unknown) => offlineCourses().find(course => same(course.id, id))

export const hasBegun = ({ kind, starts }: OfflineCourse) => kind !== 'project' && starts <= daysAgo(0)
export const endOf = ({ kind, starts, days }: OfflineCourse) => starts + (days - 1) * DAY + hoursOf(kind).lasts
export const hasEnded = (course: OfflineCourse) => course.kind !== 'project' && endOf(course) <= daysAgo(0)
whenGone(({ id }) => {
  for (const course of offlineCourses()) if (course.sponsorId === id && !hasEnded(course)) course.cancelled = true
})
/** 0 to come, 1 under way, 2 over */
export const progressOf = (course: OfflineCourse) => (course.cancelled || hasEnded(course) ? 2 : Number(hasBegun(course)))
export const wasHeld = (course: OfflineCourse) => hasEnded(course) && !course.cancelled

export const isOffered = ({ teacherId, sponsorId }: OfflineCourse) => isShown(teacherId) && isShown(sponsorId)

/** What the public lists hold: only what one can still enrol in. */
export const coursesOnSale = () =>
  offlineCourses()
    .filter(course => course.kind !== 'camp' && !course.cancelled && !course.special && !hasBegun(course))
    .filter(isOffered)
