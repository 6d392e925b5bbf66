/** The tests' words. They are made up for this server, and measure nothing. */
import type { Question } from '@/features/assessments/answering/questions'
import type { Evaluation } from './evaluations'

export const Class = { health: 89, character: 2, love: 3, work: 4, family: 5, company: 6 } as const

export type Seed = Pick<Evaluation, 'classId' | 'title' | 'summary' | 'measures' | 'questions'> & Partial<Evaluation>

const lettered = (texts: string[]) => texts.map((o_n, index) => ({ o_p: 'ABCD'[index]!, o_n }))

const asking = (options: string[]) => (statements: string) =>
  statements.split(/\s+/).map((title, index): Question => ({ id: index + 1, title, option_json: lettered(options) }))

const howOften = asking(['几乎没有', '偶尔如此', '经常如此', '几乎每天'])
const howTrue = asking(['不太像我', '有一点像', '比较像我', '非常像我'])

const FIRST: Seed[] = [
  {
    classId: Class.health,
    title: '焦虑水平自测',
    summary: '最近总是心神不宁？用三分钟了解自己的紧张程度。',
    measures: '紧张感',
    questions: howOften(`手机一响，我会先想到是不是出了事 事情还没开始，我已经在脑中排练了好几遍 闲下来的时候，我反而觉得不踏实
      发出去的消息，我会反复回看有没有说错 我发现自己不知不觉咬紧了牙或耸着肩 排队或等电梯时，我很难安静地等着
      一个小决定，我也要来回权衡很久 躺下以后，明天的事一件件冒出来 别人说“没事的”，我也放不下心 因为担心做不好，我把事情一拖再拖`),
  },
  {
    classId: Class.character,
    title: '性格优势探索',
    summary: '找到你身上最有力量的五种品质。',
    measures: '对自身优势的运用',
    price: 1990,
    formerPrice: 3990,
    welcome: true,
    hasDocument: true,
    questions: howTrue(`遇到没见过的东西，我总想弄个明白 答应别人的小事，我也会记在心上 气氛僵住时，我能找到让大家放松的话
      一条路走不通，我很快会想出另一条 平常的日子里，我也能发现值得高兴的事`),
  },
  {
    classId: Class.love,
    title: '依恋类型测试',
    summary: '在亲密关系里，你习惯靠近还是躲开？',
    measures: '关系里的不安',
    price: 990,
    formerPrice: 1990,
    questions: howTrue(`对方回消息慢了，我会猜是不是自己做错了什么 关系越近，我越想给自己留一条退路 想要一个拥抱时，我很难直接开口
      争吵过后，我要反复确认我们还好不好 被照顾的时候，我会有些不自在`),
  },
  {
    classId: Class.health,
    title: '睡眠质量评估',
    summary: '从入睡到醒来，看看是什么影响了你的休息。',
    measures: '睡眠困扰',
    hasDocument: true,
    scale: '本量表从入睡、夜间和醒来三个方面回顾你最近两周的睡眠。',
    questions: howOften(`关灯以后，我还要翻来覆去很久 明明困了，我还是舍不得放下手机 夜里一点动静就能把我吵醒
      闹钟还没响，我就醒了，再也睡不着 起床时，我觉得像没睡过一样 下午我要靠咖啡或浓茶撑着`),
  },
  {
    classId: Class.work,
    title: '职业倦怠评估',
    summary: '是暂时累了，还是需要认真调整？',
    measures: '工作中的消耗',
    price: 990,
    sale: 'after',
    questions: howOften(`休息日还没结束，我已经开始发愁上班 看到工作消息，我要缓一缓才点开 做完一件事，我只觉得松了口气，并不高兴
      下班后，我连话都不想多说 我会问自己：这样忙到底为了什么`),
  },
  {
    classId: Class.family,
    title: '养育风格测试',
    summary: '了解你和孩子相处的方式。',
    measures: '对孩子的回应',
    price: 1290,
    welcome: true,
    questions: howTrue(`孩子讲小事时，我会停下手里的活听 定规矩之前，我会问问孩子的想法 孩子发脾气时，我先陪着，再讲道理
      错怪了孩子，我会向他道歉 孩子做得慢，我也能忍住不替他做`),
  },
  {
    classId: Class.health,
    title: '情绪晴雨表',
    summary: '回顾最近两周，给心情做一次小体检。',
    measures: '低落感',
    questions: howOften(`爱吃的东西，也变得没什么滋味 朋友约我，我第一反应是找理由推掉 一点小事就让我鼻子发酸
      洗头、收拾屋子这样的事也要攒很久的力气 我在人前笑着，心里却空空的`),
  },
  {
    classId: Class.character,
    title: '高敏感特质测试',
    summary: '容易被触动，也许正是你的天赋。',
    measures: '感受的细腻程度',
    price: 690,
    sale: 'after',
    welcome: true,
    questions: howTrue(`朋友语气里的一点变化，我马上能听出来 逛完热闹的商场，我需要一个人待一会儿 一句歌词能在我心里留上好几天
      衣服上的标签会让我一整天都在意 房间里换了一件小摆设，我总是最先发现`),
  },
  {
    classId: Class.love,
    title: '爱的表达方式',
    summary: '你和伴侣，说的是同一种爱的语言吗？',
    measures: '表达爱的主动性',
    welcome: true,
    forCounselling: true,
    questions: howTrue(`想念对方时，我会直接告诉他 路上看到有趣的东西，我会想着带回去 对方累了，我会默默把家务接过来
      再忙，我也会留出只属于两个人的时间 我会问对方，怎样做才让他感到被爱`),
  },
  {
    classId: Class.work,
    title: '职业兴趣探索',
    summary: '什么样的工作，会让你眼里有光？',
    measures: '方向的清晰程度',
    price: 2990,
    welcome: true,
    questions: howTrue(`有一类事，我做起来会忘了时间 没人要求，我也会去学和它有关的东西 别人常为同一类问题来找我帮忙
      我说得出自己不想做什么样的工作 想到三年后的工作，我脑中有具体的画面`),
  },
]

