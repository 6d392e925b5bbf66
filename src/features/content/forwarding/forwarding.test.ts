import { articleById, articles } from '@server/world/content/articles'
import { businessCards } from '@server/world/content/businessCards'
import { sharesOf } from '@server/world/content/reach'
import { grantMiravel } from '@server/world/memberships/memberships'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { describe, expect, test, vi } from 'vitest'
import { articleInfo } from '@/features/content/articles/api'
import { addArticle, ArticleStatus } from './api'

vi.mock('@/features/kit/sharing/LPainter.vue', () => ({ __esModule: true, default: () => null }))

const POST = '/pages/home/article/article-item'
const ARTICLE = '/pages/home/article/article-item-new'

test('who is no member is offered the membership', async () => {
  const app = await startApp(POST, { ids: 20 }, { as: CLIENT })
  await app.tap('换成我的名片')
  expect(app.text()).toContain('文章换名片是会员特权，开通会员可无限次更换')
  await app.tap('确定')
  expect(app.routes()).toEqual([POST, '/pages/home/miravelMember/miravelMember'])
})

test('a copy of a copy points at the first source, is made once, and takes the page’s place', async () => {
  const app = await startApp(POST, { ids: 32, type: 'edit' }, { as: CLIENT, world: () => void grantMiravel(1, 30) })
  await app.tap('立即发布')
  expect(app.find('创建名片')).toBeTruthy()
  await app.tap('直接发布')
  expect(app.toast()).toBe('转发成功')
  await app.tap('立即发布')
  await app.wait(800)
  expect(app.requests('/article_add_new').map(({ fields }) => fields.forward_id)).toEqual(['22'])
  await app.tap('取消')
  await app.wait(300)
  expect([app.routes(), app.query()]).toEqual([[ARTICLE], { ids: String(articles()[0]!.id) }])
  expect(app.text()).toContain('原创作者：')
})

test('the picked card stays picked through a reload, and is the one that is published', async () => {
  const world = () => void businessCards.of(2).push({ ...businessCards.of(2)[0]!, id: 77, title: '督导师' })
  // The server doesn't learn of the pick, so its list keeps the other card first.
  const app = await startApp(ARTICLE, { ids: 2, type: 'edit' }, { as: COUNSELLOR, world, replies: { cardUse: 'refused' } })
  await app.tap('更换名片')
  await app.tap('督导师')
  await app.hide()
  await app.hide(false)
  await app.tap('更换名片')
  expect(app.all('[aria-checked=true]')[0]?.textContent).toContain('督导师')
  await app.back()
  await app.tap('立即发布')
  expect(app.requests('/HeartConvert')).toEqual([])
  expect(articles()[0]).toMatchObject({ source: { id: 2 }, authorId: 2, cardId: 77, postscriptId: 2 })
})

test('an author sees the figures of an article, and shares it as it is', async () => {
  const app = await startApp(ARTICLE, { ids: 1 }, { as: COUNSELLOR })
  await app.tap('查看数据')
  expect(app.text()).toMatch(/2打赏人数12\.60打赏金额/)
  await app.tap('立即分享')
  await app.tap('取消')
  await app.wait(300)
  expect([app.requests('/article_add_new'), app.query()]).toEqual([[], { ids: '1' }])
})

describe('the server', () => {
  const written = { title: '新的一篇', info: '<p>正文</p>', json: '[]', article_type: 2, status: ArticleStatus.published }

  test('keeps a draft from readers, and publishes it under the same id for either page', async () => {
    const app = await startApp(POST, { ids: 19 }, { as: CLIENT })
    const { id = 0 } = await addArticle({ ...written, status: ArticleStatus.draft })
    expect(await articleInfo({ id })).toMatchObject({ msg: '该文章已删除或下架！' })
    expect(await addArticle({ ...written, id, title: '改好的一篇', content2: '摘要', card_id: 2 })).toMatchObject({ code: 1, id })
    expect(articles().filter(one => one.id === id)).toMatchObject([{ authorId: 1, cardId: undefined }])
    await app.open(ARTICLE, { ids: id })
    expect(app.text()).toMatch(/林晓.*改好的一篇\s*正文\s*#亲密关系/)
    await app.open(POST, { ids: id })
    expect(app.text()).toMatch(/改好的一篇\s*正文/)
  })

  test.for([
    ['an edit of another’s article', CLIENT, { id: 1 }, '只能编辑自己的文章'],
    ['an edit of a copy', COUNSELLOR, { id: 31 }, '只能编辑自己的文章'],
    ['a blank title', CLIENT, { title: ' ' }, '请输入标题'],
    ['a copy by who is no member', CLIENT, { forward_id: 1 }, '文章换名片是会员特权，请先开通会员'],
  ] as const)('refuses %s', async ([, as, fields, msg]) => {
    await startApp(POST, { ids: 19 }, { as })
    expect(await addArticle({ ...written, ...fields })).toMatchObject({ code: 0, msg })
  })

  test('keeps the first author’s name and share on the copies of a withdrawn article, and makes no more of them', async () => {
    await startApp(POST, { ids: 19 }, { as: COUNSELLOR })
    await addArticle({ ...written, id: 1, status: ArticleStatus.draft })
    expect((await articleInfo({ id: 34 })).response_data?.forward_info?.nickname).toBeTruthy()
    expect(sharesOf({ article: articleById(34)!, fen: 1000 })).toEqual([
      { memberId: 2, fen: 600 },
      { memberId: 3, fen: 400 },
    ])
    expect(await addArticle({ ...written, forward_id: 34 })).toMatchObject({ msg: '该文章已删除或下架！' })
  })
})
