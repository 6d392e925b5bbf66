/** Packages of material, who has which, and the proofs with which members ask for one. */
import { ProofState } from '@/features/promotion/materials/api'
import { same } from '@/platform/basics'
import { formatTime } from '@/core/time'
import { parseCustom } from '@/features/kit/sending/cards'
import { readRoute } from '@/platform/routes'
import { records } from '../../messaging/records'
import { cover } from '../../samples/addresses'
import type { Member } from '../account/members'
import { courseById, Sample } from '../courses/courses'
import { owns } from '../courses/studies'
import { sheetOf } from '../points/signIns'
import { daysAgo, SEEDS_FROM, state } from '../state'

export interface Material {
  id: number
  title: string
  details: string
  picture: string
  sections: [title: string, text: string][]
  /** Numbers of sample files. */
  files: Partial<Record<'audio' | 'file' | 'video', [name: string, sample: number][]>>
  /** In fen; without one it isn't sold, and without tasks only sold. */
  fen?: number
  /** Of the new form: how often one has to sign in, and to share it, for getting it free. */
  tasks?: { signIns?: number; shares?: number }
  /** Unix seconds. */
  begins?: number
  ends?: number
  /** Of the old form: what one does for it. */
  activity?: string
  /** Of the old form: whoever has this course has it. */
  courseId?: number
}

const FIRST = SEEDS_FROM.promotion + 400
export const SampleMaterial = { free: FIRST, forTasks: FIRST + 1, sold: FIRST + 2, byInvitation: FIRST + 5 }

const booklet = (name: string, sample: number) => ({ file: [[name, sample]] as [string, number][] })

export const materials = state((): Material[] => [
  {
    id: SampleMaterial.free,
    title: '情绪急救包',
    details: '难受的那一刻，先做这三件事。一份能放在手机里的安稳。',
    picture: cover(3, 'course'),
    sections: [
      ['适合谁', '<p>最近常常烦躁、委屈，或者说不清为什么难过的你。</p>'],
      ['怎么用', '<p>先听一遍<b>三分钟呼吸</b>，再打开卡片，写下此刻最想说的一句话。</p>'],
    ],
    files: {
      audio: [['三分钟呼吸.mp3', 1]],
      file: [['情绪卡片.pdf', 1]],
      video: [['跟着做：蝴蝶拥抱.webm', 0]],
    },
  },
  {
    id: SampleMaterial.forTasks,
    title: '七天安睡计划',
    details: '每晚十分钟，把绷了一天的身体慢慢放下来。',
    picture: cover(8, 'course'),
    sections: [['你会得到', '<p>七段睡前引导音频，和一本睡眠日记。</p>']],
    files: {
      audio: [
        ['第一夜：放下肩膀.mp3', 2],
        ['第二夜：数呼吸.mp3', 3],
      ],
      file: [['睡眠日记.pdf', 2]],
    },
    fen: 990,
    tasks: { signIns: 5, shares: 1 },
    begins: daysAgo(7),
    ends: daysAgo(-21),
  },
  {
    id: SampleMaterial.sold,
    title: '亲子沟通工具卡',
    details: '四十八张对话卡，把“你怎么又”换成“我有点担心”。',
    picture: cover(5, 'course'),
    sections: [['内容', '<p>48张对话卡，配一份使用说明。</p>']],
    files: booklet('对话卡.pdf', 3),
    fen: 1990,
  },
  {
    id: FIRST + 3,
    title: '考前减压音频',
    details: '给考试前睡不着、吃不下的你。',
    picture: cover(10, 'course'),
    sections: [['说明', '<p>考前一周，每天听一遍。</p>']],
    files: { audio: [['把担心写下来.mp3', 4]] },
    tasks: { signIns: 3 },
    begins: daysAgo(60),
    ends: daysAgo(30),
  },
  {
    id: FIRST + 4,
    title: '正念练习手册',
    details: '从一次完整的呼吸开始。',
    picture: cover(1, 'course'),
    sections: [['目录', '<p>呼吸、身体扫描、行走、与情绪同在。</p>']],
    files: booklet('正念练习手册.pdf', 4),
    fen: 1200,
  },
  {
    id: SampleMaterial.byInvitation,
    title: '心理成长入门资料包',
    details: '三十页图解，带你认识情绪、关系和自己。',
    picture: cover(6, 'course'),
    sections: [
      ['认识情绪：它们各自在说什么', ''],
      ['关系里的边界：怎样温和地说不', ''],
      ['和自己相处：每天十分钟的练习', ''],
    ],
    files: booklet('心理成长入门.pdf', 5),
    activity: '添加分享人的微信，把活动海报发到朋友圈并保留两小时，再上传截图，即可免费领取整份资料。',
  },
  {
    id: FIRST + 6,
    title: '倾听练习册',
    details: '两个人，二十个话题，练习不打断地听完。',
    picture: cover(9, 'course'),
    sections: [
      ['二十个对话练习', ''],
      ['倾听者自查表', ''],
    ],
    files: booklet('倾听练习册.pdf', 6),
    activity: '邀请一位朋友一起完成第一个练习，上传合影或聊天截图即可领取。',
  },
  {
    id: FIRST + 7,
    title: '催眠入门讲义',
    details: '随《催眠入门十二讲》附赠的完整讲义。',
    picture: cover(12, 'course'),
    sections: [
      ['十二讲课堂笔记', ''],
      ['引导词范例', ''],
    ],
    files: booklet('催眠入门讲义.pdf', 7),
    courseId: Sample.plain,
  },
])

