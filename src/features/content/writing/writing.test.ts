import { allArticles, articles, drafts } from '@server/world/content/articles'
import { businessCards } from '@server/world/content/businessCards'
import { commentsOn } from '@server/world/content/comments'
import { type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { unheard } from '@test/network'
import { file, phone, picture } from '@test/phone'
import { expect, test, vi } from 'vitest'
import { addArticle } from '@/features/content/forwarding/api'

vi.mock('@/features/kit/sharing/LPainter.vue', () => ({ __esModule: true, default: () => null }))

const EDITOR = '/pages/min/yisuse/writeArticle'
const DRAFTS = '/pages/min/yisuse/components/writeArticlelist'
const POST = '/pages/min/yisuse/Twitter/Twitter'
const ARTICLE = '/pages/home/article/article-item-new'
const TITLE = '请输入标题(1-100)字'

/** The buttons take a tap every 1.5 seconds. */
async function press(app: App, button: string) {
  await app.wait(1600)
  await app.tap(button)
  return app.toast()
}

async function write(app: App, title: string, text: string) {
  await app.type(TITLE, title)
  await app.tap('内容')
  await app.type('请输入内容...', text)
}

test('an article is checked, saved twice and published as one record, and its page follows', async () => {
  const app = await startApp(EDITOR, { istype: 2 }, { as: COUNSELLOR })
  const [written, waiting] = [articles().length, drafts().length]
  expect(await press(app, '发布')).toBe('请填写标题')
  await app.type(TITLE, '雨夜的灯')
  expect(await press(app, '发布')).toBe('请填写内容')
  await write(app, '雨夜的灯', '<b>x</b>')
  expect(await press(app, '发布')).toBe('请选择标签')
  await app.tap('# 放松')
  expect(await press(app, '发布')).toBe('请选择分类')
  await app.tap('# 呼吸练习')
  await press(app, '保存草稿')
  await press(app, '保存草稿')
  expect(drafts()).toHaveLength(waiting + 1)

  await app.tap('草稿箱')
  await app.tap('编辑')
  await press(app, '发布')
  expect(app.text()).toContain('+ 10')
  await app.wait(1900)
  await app.tap('取消')
  await app.wait(300)
  expect(app.routes()).toEqual([EDITOR, DRAFTS, ARTICLE])
  expect(app.text()).toContain('<b>x</b>')
  expect([articles().length, drafts().length]).toEqual([written + 1, waiting])
  expect(articles()[0]).toMatchObject({ title: '雨夜的灯', classId: 5, subClassId: 52, cardId: 2, postscriptId: 2 })
  await app.back()
  expect(app.text()).not.toContain('雨夜的灯')
})

test.each([
  [EDITOR, TITLE, '保存草稿'],
  [POST, '分享新鲜事~', '草稿箱'],
] as const)('%s asks before the back key takes unsaved words away', async (route, field, button) => {
  const app = await startApp(DRAFTS, {}, { as: COUNSELLOR })
  await app.open(route)
  await app.type(field, '雨夜的灯还亮着，我想把这些写下来')
  await app.back()
  await app.tap('取消')
  expect(app.routes()).toEqual([DRAFTS, route])
  await press(app, button)
  await app.back()
  expect(app.routes()).toEqual([DRAFTS])
})

test('an editor that waits below takes over what another has saved', async () => {
  const app = await startApp(EDITOR, { istype: 2 }, { as: COUNSELLOR })
  await write(app, '旧标题', '正文')
  await press(app, '保存草稿')
  await app.tap('草稿箱')
  await app.tap('编辑')
  await app.type(TITLE, '新标题')
  await press(app, '保存草稿')
  await app.back()
  expect(app.text()).toContain('新标题')
  await app.back()
  expect(app.find(TITLE)).toHaveProperty('value', '新标题')
})

test.for(['offline', 'garbage'] as const)('after a lost answer (%s) the next try makes no second article', async lost => {
  const app = await startApp(EDITOR, { istype: 2 }, { as: COUNSELLOR, replies: { article_add_new: unheard(addArticle, lost) } })
  const waiting = drafts().length
  await write(app, '雨夜的灯', '正文')
  expect(await press(app, '保存草稿')).not.toBe('保存成功')
  app.reply('article_add_new', 'normal')
  expect(await press(app, '保存草稿')).toBe('保存成功')
  expect(drafts()).toHaveLength(waiting + 1)
})

test('what was deleted under an open editor is saved as a new draft', async () => {
  const app = await startApp(EDITOR, { istype: 2 }, { as: COUNSELLOR })
  const waiting = drafts().length
  await write(app, '旧标题', '正文')
  await press(app, '保存草稿')
  await app.tap('草稿箱')
  await app.tap('删除')
  expect(drafts()).toHaveLength(waiting)
  await app.back()
  expect(await press(app, '保存草稿')).toBe('保存成功')
  expect(drafts()).toHaveLength(waiting + 1)
})

test('a published article goes back among the drafts only after a yes', async () => {
  const app = await startApp(DRAFTS, {}, { as: COUNSELLOR })
  const own = articles().find(({ authorId, source }) => authorId === 2 && !source)!
  await app.open(EDITOR, { istype: 2, infos: { id: own.id, status: 2, json: [{ type: 0, title: '新标题' }] } })
  await press(app, '保存草稿')
  expect(app.text()).toContain('读者将看不到它')
  await app.tap('取消')
  expect(articles()).toContain(own)
  await press(app, '保存草稿')
  await app.tap('确定')
  expect(drafts()).toContain(own)
})

test('without a card the author is asked once; a short note needs no tag', async () => {
  const app = await startApp(EDITOR, {}, { as: CLIENT })
  await write(app, '今天', '还不错')
  await press(app, '发布')
  await app.tap('创建名片')
  expect(app.route()).toBe('/pages/home/miravelForward/businessCard/businessCardList')
  await app.back()
  await press(app, '发布')
  await app.tap('直接发布')
  expect(app.requests('/article_add_new').map(({ fields }) => [fields.status, fields.card_id])).toEqual([['2', undefined]])
  expect(app.text()).toContain('发布成功，获得10个Davoder')
})

test('blocks change places, and the first two stay', async () => {
  const app = await startApp(EDITOR, { istype: 2 }, { as: COUNSELLOR })
  for (const [place, text] of ['甲', '乙'].entries()) {
    // The label of the block before reads the same.
    await app.tap('内容', place)
    await app.type('请输入内容...', text, place)
  }
  const texts = () => app.all('.text textarea').map(area => (area as HTMLTextAreaElement).value)
  await app.tap('下移')
  expect(texts()).toEqual(['乙', '甲'])
  await app.tap('删除此模块')
  expect([texts(), app.all('.block footer').length]).toEqual([['甲'], 1])
  phone.willChoose(picture())
  await app.tap('更换图片')
  await app.wait(300)
  expect(app.all('.block')).toHaveLength(3)
})

test('a post among the drafts is edited as an article; a deleted one is gone', async () => {
  const app = await startApp(DRAFTS, {}, { as: COUNSELLOR })
  await app.tap('编辑', 1)
  expect(app.find('请输入内容...')).toHaveProperty('value', '窗外的桂花开了，咨询室里也香香的。')
  await app.back()
  await app.wait(600)
  await app.tap('删除')
  expect([app.toast(), app.text().includes('给疲惫的人写雨夜的灯'), drafts().length]).toEqual(['删除成功', false, 1])
})

test('a draft that has been published meanwhile is not deleted from the old list', async () => {
  const app = await startApp(DRAFTS, {}, { as: COUNSELLOR })
  const [published] = drafts().splice(0, 1)
  allArticles().unshift(published!)
  await app.tap('删除')
  expect(app.toast()).toBe('没有找到你的这篇文章')
  expect([articles()[0], app.text().includes(published!.title)]).toEqual([published, false])
})

test('a post that has been published goes back among the drafts only after a yes', async () => {
  const app = await startApp(POST, {}, { as: COUNSELLOR })
  await app.type('分享新鲜事~', '听雨')
  await app.type('输入标题：', '雨')
  await app.tap('# 情绪')
  await app.tap('发布')
  await app.tap('草稿箱')
  await app.tap('取消')
  expect([articles()[0]?.title, drafts().some(({ title }) => title === '雨')]).toEqual(['雨', false])
})

test('a comment may be a picture alone, and counts on the article’s card', async () => {
  const app = await startApp(POST, { istype: 3, art_id: 2, to_id: 0 }, { as: CLIENT })
  const before = commentsOn(2).length
  expect(app.text()).not.toMatch(/草稿箱|音频/)
  await app.type('分享新鲜事~', '  ')
  await app.tap('发布')
  expect(app.toast()).toBe('请输入内容')
  phone.willChoose(picture())
  await app.tap('图片')
  await app.wait(300)
  await app.tap('发布')
  expect([app.toast(), commentsOn(2).length, commentsOn(2)[0]?.pictures?.length]).toEqual(['评论成功', before + 1, 1])
  await app.tap('发布')
  expect(commentsOn(2)).toHaveLength(before + 1)
  await app.wait(2000)
  expect(app.route()).not.toBe(POST)
})

test('a post holds one kind of media, and asks for all that it needs', async () => {
  const app = await startApp(POST, {}, { as: COUNSELLOR, world: () => void businessCards.of(2).splice(0) })
  const said = async (button: string) => (await app.tap(button), app.toast())
  phone.willChoose(picture())
  await app.tap('图片')
  await app.wait(300)
  expect(await said('音频')).toBe('请先删除照片')
  await app.tap('删除图片')
  phone.willChoose(file('课.txt', 'text/plain'))
  expect(await said('音频')).toBe('请上传正确的视频或音频文件')
  phone.willChoose(file('雨声.M4A', 'audio/mp4'))
  await app.tap('音频')
  await app.wait(300)
  expect(app.find('图片').closest('button')).toHaveProperty('disabled', true)
  expect(await said('发布')).toBe('请输入内容')
  await app.type('分享新鲜事~', '听雨')
  expect(await said('发布')).toBe('请输入标题')
  await app.type('输入标题：', '雨')
  expect(await said('发布')).toBe('请选择标签')
  await app.tap('# 情绪')
  expect(await said('发布')).toBe('请添加名片')
  await app.tap('草稿箱')
  await app.tap('草稿箱')
  expect(drafts().filter(({ title }) => title === '雨')).toMatchObject([{ kind: 'post', audio: expect.stringMatching(/m4a$/) }])
})
