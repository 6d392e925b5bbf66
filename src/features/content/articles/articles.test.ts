import { runningEntryOf } from '@server/world/points/votes'
import { CLIENT, showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h, reactive } from 'vue'
import { events } from '@/platform/events'
import type { ArticleListItem } from './api'
import ArticleCard from './ArticleCard.vue'
import CaseCard from './CaseCard.vue'

const POST = '/pages/home/article/article-item'
const ARTICLE = '/pages/home/article/article-item-new'
const PROFILE = '/pages/new_counsel/consult/consult_details'

const article = (own: Partial<ArticleListItem> = {}) =>
  reactive({ id: 4, new: '2', title: '标题', member_id: 104, nickname: '作者', follow: 0, del: 0, ...own })
const cards = (rows: ArticleListItem[], use?: 'vote' | 'following') =>
  showPart(() => rows.map(row => h(ArticleCard, { row, use })), { as: CLIENT })

test.for([
  [{}, '标题', [ARTICLE], '下班后还在想工作'],
  [{ new: 1, json: [{ type_title: '随笔' }] }, '随笔', [POST], '下班后还在想工作'],
  [{ id: 0 }, '标题', [], ''],
  [{}, '作者', [PROFILE], '名片陆嘉树'],
  [{ member_id: 0 }, '作者', [], ''],
] as [Partial<ArticleListItem>, string, string[], string][])(
  'with %o a tap on %s opens %o',
  async ([own, text, opened, shown]) => {
    const app = await cards([article(own)])
    const target = app.find(text)
    await app.tap(text)
    expect(target.closest('[inert]') !== null, 'a second tap is out of reach').toBe(opened.length > 0)
    expect([app.routes().slice(1), app.text()]).toEqual([opened, expect.stringContaining(shown)])
  },
)

test('following reaches every card of the author, and one’s own offers none', async () => {
  const app = await cards([article(), article({ id: 5 }), article({ member_id: 107 }), article({ member_id: '1' })])
  const offers = () => app.text().split('+ 关注').length - 1
  app.mood('refused')
  await app.tap('+ 关注')
  expect(offers()).toBe(3)
  app.mood('normal')
  await app.tap('+ 关注')
  expect([app.toast(), offers()]).toEqual(['关注成功', 1])
  expect(app.requests('/attention_operation').at(-1)?.fields).toMatchObject({ type: '3', id: '104' })
})

test('unfollowing in the follow feed takes all of the author’s cards away', async () => {
  const app = await cards(
    [2, 3, 2].map(member_id => article({ member_id, is_attention: Number(member_id === 2) })),
    'following',
  )
  await app.tap('互相关注')
  expect([app.toast(), app.all('article').length]).toEqual(['取消关注成功', 1])
  expect(app.text()).toContain('已关注')
})

test('a vote counts when the server counts it', async () => {
  const { voteId, id } = runningEntryOf(24)!
  const app = await cards([article({ votenum: '9', activity_id: voteId, participant_id: id })], 'vote')
  await app.tap('投票')
  expect(app.toast()).toBe('投票成功')
  await app.wait(600)
  await app.tap('投票')
  expect(app.toast()).toBe('今天已经投过票了，明天再来吧')
  expect(app.text()).toContain('10票')
})

test('counters follow the article’s page, once in two seconds for each article', async () => {
  const app = await cards([article({ forward: '0', views: 3 }), article({ id: 5 })])
  events.emit('article_update', { type: 'zhuan', article_id: '4' })
  await app.wait(1000)
  events.emit('article_update', { type: 'zhuan', article_id: 4 })
  events.emit('article_update', { type: 'comment_num', article_id: 5, num: 2, zan: 8, is_zan: 1 })
  await app.wait()
  expect(app.all('.counters').map(line => line.textContent)).toEqual(['3阅读1转发', '8点赞'])
})

test.for([
  [false, '怎样重新睡着', true],
  [true, '总在冷战', false],
] as const)('a case with favourite %s opens "%s"', async ([favourite, shown, counted]) => {
  const row = { id: 102, case_id: 101, case_title: '案例', tagsarr: [{ title: '亲子' }], flips: 321 }
  const app = await showPart(() => h(CaseCard, { row, favourite }))
  expect(app.text().includes('321')).toBe(counted)
  await app.tap('#亲子#')
  expect(app.text()).toContain(shown)
})
