import { articleFeed } from '@/features/content/articles/api'
import * as api from '@/features/home/miravel/api'
import { answer, forMembers, paged } from '@server/frame'
import type { Member } from '@server/world/account/members'
import { type Article, ARTICLE_CLASSES, articles } from '@server/world/content/articles'
import { articleRow } from '@server/world/content/rows'
import { waitingFor } from '@server/world/counselling/consultationSteps'
import { questionnaireAnswers, questionnaireDeclined } from '@server/world/counselling/questionnaires'
import { courses } from '@server/world/courses/courses'
import { courseRow, promotionRow } from '@server/world/courses/rows'
import { listedFor } from '@server/world/orders/rows'
import { seen, showingIn } from '@server/world/promotion/adverts'
import { DAY, daysAgo } from '@server/world/state'

const HOUR = 1 / 24
const relaxing = (article: Article) => ARTICLE_CLASSES.find(({ id }) => id === article.classId)?.title.includes('放松')

const rowsOf = (list: Article[], viewer?: Member): api.FeedRow[] =>
  list.map(article => ({ ...articleRow(article, viewer), type: api.FeedKind.article }))

function recommended(kind: string, viewer?: Member) {
  const written = articles().filter(article => article.kind === 'article')
  const chosen =
    kind === '2' ? written.filter(relaxing) : written.filter(article => !relaxing(article)).sort((a, b) => b.views - a.views)
  return rowsOf(chosen.slice(0, kind === '2' ? 3 : 4), viewer)
}

function feed(keywords: string, viewer?: Member) {
  const rows = rowsOf(
    articles().filter(({ title }) => title.includes(keywords)),
    viewer,
  )
  if (keywords) return rows
  const shelf = courses()
    .slice(3, 5)
    .map(course => courseRow(course, viewer))
  rows.splice(3, 0, { type: api.FeedKind.courses, project: shelf })
  rows.splice(7, 0, ...showingIn(1).map(advert => ({ type: api.FeedKind.promotion, ...promotionRow(advert) })))
  return rows
}

answer(articleFeed, (fields, viewer) => {
  const rows = fields.tuijian ? recommended(fields.tuijian, viewer) : feed(fields.keywords, viewer)
  const { count, data } = fields.aaa ? { count: rows.length, data: rows } : paged(rows, fields)
  seen(
    data.flatMap((row): { tuiguang?: unknown }[] =>
      api.isKind(row, 'courses') ? (row.project ?? []) : api.isKind(row, 'promotion') ? [row] : [],
    ),
  )
  return { data: fields.aaa ? data : { count, data } }
})

/** Those who have published before are reminded after a week. */
forMembers(api.daysWithoutPost, (_, member) => {
  const times = articles().flatMap(({ authorId, published }) => (authorId === member.id ? [published] : []))
  const day = times.length ? Math.floor((daysAgo(0) - Math.max(...times)) / DAY) : 0
  return { day, sin: 30, tig: Number(day >= 7) }
})

/** Only those that can still be paid, in the list to which the reminder leads. */
forMembers(api.unfinishedOrders, (_, member) => {
  const open = listedFor(member, 'buyer').filter(
    ({ order, row }) => order.status === 'unpaid' && !row.lapsed && order.createdAt > daysAgo(HOUR),
  )
  const waiting = waitingFor(member).filter(order => order.paidAt > daysAgo(HOUR))
  return { response_data: { buy_order: open.length, sale_order: waiting.length } }
})

/** Offered to those whose profile has no birthday, until they decline. */
forMembers(api.questionnaireDue, (_, member) => ({
  data: {
    is_popup: Number(!member.birthday && !questionnaireDeclined().has(member.id) && !questionnaireAnswers().has(member.id)),
  },
}))
