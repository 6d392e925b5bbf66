import { type ArticleContent, BlockType } from '@/features/content/articles/api'
import { same } from '@/platform/basics'
import { actor } from '../../frame'
import { audio, cover, video } from '../../samples/addresses'
import type { Category } from '../counselling/counsellors'
import { cycle, daysAgo, SEEDS_FROM, state } from '../state'
import { isShown } from '../account/blocks'
import type { Member } from '../account/members'
import { COUNSELLOR_IDS } from '../account/townsfolk'

export const ARTICLE_CLASSES: Category[] = ['情绪', '亲密关系', '亲子', '职场', '放松', '成长'].map((title, index) => ({
  id: index + 1,
  title,
}))

interface Piece {
  id: number
  /** A member's id. */
  authorId: number
  classId: number
  /** One of `SUB_CLASSES`. */
  subClassId?: number
  title: string
  paragraphs: string[]
  picture: string
  views: number
  likes: number
  forwards: number
  /** Unix seconds. */
  published: number
  /** Why the platform has taken it down, or hasn't let it out. Its author can mend it. */
  rejection?: string
}
export interface Article extends Piece {
  /** A post is a short note with pictures, a video or a recording. */
  kind: 'article' | 'post'
  pictures: string[]
  /** Empty when there is none, like `audio`. */
  video: string
  audio: string
  /** As its author's editor has sent it. */
  written?: { info: string; json: NonNullable<ArticleContent['json']> }
  /** Of a copy, whose `authorId` is the forwarder: the first source, also once that is withdrawn. */
  source?: Article
  cardId?: number
  postscriptId?: number
}
/** A counsellor's account of a course of counselling. */
export interface Case extends Piece {
  pictures: string[]
  /** The ids of its classes. */
  tagIds: number[]
  /** What it costs to read beyond the description. */
  points: number
  /** Who has paid that: they keep it, whatever becomes of it. */
  readers: Set<number>
  /** Its author has deleted it, but somebody who has paid for it keeps it. */
  deleted?: boolean
  sections: [causes: string, measures: string, effect: string]
}
export interface Work extends Piece {
  video: string
  /** A video about a course. */
  ofCourse?: boolean
}

/** Class, title, paragraphs. */
type Draft = [number, string, ...string[]]

const ARTICLES: Draft[] = [
  [
    1,
    '焦虑来的时候，先别急着赶走它',
    '焦虑像一个过分尽责的哨兵，总在提醒你“可能有危险”。越想让它闭嘴，它喊得越响。',
    '下一次，试着对自己说：我注意到我在担心。然后把双脚踩实，慢慢呼一口气，回到手边的事情上。',
  ],
  [
    2,
    '吵架之后，怎样重新靠近',
    '长久的伴侣并不是不吵架，而是更会和好。一杯水、一句“刚才我语气不好”，都是伸出去的手。',
    '先说感受，再谈对错。等两个人的心跳都慢下来，问题往往已经小了一半。',
  ],
  [
    3,
    '孩子说“不想上学”，父母可以先做三件事',
    '这句话背后，可能是累了、怕了，或是在学校遇到了难处。先别急着讲道理。',
    '听他说完，告诉他你站在他这一边，再一起商量明天最小的一步是什么。',
  ],
  [
    4,
    '下班后还在想工作？给大脑一个收工仪式',
    '没做完的事会一直占着注意力。离开工位前，花三分钟写下明天的第一件事。',
    '回家的路上换一首歌，进门换一身衣服。身体知道下班了，心才会跟上。',
  ],
  [
    6,
    '你不需要让所有人满意',
    '习惯照顾别人情绪的人，常常最后才想起自己。拒绝一件事，并不等于拒绝一个人。',
    '可以从一句“让我想一想再答复你”开始，给自己留出感受的时间。',
  ],
  [
    5,
    '睡不着的夜里，试试身体扫描',
    '躺好，把注意力放到脚趾，感受它的温度，再慢慢移到小腿、膝盖和后背。',
    '走神了也没关系，轻轻带回来就好。即使没有睡着，你也已经在休息了。',
  ],
  [
    1,
    '情绪低落和抑郁，有什么不同',
    '低落像一场雨，会来也会走。如果两周以上提不起兴趣，睡眠和胃口也变了，就值得认真对待。',
    '这不是脆弱，也不是想太多。找专业的医生聊一聊，是照顾自己的方式。',
  ],
  [
    2,
    '安全感，是一次次被回应攒起来的',
    '“你看这朵云”，看似一句闲话，其实是一次小小的邀请。',
    '抬头看一眼，应一声。关系里的信任，大多来自这些不起眼的时刻。',
  ],
  [
    3,
    '青春期的门关上了，爱怎么进去',
    '孩子关上房门，是在练习成为自己，并不是不再需要你。',
    '少问一句成绩，多留一盏灯。并肩散步的时候，他反而更愿意开口。',
  ],
  [
    4,
    '拖延不是懒，是心里有点怕',
    '我们拖着不做的，常常是最在意的事。怕做不好，于是迟迟不肯开始。',
    '把目标改成“先做五分钟，做得差也行”，行动会带着心情往前走。',
  ],
  [
    6,
    '像对待好朋友那样对待自己',
    '朋友搞砸了事情，你会安慰他；轮到自己，却只剩下责备。',
    '把想对朋友说的那句话写下来，再读给自己听。温柔不会让人松懈，它让人有力气再试一次。',
  ],
  [
    5,
    '三分钟呼吸空间',
    '第一分钟，留意此刻的想法和感受。第二分钟，只跟着呼吸一进一出。',
    '第三分钟，把注意力放宽到整个身体。然后带着这点空间，继续你的一天。',
  ],
  [
    1,
    '第一次做心理咨询，会发生什么',
    '你不需要准备好一个完整的故事。咨询师会问你为什么而来，也会说明保密的约定。',
    '可以沉默，可以哭，也可以说“这个我还不想谈”。这五十分钟是属于你的。',
  ],
  [
    2,
    '失恋后，允许自己慢一点好起来',
    '想念会反复，这不代表你在退步。失去一段关系，本来就需要哀悼。',
    '按时吃饭，见见朋友，把想发的消息先写在纸上。日子会一点点重新长出来。',
  ],
  [
    3,
    '比“你真棒”更有用的夸奖',
    '“这道题你换了三种办法”，比一句“真聪明”更能让孩子看见自己的力量。',
    '描述你看到的努力，剩下的骄傲，留给他自己去体会。',
  ],
  [
    4,
    '职业倦怠的三个信号',
    '睡醒了还是累，对人越来越没耐心，觉得做什么都没有意义。',
    '这是身心在提醒你：付出和补给已经失衡太久。先从一个不看消息的晚上开始。',
  ],
  [
    6,
    '原生家庭之外，你还有自己的人生',
    '理解过去，不是为了追究谁的错，而是弄明白自己为什么会这样反应。',
    '当年保护过你的办法，如今也许不再需要。你可以重新选择。',
  ],
  [
    5,
    '散步，是最容易开始的疗愈',
    '不戴耳机走十分钟，找五种颜色，听三种声音，感受风从哪边来。',
    '当感官回到此刻，脑子里的声音就会小一些。',
  ],
]

