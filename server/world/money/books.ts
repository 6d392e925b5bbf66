/** The partner's books, and who has bought which. */
import { same } from '@/platform/basics'
import type { Member } from '@server/world/account/members'
import { nobody, type OrderKind, paidOrdersOf } from '@server/world/orders/orders'

export const BOOKS = [
  { id: 1, title: '与情绪和解', author: '林晚舟', fen: 1999, about: '写给总说“我没事”的人' },
  { id: 2, title: '睡个好觉', author: '周亦安', fen: 3680, about: '二十一天，把夜晚还给自己' },
  { id: 3, title: '好好说话的两个人', author: '苏禾', fen: 4500, about: '亲密关系里的倾听与表达' },
  { id: 4, title: '给自己的十二封信', author: '沈知秋', fen: 2990, about: '一个月写一封，慢慢看见自己' },
]
export type Book = (typeof BOOKS)[number]
export const bookById = (id: unknown) => BOOKS.find(book => same(book.id, id))

export const bookSale: OrderKind<{ book: number }> = { paid() {}, concerns: nobody }

/** The latest first. */
export const booksBoughtBy = (reader?: Member) =>
  paidOrdersOf(bookSale).flatMap(({ member, detail, fen, paidAt }) =>
    member === reader?.id ? [{ book: bookById(detail.book)!, fen, paidAt }] : [],
  )
