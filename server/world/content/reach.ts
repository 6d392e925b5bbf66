/** What a member's articles have brought: tips, chats and orders. */
import { allArticles, type Article } from './articles'
import { isShown } from '../account/blocks'
import { consultations, paymentOf } from '../counselling/consultations'
import type { Through } from '../courses/courseOrders'
import { type Order, orders } from '../orders/orders'
import { daysAgo, state } from '../state'

/** All of a member's articles, or one of them. */
export interface Scope {
  memberId: number
  articleId?: number
}

interface Gesture {
  article: Article
  fromId: number
  /** Unix seconds. */
  at: number
}
type Tip = Gesture & { fen: number }

const FIRST_AUTHOR_PERCENT = 60

/** Also what has been taken down: its tips and orders remain. */
const written = (articleId: number) => allArticles().find(({ id }) => id === articleId)

const gesture = (articleId: number, fromId: number, days: number) => ({
  article: written(articleId)!,
  fromId,
  at: daysAgo(days),
})

/** Newest first, like `contacts`. */
export const tips = state((): Tip[] => [
  { ...gesture(1, 201, 0.02), fen: 660 },
  { ...gesture(34, 204, 0.03), fen: 1000 },
  { ...gesture(2, 203, 0.5), fen: 1880 },
  { ...gesture(31, 205, 1.2), fen: 2000 },
  { ...gesture(33, 202, 2.4), fen: 5200 },
])

export const contacts = state(() => [gesture(1, 201, 0.01), gesture(2, 203, 0.4), gesture(31, 1, 1.1), gesture(33, 1, 2.2)])

/** Who gets how much of a tip; together they get all of it. */
export function sharesOf({ article, fen }: Pick<Tip, 'article' | 'fen'>) {
  const firstAuthorId = (article.source ?? article).authorId
  if (firstAuthorId === article.authorId) return [{ memberId: firstAuthorId, fen }]
  const firstShare = Math.round((fen * FIRST_AUTHOR_PERCENT) / 100)
  return [
    { memberId: firstAuthorId, fen: firstShare },
    { memberId: article.authorId, fen: fen - firstShare },
  ]
}

const covers = ({ memberId, articleId }: Scope, article: Article) =>
  article.authorId === memberId && (!articleId || article.id === articleId)

/** With the member's own share as `fen`. Tips on the copies of an article count for it too. */
export const tipsFor = ({ memberId, articleId }: Scope) =>
  tips()
    .filter(({ article }) => !articleId || article.id === articleId || article.source?.id === articleId)
    .flatMap(tip => sharesOf(tip).flatMap(share => (share.memberId === memberId ? [{ ...tip, fen: share.fen }] : [])))

export const contactsFor = (scope: Scope) => contacts().filter(({ article, fromId }) => covers(scope, article) && isShown(fromId))

/** The paid ones, newest first. */
export function ordersFor(scope: Scope) {
  const counselling = consultations().map(one => ({
    articleId: one.articleId,
    order: paymentOf(one),
    as: one.packageId ? '套餐' : '咨询',
  }))
  const studying = [...orders().values()].map(order => ({
    articleId: (order as Order<Through | undefined>).detail?.article,
    order,
    as: '课程',
  }))
  return [...counselling, ...studying]
    .flatMap(({ articleId, ...sale }) => {
      const article = articleId && written(articleId)
      return article && covers(scope, article) && sale.order.status === 'paid' ? [{ ...sale, article }] : []
    })
    .sort((a, b) => b.order.createdAt - a.order.createdAt)
}

const sum = (figures: number[]) => figures.reduce((total, figure) => total + figure, 0)

export function reachOf(scope: Scope) {
  const own = allArticles().filter(article => covers(scope, article))
  const received = tipsFor(scope)
  return {
    views: sum(own.map(({ views }) => views)),
    forward: sum(own.map(({ forwards }) => forwards)),
    tip: sum(received.map(({ fen }) => fen)),
    tipnum: new Set(received.map(({ fromId }) => fromId)).size,
    private: contactsFor(scope).length,
    order_num: ordersFor(scope).length,
  }
}