const POSTS: Draft[] = [
  [6, '今天的三件小事', '早起看到了粉色的天，午饭的汤很好喝，还鼓起勇气拒绝了一次加班。'],
  [5, '一分钟，看看海', '什么都不用做，跟着画面慢慢呼吸就好。'],
  [5, '睡前放松引导', '找一个舒服的姿势，把今天轻轻放下。晚安。'],
  [1, '咨询室的下午', '阳光正好落在沙发上。想对今天每一位来访者说：你已经做得很好了。'],
  [3, '女儿的悄悄话', '忍住没有催她写作业，她反而靠过来，讲了半小时学校里的事。'],
  [5, '周末去了山里', '手机没有信号的六个小时，是这个月最安静的时候。'],
  [4, '午休五分钟伸展', '肩膀是不是又耸起来了？和我一起松一松。'],
  [1, '写给正在难过的你', '不用马上好起来。先喝口热水，我们慢慢说。'],
  [2, '结婚第十年', '我们约好每周散一次步，不聊孩子，也不聊账单。'],
  [6, '第八次咨询结束', '原来说出“我需要帮助”以后，天并不会塌下来。'],
  [5, '雨声里的正念练习', '听雨落下，也听念头来了又走。'],
  [6, '阳台上的新叶子', '以为养不活的那盆花，今天发芽了。人大概也是这样。'],
]

const CASES: Draft[] = [
  [
    1,
    '失眠三年的她，怎样重新睡着',
    '来访者每晚躺下就开始担心睡不着。我们从固定起床时间做起，也谈了她不敢停下来的原因。',
    '八次咨询后，她说床终于不再像考场。本文经来访者同意，细节已作改动。',
  ],
  [
    2,
    '一对总在冷战的夫妻',
    '一个追问，一个沉默，两个人其实都在害怕失去对方。',
    '当他们能说出生气下面的委屈，对话才真正开始。本文经来访者同意，细节已作改动。',
  ],
  [
    3,
    '休学半年的少年回到了教室',
    '改变是从父母不再每天追问“什么时候去上学”开始的。',
    '先是一节课，再是半天。本文经来访者同意，细节已作改动。',
  ],
  [
    4,
    '升职以后，他却想辞职',
    '他总觉得成绩来自运气，迟早会被人看穿。',
    '我们一起核对事实，练习接受“足够好”。本文经来访者同意，细节已作改动。',
  ],
  [
    6,
    '三十岁，第一次对妈妈说不',
    '她把懂事当成被爱的条件，已经很多年。',
    '设立边界之后，母女反而更亲近了。本文经来访者同意，细节已作改动。',
  ],
  [
    1,
    '不敢坐地铁的日子',
    '一次惊恐发作以后，他的生活范围越来越小。',
    '从站台到一站路，他一点点拿回了自己的城市。本文经来访者同意，细节已作改动。',
  ],
]

