/** What is said under articles and cases. The two never share an id, so `pieceId` names either. */
import { cycle, daysAgo, state } from '../state'
import { areApart, isShown } from '../account/blocks'
import { NEIGHBOUR_IDS } from '../account/townsfolk'
import { allArticles, allCases } from './articles'

export interface PieceComment {
  id: number
  pieceId: number
  authorId: number
  text: string
  pictures?: string[]
  anonymous?: boolean
  /** Of a reply: the comment that its thread hangs on, and the comment or reply that it answers. */
  thread?: PieceComment
  answers?: PieceComment
  /** Unix seconds. */
  at: number
}

function threadOn(pieceId: number, first: number, [opening, ...replies]: [author: number, text: string][]) {
  const said = ([authorId, text]: [number, string], place: number) => ({
    id: first + place,
    pieceId,
    authorId,
    text,
    at: daysAgo(2 - place / 4),
  })
  const thread: PieceComment = said(opening!, 0)
  return [
    thread,
    ...replies.map((reply, index): PieceComment => ({ ...said(reply, index + 1), thread, answers: thread })),
  ].reverse()
}

const REMARKS = [
  '读完心里松了一点，谢谢。',
  '正好是我最近的状态，先收藏，慢慢练。',
  '转给家里人看了，我们难得好好聊了一次。',
  '原来不是只有我这样。',
  '写得真温柔，今晚就试试。',
]

/** Up to three under each of `count` pieces. */
const remarksFrom = (firstPiece: number, count: number) =>
  Array.from({ length: count }, (_, index) => firstPiece + index).flatMap(pieceId =>
    Array.from({ length: pieceId % 4 }, (_, place): PieceComment => ({
      id: pieceId * 20 + place,
      pieceId,
      authorId: cycle(NEIGHBOUR_IDS, pieceId + place * 3),
      text: cycle(REMARKS, pieceId + place),
      at: daysAgo(0.05 + place / 50),
    })),
  )

/** The newest first. Comment 1 opens a thread under article 1, and comment 11 one under case 101. */
export const allComments = state(() => [
  ...threadOn(1, 1, [
    [201, '“先别急着赶走它”这句话，我记在便签上了。'],
    [2, '谢谢你，愿它在需要的时候陪着你。'],
    [1, '我也是，试过几次，真的会轻一点。'],
    [203, '说起来容易，做起来还是得练。'],
  ]),
  ...threadOn(101, 11, [
    [202, '想请教一下，这样的咨询一般要做多久？'],
    [2, '因人而异，这位来访者前后一共八次。'],
    [205, '看完很受鼓舞。'],
  ]),
  ...remarksFrom(2, 29),
  ...remarksFrom(102, 5),
])

const authorOf = (pieceId: number) => [...allArticles(), ...allCases()].find(({ id }) => id === pieceId)?.authorId

/** What whoever asks may read. Under a text nobody sees comments by members whom a block parts from its author. */
export const pieceComments = () =>
  allComments().filter(({ authorId, pieceId }) => isShown(authorId) && !areApart(authorOf(pieceId), authorId))

/** Without the replies. */
export const commentsOn = (pieceId: number) => pieceComments().filter(one => one.pieceId === pieceId && !one.thread)
