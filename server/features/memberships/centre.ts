/** The Miravel centre, the insights and their lists: all of them count the same tips, contacts and orders. */
import { Brought } from '@/features/content/articles/api'
import * as api from '@/features/memberships/miravel/api'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { nicknameOf } from '@server/world/account/blocks'
import { fansOf, followedBy } from '@server/world/account/follows'
import { memberById } from '@server/world/account/members'
import { type Article, articles, copiesBy } from '@server/world/content/articles'
import { businessCards, postscripts } from '@server/world/content/businessCards'
import { contactsFor, ordersFor, reachOf, type Scope, tipsFor } from '@server/world/content/reach'
import { asPost } from '@server/world/content/rows'
import { isMiravel } from '@server/world/memberships/memberships'
import { momentText } from '@server/world/orders/rows'

forMembers(api.miravelCentre, (_, { id, head_img, nickname }) => {
  const written = articles().filter(article => article.authorId === id).length
  return {
    data: {
      head_img,
      nickname,
      fensi: fansOf(id).length,
      count: followedBy(id).length,
      attention: written,
      is_new: Number(written + businessCards.of(id).length + postscripts.of(id).length > 0),
      nav: reachOf({ memberId: id }),
    },
  }
})

forMembers(api.insights, (fields, { id: memberId }) => {
  const copies = copiesBy(memberId).sort((a, b) => b.published - a.published)
  const { count, data } = paged(copies, fields)
  const vip = isMiravel(memberId)
  return {
    count,
    vip: String(Number(vip)),
    data: data.map(copy => ({
      id: copy.id,
      json: [asPost(copy)],
      member: { nickname: nicknameOf(memberById(copy.source?.authorId)) },
      created_time: momentText(copy.published),
      ...(vip ? reachOf({ memberId, articleId: copy.id }) : { views: copy.views }),
    })),
  }
})

const gestureRow = ({ article, fromId, at }: { article: Article; fromId: number; at: number }) => ({
  title: article.title,
  member_id: fromId,
  nickname: nicknameOf(memberById(fromId)),
  created_time: momentText(at),
})

const LISTS: Record<string, { title: string; rows(scope: Scope): api.TipListRow[] }> = {
  [Brought.tips]: { title: '打赏收益', rows: scope => tipsFor(scope).map(tip => ({ ...gestureRow(tip), price: tip.fen })) },
  [Brought.contacts]: { title: '私信记录', rows: scope => contactsFor(scope).map(gestureRow) },
  [Brought.orders]: {
    title: '订单记录',
    rows: scope =>
      ordersFor(scope).map(({ order, as }) => ({
        sn: order.sn,
        type: as,
        nickname: nicknameOf(memberById(order.member)),
        pay_time: momentText(order.paidAt),
        price: order.fen,
      })),
  },
}

forMembers(api.broughtByArticles, (fields, member) => {
  const kind = LISTS[Number(fields.type)]
  if (!kind) return refuse('记录类型不正确')
  const rows = kind.rows({ memberId: member.id, articleId: Number(fields.article_id) })
  const { count, data: list } = paged(rows, fields)
  return { title: kind.title, count, list, price: rows.reduce((sum, row) => sum + Number(row.price ?? 0), 0) }
})

const as = '13800000002'
examples({
  '/pages/home/miravelMember/miravelMemberList': { as },
  '/pages/home/miravelMember/dataInsights': { as },
  '/pages/home/miravelMember/infoList': { query: { type: Brought.tips }, as },
  '/pages/home/miravelMember/orderDetail': { query: { article_id: 31 }, as },
})
