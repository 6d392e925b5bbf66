import { refreshScreensOf } from '@server/messaging/pushes'
import { isFollowing } from '@server/world/account/follows'
import { footprints } from '@server/world/account/visits'
import { articleById } from '@server/world/content/articles'
import { commentsOn } from '@server/world/content/comments'
import { contacts, tips } from '@server/world/content/reach'
import { ballotsFor, runningEntryOf } from '@server/world/points/votes'
import { type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { expect, onTestFinished, test, vi } from 'vitest'
import { events } from '@/platform/events'

const POST = '/pages/home/article/article-item'
const ARTICLE = '/pages/home/article/article-item-new'

function updates() {
  const heard = vi.fn()
  onTestFinished(events.on('article_update', heard))
  return heard
}

async function hold(app: App, text: string) {
  app.find(text).dispatchEvent(new Event('pointerdown', { bubbles: true }))
  await app.wait(600)
}

test.each([
  [POST, '二级咨询师', undefined],
  [ARTICLE, '国家二级咨询师', '3'],
] as const)('%s is read, commented and liked, and tells the cards', async (route, badge, length) => {
  const app = await startApp(route, { ids: 1 }, { as: CLIENT })
  const heard = updates()
  const { likes } = articleById(1)!
  expect(app.find(badge)).toBeTruthy()
  expect(app.text()).toMatch(/焦虑来的时候.*哨兵.*关于我.*打电话.*服务.*3条回复/)
  expect(footprints()[0]).toMatchObject({ kind: 'article', objectId: 1 })

  await app.type('已评1条', '有帮助')
  await app.tap('发送')
  expect(app.toast()).toBe('评论成功')
  expect(app.requests('_comment_add')[0]?.fields.length || undefined).toBe(length)
  await app.tap(`点赞 ${likes}`)
  await app.tap('发信息')
  expect(app.query()).toEqual({ conversationID: 'C2C2' })
  expect(contacts()[0]).toMatchObject({ fromId: 1, article: { id: 1 } })
  expect(heard.mock.calls).toEqual([[{ type: 'comment_num', article_id: '1', num: 2, zan: likes + 1, is_zan: 1 }]])
})

test.each([
  ['in edit mode', { type: 'edit' }, {}],
  ['without the comments', {}, { article_comment_list: 'refused' }],
  ['without the article', {}, { article_info: 'refused' }],
] as const)('the cards keep their figures %s', async (_, query, replies) => {
  const app = await startApp(POST, { ids: 19, ...query }, { as: CLIENT, replies })
  const heard = updates()
  await app.hide()
  expect(heard).not.toHaveBeenCalled()
})

test('an author sees the tip of a reader on their open article', async () => {
  const app = await startApp(ARTICLE, { ids: 1 }, { as: COUNSELLOR })
  expect(app.find('打赏 2')).toBeTruthy()
  tips().unshift({ article: articleById(1)!, fromId: 1, fen: 520, at: 0 })
  refreshScreensOf(2)
  await app.wait()
  expect(app.find('打赏 3')).toBeTruthy()
})

test('only one’s own comment is deleted by holding it', async () => {
  const app = await startApp(POST, { ids: 1 }, { as: COUNSELLOR })
  await hold(app, '“先别急着赶走它”这句话，我记在便签上了。')
  expect(app.text()).not.toContain('是否删除')
  await app.type('已评1条', '谢谢大家')
  await app.tap('发送')
  await app.tap('回复')
  expect(app.toast()).toBe('暂不能评论')
  await app.pullDown()
  await app.hide()
  await app.hide(false)
  await hold(app, '谢谢大家')
  await app.tap('确定')
  expect([app.toast(), commentsOn(1).length, !!app.find('已评1条')]).toEqual(['删除成功', 1, true])
})

test.each([
  [POST, ARTICLE],
  [ARTICLE, ARTICLE, ARTICLE],
] as const)('a withdrawn article on %s', async (route, ...after) => {
  const app = await startApp(ARTICLE, { ids: 1 })
  await app.open(route, { ids: 999 })
  expect([app.toast(), app.text().match(/已删除或下架/g)?.length]).toEqual([undefined, 1])
  await app.wait(3000)
  expect(app.routes()).toEqual(after)
})

test('following turns the button into a message, and a running vote is offered', async () => {
  const app = await startApp(ARTICLE, { ids: 5 }, { as: '13800000004' })
  const author = articleById(5)!.authorId
  await app.tap('+ 关注')
  expect([app.toast(), !!app.find('发信息'), isFollowing(4, author), isFollowing(4, 5)]).toEqual(['关注成功', true, true, false])
  const before = ballotsFor(runningEntryOf(5)!).length
  await app.tap('为他投票')
  expect([app.toast(), ballotsFor(runningEntryOf(5)!).length]).toEqual(['投票成功', before + 1])
})

test.each([
  [1, true],
  [0, false],
])('a trial of the membership is advertised, for as long as it lasts, with the perk at %i: %s', async (isvip, told) => {
  const article = { id: 5, member_id: 3, isvip }
  const replies = { article_info: { code: 1, sin: 5, response_data: article } }
  const app = await startApp(ARTICLE, { ids: 5 }, { as: CLIENT, replies })
  expect(app.text().includes('限时免费体验')).toBe(told)
  await app.wait(5500)
  expect(app.text()).not.toContain('限时免费体验')
})

test('a title that the text begins with is shown once', async () => {
  const info = '<div class="title">光 &amp; 影</div><div class="info">正文</div>'
  const world = () => void Object.assign(articleById(1)!, { title: '光 & 影', written: { info, json: [] } })
  const app = await startApp(ARTICLE, { ids: 1 }, { world })
  expect(app.text().match(/光 & 影/g)).toHaveLength(1)
})
