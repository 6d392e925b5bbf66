import { inboxOf } from '@server/world/chat/notices'
import { commentsOn, pieceComments } from '@server/world/content/comments'
import { ask } from '@test/asking'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { actOnArticle, ArticleAction } from '@/features/content/articles/api'
import { addArticleComment } from '@/features/content/comments/api'
import { asBlocks } from '@/features/content/comments/thread'
import { InteractionMode } from './api'

const PAGE = '/pages/min/yisuse/myactive'
const DYNAMICS = '/pages/min/yisuse/cond/cond'
const OWN_ARTICLE = 1

const comment = (content: string, is_none: 0 | 1 = 0) =>
  ask(1, addArticleComment, { article_id: OWN_ARTICLE, content: asBlocks(content), to_id: 0, is_none })

test('a comment and a like reach the author, and an anonymous reader stays so', async () => {
  const app = await startApp(PAGE, { type: InteractionMode.replies }, { as: COUNSELLOR })
  await comment('<b>写得真好</b>')
  await comment('不想留名', 1)
  await ask(1, actOnArticle, { id: OWN_ARTICLE, mode: ArticleAction.like })
  await app.wait()
  const [anonymous, named] = app.all('article')
  expect(anonymous!.textContent).toContain('匿名用户')
  expect(anonymous!.textContent).not.toContain('林晓')
  expect(named!.textContent).toMatch(/林晓.*<b>写得真好<\/b>/)

  await app.open(PAGE, { type: InteractionMode.likes })
  const likes = app.all('article').length
  expect(app.all('article')[0]!.textContent).toContain('林晓')
  await ask(4, actOnArticle, { id: OWN_ARTICLE, mode: ArticleAction.like })
  await app.wait()
  expect(app.all('article')).toHaveLength(likes + 1)
  await app.open(DYNAMICS)
  expect(app.text()).toMatch(/匿名用户 回复了：不想留名.*林晓 回复了：<b>写得真好<\/b>.*林晓 2026/)
})

test('an answer to one’s own comment stands over that comment', async () => {
  const app = await startApp(PAGE, { type: InteractionMode.replies }, { as: '13800000201' })
  expect(app.text()).toContain('回复了你的评论')
  expect(app.text()).toContain('我的评论：“先别急着赶走它”这句话，我记在便签上了。')
})

test('a reply is answered where it stands, and its author hears of it', async () => {
  const app = await startApp(PAGE, { type: InteractionMode.replies }, { as: '13800000201' })
  await app.tap('回复')
  expect(app.route()).toBe('/pages/home/course/moreComment')
  app.find('评论一下吧~').focus()
  await app.type('评论一下吧~', '今晚再试一次')
  await app.tap('发送')
  const [said] = pieceComments()
  expect(said).toMatchObject({ text: '今晚再试一次', answers: { text: app.all('article p')[0]!.textContent }, thread: { id: 1 } })
  expect(app.text()).toContain('今晚再试一次')
  expect(inboxOf(said!.answers!.authorId).notices[0]!.text).toContain('今晚再试一次')
})

test('an own comment is deleted after a yes', async () => {
  const app = await startApp(PAGE, {}, { as: CLIENT })
  const own = pieceComments().find(({ authorId }) => authorId === 1)!
  await app.tap('删除')
  await app.tap('取消')
  expect(app.text()).toContain(own.text)
  await app.tap('删除')
  await app.tap('确定')
  expect([app.toast(), app.text().includes(own.text)]).toEqual(['删除成功！', false])
  expect(commentsOn(own.pieceId)).not.toContain(own)
})

test.for([
  [{ type: 1, is_old: 0 }, '/pages/home/article/article-item-new', '先别急着赶走它'],
  [{ type: '1', is_old: 1 }, '/pages/home/article/article-item', '先别急着赶走它'],
  [{ type: 2, article_id: 201 }, '/pages/newstyle/newstyle', '跟着海浪做一次深呼吸'],
  [{ type: 3 }, '/pages/course/courseDetail/index', '21 天情绪自愈课'],
  [{ type: 4 }, PAGE, '标题'],
] as const)('a row about %o opens %s', async ([row, route, shown]) => {
  const lists = [{ id: 1, article_id: 1, title: '标题', ...row }]
  const answer = ({ page }: Record<string, string>) => ({ code: 1, response_data: { lists: page === '1' ? lists : [] } })
  const app = await startApp(PAGE, { type: InteractionMode.likes }, { as: COUNSELLOR, replies: { my_dynamic_list: answer } })
  await app.tap('标题')
  expect([app.route(), app.text()]).toEqual([route, expect.stringContaining(shown)])
  if (route === PAGE) expect(app.toast()).toBe('暂不支持查看详情！')
})