const EVERYDAY_TROUBLES = {
  考前紧张: '考试越近，手心越凉？看看它占去了你多少精力。',
  换季低落: '天色暗得早了，心情是不是也跟着沉下来？',
  熬夜: '明明困了，为什么还舍不得睡？',
  久坐疲劳: '坐了一整天，身体有没有悄悄抗议？',
  情绪性进食: '是真的饿了，还是心里有点空？',
  拖延: '不是懒。看看是什么让你迟迟没有开始。',
  手机依赖: '放下手机半小时，心里会不会发慌？',
  独处不安: '一个人待着的时候，心里安静吗？',
  容貌焦虑: '照镜子的时候，你会对自己说什么？',
  假期后不适: '假期结束了，心还留在路上？',
  通勤压力: '每天的来回路上，带走了你多少力气？',
  反复回想: '事情已经过去，脑子里却还在重播？',
  选择困难: '小到中午吃什么，也要想很久？',
  易怒: '一点小事就上火，也许是太累了。',
  注意力涣散: '一页书看了三遍，还是没读进去？',
  身体紧绷: '肩膀有多久没有真正放下来了？',
  信息过载: '消息看不完，心也静不下来？',
  完美主义: '做到九十分，还在为那十分难过？',
}

const selfCheck = ([trouble, summary]: [string, string]): Seed => ({
  classId: Class.health,
  title: `${trouble}小自查`,
  summary,
  measures: `${trouble}带来的困扰`,
  questions: howOften(`最近两周，我留意到自己有${trouble}的情况 ${trouble}打乱了我原本的安排 因为${trouble}，我会责怪自己
    我想改变${trouble}的状况，却不知从何下手`),
})

export const CURRENT = [...FIRST, ...Object.entries(EVERYDAY_TROUBLES).map(selfCheck)]

/** Each option with the id of the question that it leads to. */
const fork = (id: number, title: string, ways: Record<string, number | ''>): Question => ({
  id,
  title,
  option_json: lettered(Object.keys(ways)).map(option => ({ ...option, o_t: ways[option.o_n] })),
})

export const LEGACY: Seed[] = [
  {
    classId: Class.health,
    title: '压力小测验',
    summary: '肩上的担子有多重？花一分钟掂一掂。',
    measures: '压力',
    questions: howOften('待办的事总比做完的多 吃饭时，我还在想着别的事 我会因为小事对亲近的人不耐烦 我抽不出时间做喜欢的事'),
  },
  {
    classId: Class.character,
    title: '你的周末充电方式',
    summary: '跟着直觉选，每个答案都通向不同的下一题。',
    measures: '从人群中获得的能量',
    welcome: true,
    branching: true,
    questions: [
      fork(1, '周六早上醒来，你更想', { 再躺一会儿: 2, 马上出门: 3 }),
      fork(2, '朋友发来消息约午饭，你会', { 改天再约: 4, 欣然答应: 3 }),
      fork(3, '到了街上，你会走向', { 安静的书店: 4, 热闹的市集: 5 }),
      fork(4, '下午的时光，你想留给', { 一部老电影: 5, 一通长电话: 5 }),
      fork(5, '这一天结束时，你希望', { 独自写几行日记: '', 和大家再坐一会儿: '' }),
    ],
  },
  {
    classId: Class.company,
    title: '人际边界测试',
    summary: '说“不”的时候，你心里是什么感觉？',
    measures: '拒绝别人的为难',
    price: 1000,
    questions: howTrue(
      '答应之后，我常常后悔 拒绝别人时，我要解释很多 别人不高兴，我会觉得是我的责任 自己的安排，总是最先被我让出去',
    ),
  },
]