const CASE_SECTIONS: Case['sections'][] = [
  [
    '对失眠的担心让身体在夜里保持警觉，白天补觉又打乱了节律。',
    '固定起床时间，困了再上床；睡前留十分钟写下担忧。',
    '入睡时间从两小时缩短到半小时以内。',
  ],
  [
    '追问是想确认自己重要，沉默是怕把事情弄得更糟，两者互相加强。',
    '一起画出争吵的循环，约定暂停的信号，练习先说感受。',
    '冷战从一周缩短到一个晚上。',
  ],
  ['一次考试失利后的羞耻感，加上全家的紧张，让回避成了唯一的出口。', '先与父母工作，再和学校商定逐级返校的安排。', ''],
  [
    '从小只有成绩被看见，他把每一次成功都当作下一场考验。',
    '记录自动出现的想法，逐条寻找证据，并尝试向同事求助。',
    '他留在了岗位上，也重新有了周末。',
  ],
  [
    '她很早就学会照顾母亲的情绪，把拒绝等同于伤害。',
    '在咨询室里演练表达，从很小的事情开始说出自己的意愿。',
    '内疚仍会出现，但不再替她做决定。',
  ],
  [
    '他把心跳加快理解为危险，回避带来的轻松又巩固了这个想法。',
    '了解惊恐的原理，列出害怕的阶梯，一级一级去体验。',
    '三个月后，他已能独自通勤。',
  ],
]

const WORKS: Draft[] = [
  [5, '跟着海浪做一次深呼吸', '吸气四拍，呼气六拍，让身体慢下来。'],
  [1, '一个动作，缓解紧张', '双手交叉轻拍肩膀，给自己一个拥抱。'],
  [2, '伴侣最想听到的三句话', '我在，我懂，我们一起想办法。'],
  [3, '孩子发脾气时怎么办', '先接住情绪，再处理事情。'],
  [4, '周一早晨的能量练习', '两分钟，为这一周定一个小小的心愿。'],
  [5, '催眠放松初体验', '你始终清醒，也随时可以停下。'],
  [6, '停止内耗的小方法', '分清哪些是我的事，哪些是别人的事。'],
  [5, '日落时分的冥想', '把今天交给晚霞。'],
  [1, '哭出来，也没有关系', '眼泪是身体在替你松一口气。'],
]

const piece = ([classId, title, ...paragraphs]: Draft, id: number, authorId: number, place: number): Piece => ({
  id,
  authorId,
  classId,
  title,
  paragraphs,
  picture: cover(id),
  views: 320 + ((id * 977) % 8600),
  likes: 12 + ((id * 53) % 340),
  forwards: (id * 11) % 46,
  published: daysAgo(0.1 + place * 0.7),
})

const POST_AUTHORS = [1, 3, 2, 101, 209, 220, 106, 105, 205, 201, 109, 203]
const POST_MEDIA = [
  'pictures',
  'video',
  'audio',
  'pictures',
  'none',
  'pictures',
  'video',
  'audio',
  'none',
  'pictures',
  'audio',
  'pictures',
]

const originals = () => [
  ...ARTICLES.map((draft, index): Article => {
    const id = index + 1
    const picture = cover(id, 'article')
    const written = piece(draft, id, cycle(COUNSELLOR_IDS.slice(0, 12), index), index)
    return { ...written, kind: 'article', picture, pictures: [picture], video: '', audio: '' }
  }),
  ...POSTS.map((draft, index): Article => {
    const id = ARTICLES.length + index + 1
    const media = POST_MEDIA[index]
    return {
      ...piece(draft, id, POST_AUTHORS[index]!, index * 1.5 + 0.4),
      kind: 'post',
      pictures: media === 'pictures' ? [cover(id), cover(id + 3), cover(id + 7)] : [],
      video: media === 'video' ? video(id) : '',
      audio: media === 'audio' ? audio(id) : '',
    }
  }),
]

/** A member's copy of an article or a post; its counts begin at 0. */
export function copyOf(
  source: Article,
  own: Pick<Article, 'id' | 'authorId' | 'published' | 'cardId' | 'postscriptId'>,
): Article {
  return { ...source, views: 0, likes: 0, forwards: 0, ...own, source }
}

