import { complaints } from '@server/features/help/complaints'
import { decide } from '@server/reviews'
import { blockedBy } from '@server/world/account/blocks'
import { inboxOf } from '@server/world/chat/notices'
import { allArticles, articleById } from '@server/world/content/articles'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { phone, picture } from '@test/phone'
import { expect, test } from 'vitest'

const ARTICLE = '/pages/home/article/article-item-new'
const REPORT = '/pages/min/yisuse/jubao'

test('an article is reported from its page, which comes back, and the outcome is told', async () => {
  const app = await startApp(ARTICLE, { ids: 1 }, { as: CLIENT })
  await app.tap('举报')
  await app.tap('垃圾广告')
  await app.tap('举报')
  expect(app.toast()).toBe('举报理由不能为空')
  for (const name of ['1.jpg', '2.jpg', '3.jpg']) {
    phone.willChoose(picture(name))
    await app.tap('添加图片')
    await app.wait(300)
  }
  expect(app.text()).not.toContain('添加图片')
  await app.type('请详细描述举报理由', '一直在发广告')
  await app.tap('举报')
  expect(app.toast()).toBe('举报成功')
  await app.wait(1000)
  expect(app.routes()).toEqual([ARTICLE])
  expect(complaints()).toMatchObject([{ reason: '垃圾广告', text: '一直在发广告', pictures: { length: 3 } }])
  const article = articleById(1)!
  decide('complaint', complaints()[0]!.id)
  expect(inboxOf(1).notices[0]?.text).toContain('举报')
  expect(articleById(1)).toBeUndefined()
  const told = `您的文章“${article.title}”因“垃圾广告”被举报，经核实已下架。`
  expect(inboxOf(article.authorId).notices[0]?.text).toContain(told)
})

test('a refusal is told, and the button works again', async () => {
  const query = { type: 11, id: 101, item: { id: 7, name: '其他' } }
  const app = await startApp('/pages/min/yisuse/jubaomains', query, { as: CLIENT, replies: { article_report: 'refused' } })
  await app.type('请详细描述举报理由', ' ')
  await app.tap('举报')
  expect([app.toast(), app.all('button:disabled')]).toEqual(['错误：服务繁忙', []])
})

test('the author is blocked and unblocked; where nobody is named, nothing offers it', async () => {
  const app = await startApp(REPORT, { type: 1, id: 1, member_id: 2 }, { as: CLIENT })
  await app.tap('屏蔽拉黑用户')
  expect([app.toast(), blockedBy(1).has(2)]).toEqual(['已屏蔽', true])
  await app.wait(600)
  await app.tap('解除屏蔽拉黑')
  expect(blockedBy(1).has(2)).toBe(false)
  await app.open(REPORT, { type: 11, id: 101 })
  expect(app.text()).not.toContain('屏蔽')
})

test('what is taken down stays with its author, to be mended, and its copies with those who have forwarded it', async () => {
  const app = await startApp('/pages/CreatorCenter/Mywork/Mywork', { type: 1 }, { as: COUNSELLOR })
  const article = articleById(1)!
  const copy = allArticles().find(({ source }) => source === article)!
  complaints().push({ id: 1, memberId: 1, about: { type: '1', id: '1' }, reason: '垃圾广告', text: '', pictures: [] })
  decide('complaint', 1)
  expect([articleById(1), articleById(copy.id)]).toEqual([undefined, undefined])
  expect(inboxOf(copy.authorId).notices[0]?.text).toContain(`您转发的文章“${copy.title}”已下架`)

  await app.tap('已拒绝')
  expect(app.text()).toMatch(new RegExp(`${article.title}.*拒绝原因：垃圾广告`))
  await app.tap('编辑')
  await app.tap('发布')
  await app.wait(3000)
  expect([articleById(1), articleById(copy.id)]).toEqual([article, copy])
})