export const isNewForm = ({ activity, courseId }: Material) => !activity && !courseId
export const materialById = (id: unknown) => materials().find(material => same(material.id, id))

/** Whose each package is, the newest first. */
const holdings = state(() => [
  { materialId: FIRST + 6, memberId: 1 },
  { materialId: FIRST + 4, memberId: 1 },
])
export const holds = (member: Member | undefined, { id, courseId }: Material) =>
  courseId
    ? owns(member?.id, courseId)
    : holdings().some(({ materialId, memberId }) => materialId === id && memberId === member?.id)
export function give(member: Member, material: Material) {
  if (!holds(member, material)) holdings().unshift({ materialId: material.id, memberId: member.id })
}
export const heldBy = (member: Member) => {
  const got = holdings().flatMap(one => (one.memberId === member.id ? [materialById(one.materialId)!] : []))
  return [...got, ...materials().filter(material => material.courseId && holds(member, material))]
}
export const courseWith = ({ courseId }: Material) => courseById(courseId)

/** On which days of its activity the member has signed in. */
const signInsFor = (member: Member, { begins = 0 }: Material) =>
  [...sheetOf(member).days].filter(day => day >= formatTime(begins)).length

/** How often the member has sent its link into a chat. What leaves the app can't be seen here. */
const sharesOf = (member: Member, { id }: Material) =>
  records().messages.filter(({ from, content, kind }) => {
    if (from !== String(member.id) || content.type !== 'TIMCustomElem') return false
    const card = parseCustom({ conversationType: kind, payload: content.payload })
    if (card.type !== 'share') return false
    const { path, query } = readRoute(card.pageUrl)
    return path.endsWith('/database_item_new') && same(query.id, id)
  }).length

export function tasksOf(member: Member | undefined, material: Material) {
  const { signIns = 0, shares = 0 } = material.tasks ?? {}
  const done = (count: (who: Member, what: Material) => number, required: number) =>
    member ? Math.min(required, count(member, material)) : 0
  return [
    ...(signIns ? [{ type: 2, name: `签到${signIns}天`, required: signIns, current: done(signInsFor, signIns) }] : []),
    ...(shares ? [{ type: 1, name: '分享给站内好友', required: shares, current: done(sharesOf, shares) }] : []),
  ]
}

/** Of the new form: now it can be had without paying, once its tasks are done. */
export function isGivenAway(material: Material) {
  const { fen, tasks, begins = 0, ends = Infinity } = material
  return isNewForm(material) && (!fen || !!tasks) && begins <= daysAgo(0) && daysAgo(0) < ends
}
export const mayClaim = (member: Member | undefined, material: Material) =>
  isGivenAway(material) && tasksOf(member, material).every(({ current, required }) => current >= required)

export interface Proof {
  id: number
  material: Material
  /** The ids of whoever sent it, and of whoever shared the material and reviews it. */
  sender: number
  sharer: number
  pictures: string[]
  /** Unix seconds. */
  at: number
  /** A `ProofState`. */
  state: number
}

const FIRST_PROOF = FIRST + 50
/** Waits for the counsellor. */
export const WAITING_PROOF = FIRST_PROOF
/** The newest first. */
export const proofs = state((): Proof[] => {
  const seed = (index: number, material: number, sender: number, sharer: number, state: number): Proof => ({
    id: FIRST_PROOF + index,
    material: materialById(material)!,
    ...{ sender, sharer, state },
    pictures: [cover(14 + index), cover(20 + index)],
    at: daysAgo(0.3 + index * 2),
  })
  return [
    seed(0, SampleMaterial.byInvitation, 204, 2, ProofState.waiting),
    seed(1, FIRST + 6, 1, 2, ProofState.passed),
    seed(2, SampleMaterial.byInvitation, 1, 3, ProofState.rejected),
  ]
})