const COPIES = [
  { id: 31, authorId: 2, sourceId: 5 },
  { id: 32, authorId: 2, sourceId: 22 },
  { id: 33, authorId: 3, sourceId: 6 },
  { id: 34, authorId: 3, sourceId: 1 },
]

/** The seeded card and postscript of the two Miravel members have their owner's id. */
const attachedBy = (authorId: number) => (authorId === 2 || authorId === 3 ? { cardId: authorId, postscriptId: authorId } : {})

/** Newest first, then the seeded copies. Articles have the ids 1 to 18, posts 19 to 30, copies 31 to 34. */
export const allArticles = state((): Article[] => {
  const firsts = originals().map(one => ({ ...one, ...attachedBy(one.authorId) }))
  const copies = COPIES.map(({ id, authorId, sourceId }) => {
    const source = firsts.find(one => one.id === sourceId)!
    const own = { id, authorId, published: source.published + 3600, ...attachedBy(authorId) }
    return { ...copyOf(source, own), views: (id * 37) % 200 }
  })
  return [...firsts.sort((a, b) => b.published - a.published), ...copies]
})

/** Open to nobody but their authors, who find them among their drafts. The newest first. */
export const drafts = state((): Article[] => {
  const own = { authorId: 2, views: 0, likes: 0, forwards: 0, video: '', audio: '', pictures: [] }
  const [title, text, picture] = ['给疲惫的人写一封信', '你已经撑了很久。今晚，先把灯调暗一点。', cover(5)]
  return [
    {
      ...own,
      id: SEEDS_FROM.content,
      kind: 'article',
      classId: 1,
      title,
      paragraphs: [text],
      picture,
      pictures: [picture],
      published: daysAgo(1),
      written: {
        info: '',
        json: [
          { type: BlockType.title, title },
          { type: BlockType.picture, content: picture },
          { type: BlockType.text, content: text },
        ],
      },
    },
    {
      ...own,
      id: SEEDS_FROM.content + 1,
      kind: 'post',
      classId: 6,
      title: '',
      paragraphs: ['窗外的桂花开了，咨询室里也香香的。'],
      picture: cover(8),
      pictures: [cover(8), cover(9)],
      published: daysAgo(3),
    },
  ]
})

/** Ids from 101. */
export const allCases = state(() =>
  CASES.map((draft, index): Case => {
    const written = piece(draft, 101 + index, COUNSELLOR_IDS[index]!, index * 3)
    return {
      ...written,
      pictures: [written.picture],
      tagIds: [written.classId],
      points: cycle([0, 30, 60], index),
      readers: new Set(),
      sections: CASE_SECTIONS[index]!,
    }
  }),
)

/** Short videos, with ids from 201. */
export const allWorks = state(() =>
  WORKS.map((draft, index): Work => ({
    ...piece(draft, 201 + index, cycle(COUNSELLOR_IDS.slice(0, 8), index), index * 2),
    video: video(index),
  })),
)

/** Those that nobody but their authors know of. Without a `rejection` they wait for the platform's review. The newest first. */
export const heldWorks = state((): Work[] => {
  const own = (draft: Draft, place: number) => {
    const id = SEEDS_FROM.content + 100 + place
    return { ...piece(draft, id, 2, place + 1), views: 0, likes: 0, forwards: 0, video: video(place) }
  }
  return [
    own([5, '雨天的窗边', '听三分钟雨声，什么都不用想。'], 0),
    { ...own([1, '一招治好失眠', '照着做，今晚就能睡着。'], 1), rejection: '标题承诺了疗效，请改成客观的描述。' },
  ]
})

/** Whether whoever asks may find it. A block between them and its first author hides a copy too, unless they made it. */
const isOpen = ({ authorId, rejection, source }: Pick<Article, 'authorId' | 'rejection' | 'source'>) =>
  !rejection && isShown(authorId) && (authorId === actor()?.id || isShown(source?.authorId))

export const articles = () => allArticles().filter(isOpen)
export const cases = () => allCases().filter(one => !one.deleted && isOpen(one))
export const works = () => allWorks().filter(isOpen)

export const articleById = (id: unknown) => articles().find(article => same(article.id, id))
export const caseById = (id: unknown) => cases().find(one => same(one.id, id))
/** Also one that is gone for others: to its author while they haven't deleted it, and to whoever has paid for it. */
export function caseFor(reader: Member | undefined, id: unknown) {
  const keeps = ({ authorId, deleted, readers }: Case) =>
    !!reader && (readers.has(reader.id) || (authorId === reader.id && !deleted))
  return caseById(id) ?? allCases().find(one => same(one.id, id) && keeps(one))
}
export const copiesBy = (memberId: number) => articles().filter(one => one.source && one.authorId === memberId)
