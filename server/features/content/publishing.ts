import type { ContentBlock } from '@/features/content/articles/api'
import { addArticle, ArticleStatus, type ArticleToSave, HeartConvert } from '@/features/content/forwarding/api'
import { same } from '@/platform/basics'
import { readJson } from '@/platform/routes'
import { forMembers, refuse, type Sent } from '@server/frame'
import type { Member } from '@server/world/account/members'
import { type Article, articleById, articles, copyOf } from '@server/world/content/articles'
import { businessCards, postscripts } from '@server/world/content/businessCards'
import { isMiravel } from '@server/world/memberships/memberships'
import { daysAgo, nextId, state } from '@server/world/state'
import { WITHDRAWN } from './articles'
import { wholeContentOf } from './reading'

/** Saved, but in no list and open to nobody. */
const drafts = state((): Article[] => [])

forMembers(HeartConvert, ({ id }) => {
  const article = articleById(id)
  return article ? { data: wholeContentOf(article) } : WITHDRAWN
})

/** Only the member's own card and postscript can be attached. */
const attachedIn = ({ card_id, postscript_id }: Sent<ArticleToSave>, { id }: Member) => ({
  cardId: Number(businessCards.find(id, card_id)?.id) || undefined,
  postscriptId: Number(postscripts.find(id, postscript_id)?.id) || undefined,
})

/** The words are the source's, whatever was sent: they stand under the first author's name. */
function forward(fields: Sent<ArticleToSave>, member: Member) {
  if (!isMiravel(member.id)) return refuse('文章换名片是会员特权，请先开通会员')
  const named = articleById(fields.forward_id)
  const source = articleById((named?.source ?? named)?.id)
  if (!source) return WITHDRAWN
  const copy = copyOf(source, { id: nextId(), authorId: member.id, published: daysAgo(0), ...attachedIn(fields, member) })
  articles().unshift(copy)
  source.forwards++
  return { id: copy.id, msg: '转发成功' }
}

function write(fields: Sent<ArticleToSave>, member: Member) {
  const { id, title, content2, thumb1, info } = fields
  const earlier = [...articles(), ...drafts()].find(one => same(one.id, id) && one.authorId === member.id && !one.source)
  if (Number(id) && !earlier) return refuse('只能编辑自己的文章')
  if (!title.trim()) return refuse('请输入标题')

  const json = readJson<ContentBlock[]>(fields.json)
  const fresh = {
    id: nextId(),
    authorId: member.id,
    views: 0,
    likes: 0,
    forwards: 0,
    published: daysAgo(0),
    video: '',
    audio: '',
  }
  const article: Article = Object.assign(earlier ?? fresh, {
    kind: same(fields.new, 1) ? ('post' as const) : ('article' as const),
    classId: Number(fields.article_type),
    title,
    paragraphs: [content2],
    picture: thumb1,
    pictures: thumb1 ? [thumb1] : [],
    written: { info, json: Array.isArray(json) ? json.filter(Boolean) : [] },
    ...attachedIn(fields, member),
  })

  const isDraft = same(fields.status, ArticleStatus.draft)
  const [home, other] = isDraft ? [drafts(), articles()] : [articles(), drafts()]
  if (other.includes(article)) other.splice(other.indexOf(article), 1)
  if (!home.includes(article)) home.unshift(article)
  return { id: article.id, msg: isDraft ? '保存成功' : '发布成功' }
}

forMembers(addArticle, (fields, member) => (Number(fields.forward_id) ? forward : write)(fields, member))
