import type { ContentBlock } from '@/features/content/articles/api'
import type { PostBlock } from '@/features/content/articles/postBlocks'
import { addArticle, ArticleStatus, type ArticleToSave, HeartConvert } from '@/features/content/forwarding/api'
import { savePost } from '@/features/content/writing/api'
import { same } from '@/platform/basics'
import { readJson, routeText } from '@/platform/routes'
import { forMembers, refuse, type Sent } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { tellMember } from '@server/world/chat/notices'
import { allArticles, type Article, articleById, copyOf, drafts } from '@server/world/content/articles'
import { businessCards, postscripts } from '@server/world/content/businessCards'
import { rewardPublishing } from '@server/world/content/publishing'
import { asArticle } from '@server/world/content/rows'
import { isMiravel } from '@server/world/memberships/memberships'
import { drop, daysAgo, nextId } from '@server/world/state'
import { WITHDRAWN } from './articles'
import { wholeContentOf } from './reading'

const counsellor = { as: '13800000002' }
examples({
  '/pages/min/yisuse/writeArticle': { ...counsellor, query: { istype: 2 } },
  '/pages/min/yisuse/Twitter/Twitter': { ...counsellor, query: { istype: 3, art_id: 1, to_id: 0 } },
})

const ownPiece = (id: unknown, member: Member) =>
  [...allArticles(), ...drafts()].find(one => same(one.id, id) && one.authorId === member.id && !one.source)

forMembers(HeartConvert, ({ id }, member) => {
  const article = articleById(id) ?? ownPiece(id, member)
  if (!article) return WITHDRAWN
  const content = { ...wholeContentOf(article), ...(article.kind === 'post' && { new: '2', json: asArticle(article) }) }
  const attached = article.authorId === member.id && { card_id: article.cardId, postscript_id: article.postscriptId }
  return { data: { ...content, ...attached } }
})

/** Only the member's own card and postscript can be attached. */
const attachedIn = ({ card_id, postscript_id }: Pick<Sent<ArticleToSave>, 'card_id' | 'postscript_id'>, { id }: Member) => ({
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
  allArticles().unshift(copy)
  source.forwards++
  return { id: copy.id, msg: '转发成功' }
}

type Written = Omit<Article, 'id' | 'authorId' | 'views' | 'likes' | 'forwards' | 'published'>

/** Copies are taken down with their article. Once its author has mended it, they return with the new words. */
function bringBackCopies(article: Article) {
  for (const copy of allArticles().filter(({ source, rejection }) => source === article && rejection)) {
    const { id, authorId, published, cardId, postscriptId, views, likes, forwards } = copy
    Object.assign(copy, copyOf(article, { id, authorId, published, cardId, postscriptId }), { views, likes, forwards })
    const text = `您转发的文章“${copy.title}”已由原作者修改，重新发布了。`
    tellMember(authorId, { title: '内容恢复', text }, routeText('/pages/CreatorCenter/Mywork/Mywork', { type: 1 }))
  }
}

/** An author's new text, or the new form of an earlier one. A draft needs nothing, not even a title. */
function keep(sent: { id: string; status: string }, written: Written, member: Member) {
  const earlier = ownPiece(sent.id, member)
  if (Number(sent.id) && !earlier) return refuse('只能编辑自己的文章')
  const isDraft = same(sent.status, ArticleStatus.draft)
  if (!isDraft && !written.title.trim()) return refuse('请输入标题')

  const [home, other] = isDraft ? [drafts(), allArticles()] : [allArticles(), drafts()]
  const isNew = !home.includes(earlier!)
  const fresh = { id: nextId(), authorId: member.id, views: 0, likes: 0, forwards: 0, published: daysAgo(0) }
  const article: Article = Object.assign(earlier ?? fresh, { rejection: undefined }, written, isNew && { published: daysAgo(0) })
  drop(other, one => one === article)
  if (isNew) home.unshift(article)
  if (!isDraft) bringBackCopies(article)
  const intdata = isDraft || !isNew ? { code: 0 } : rewardPublishing(member)
  return { id: article.id, msg: isDraft ? '保存成功' : '发布成功', intdata }
}

const blocksIn = <Block>(json: string) => {
  const blocks = readJson<Block[]>(json)
  return Array.isArray(blocks) ? blocks.filter(Boolean) : []
}

function write(fields: Sent<ArticleToSave>, member: Member) {
  const { title, content2, thumb1, info } = fields
  const written: Written = {
    kind: same(fields.new, 1) ? 'post' : 'article',
    classId: Number(fields.article_type),
    subClassId: Number(fields.class_id) || undefined,
    title,
    paragraphs: [content2],
    picture: thumb1,
    pictures: thumb1 ? [thumb1] : [],
    video: '',
    audio: '',
    written: { info, json: blocksIn(fields.json) },
    ...attachedIn(fields, member),
  }
  return keep(fields, written, member)
}

forMembers(addArticle, (fields, member) => (Number(fields.forward_id) ? forward : write)(fields, member))

forMembers(savePost, (fields, member) => {
  const blocks = blocksIn<Partial<PostBlock>>(fields.json)
  const pictures = blocks.flatMap(({ imagelist = [] }) => imagelist)
  const json = blocks.map((block): ContentBlock => ({ ...block, thumb_type: block.imagelist?.length ?? 0 }))
  const written: Written = {
    kind: 'post',
    classId: Number(fields.article_type),
    title: blocks[0]?.type_title ?? '',
    paragraphs: blocks.map(({ informationText = '' }) => informationText),
    picture: pictures[0] ?? '',
    pictures,
    video: blocks.flatMap(({ video_list = [] }) => video_list)[0] ?? '',
    audio: blocks.find(({ audio_list }) => audio_list)?.audio_list ?? '',
    written: { info: '', json },
    ...attachedIn(fields, member),
  }
  return keep(fields, written, member)
})
