import { decide } from '@server/reviews'
import { articles, cases, heldWorks, works } from '@server/world/content/articles'
import { COUNSELLOR, startApp } from '@test/app'
import { file, phone, picture } from '@test/phone'
import { sentTwice } from '@test/network'
import { expect, test } from 'vitest'
import { VIDEO_UPLOAD } from '@/features/kit/media/api'
import { deleteArticle } from './api'

const WORKS = '/pages/CreatorCenter/Mywork/Mywork'
const FORM = '/pages/min/yisuse/isuse'
const ARTICLE = '/pages/home/article/article-item-new'

test('an own article is deleted after a yes, and stays after a refusal', async () => {
  const app = await startApp(WORKS, { type: 1 }, { as: COUNSELLOR })
  const own = articles().find(({ authorId, source }) => authorId === 2 && !source)!
  await app.tap('删除')
  await app.tap('否')
  expect(articles()).toContain(own)

  app.reply('my_article_del', 'refused')
  await app.tap('删除')
  await app.tap('是')
  expect([app.toast(), app.text().includes('你是否要删除吗？')]).toEqual(['服务繁忙', true])
  app.reply('my_article_del', sentTwice(deleteArticle))
  await app.tap('是')
  expect(app.toast()).toBe('删除成功')
  expect(articles()).not.toContain(own)
  expect(app.text()).not.toContain(own.title)
})

test('a forwarded article changes its card where it is read; an own one opens in its editor', async () => {
  const app = await startApp(WORKS, { type: 1 }, { as: COUNSELLOR })
  await app.tap('更换名片/介绍')
  expect([app.route(), app.query()]).toEqual([ARTICLE, { ids: '31', isttt: '2' }])
  await app.back()
  await app.tap('编辑')
  expect([app.route(), app.query()]).toEqual(['/pages/min/yisuse/writeArticle', { istype: '2' }])
})

test('a published note without a topic is edited as one', async () => {
  const world = () =>
    void Object.assign(
      articles().find(({ authorId, source }) => authorId === 2 && !source)!,
      { classId: 0 },
    )
  const app = await startApp(WORKS, { type: 1 }, { as: COUNSELLOR, world })
  await app.tap('编辑')
  expect([app.route(), app.query()]).toEqual(['/pages/min/yisuse/writeArticle', {}])
})

test('a case shows its price, opens, and goes; a refusal says that it is one', async () => {
  const app = await startApp(WORKS, { type: 3 }, { as: COUNSELLOR, world: () => void (cases()[0]!.points = 30) })
  const { id, title } = cases()[0]!
  expect(app.text()).toContain('30Davoder')
  await app.tap(title)
  expect(app.query()).toEqual({ ids: String(id) })
  await app.back()
  app.reply('caseDel', { code: 0, msg: '稍后再试' })
  await app.tap('删除')
  await app.tap('是')
  expect(app.toast()).toBe('错误：稍后再试')
  app.reply('caseDel', 'normal')
  await app.tap('是')
  expect(app.text()).not.toContain(title)
  expect(cases().every(one => one.id !== id)).toBe(true)
})

test('a work is checked, waits for its review, and is published by it', async () => {
  const app = await startApp(FORM, {}, { as: COUNSELLOR })
  const say = async (otherwise: string) => {
    await app.tap('发布')
    expect(app.toast()).toBe(otherwise)
  }
  await say('描述不能为空')
  await app.type('请输入描述...', '三分钟')
  await say('标题不能为空')
  await app.type('添加标题...', '夜里的灯')
  await say('视频不能为空')

  phone.willChoose(file('a.mp3', 'audio/mpeg'))
  await app.tap('发布视频')
  expect(app.toast()).toBe('请上传正确的视频文件')
  phone.willChoose(file('a.MP4', 'video/mp4'))
  await app.tap('发布视频')
  expect(app.toast()).toBe('上传完成')
  await say('视频封面不能为空')

  await app.tap('课程')
  phone.willChoose(picture())
  await app.tap('添加封面')
  await app.tap('发布')
  expect(app.text()).toContain('作品已提交，获得10个Davoder')
  expect(app.toast()).toBe('已提交审核，通过后显示在“我的作品”的“已发布”中')
  const [work] = heldWorks()
  expect(work).toMatchObject({ title: '夜里的灯', ofCourse: true })
  expect(works().some(({ id }) => id === work!.id)).toBe(false)

  await app.open(WORKS, { type: 2 })
  expect(app.text()).not.toContain('夜里的灯')
  decide('work', work!.id)
  await app.wait()
  expect(app.text()).toContain('夜里的灯')
})

test('a rejected work tells why, and its change waits anew under the same id', async () => {
  const app = await startApp(WORKS, { type: 2 }, { as: COUNSELLOR })
  const { id } = heldWorks().find(({ rejection }) => rejection)!
  await app.tap('已拒绝')
  expect(app.text()).toContain('拒绝原因：标题承诺了疗效')
  await app.tap('修改')
  await app.type('添加标题', '睡前的三个小动作')
  await app.tap('发布')
  await app.wait(2100)
  expect([app.route(), app.text().includes('拒绝原因')]).toEqual([WORKS, false])
  expect(heldWorks()[0]).toMatchObject({ id, title: '睡前的三个小动作', rejection: undefined })
})

test('an iPhone sends its video to the host for videos', async () => {
  const app = await startApp(FORM, {}, { as: COUNSELLOR, search: { device: 'ios' } })
  phone.willChoose(file('a.mov', 'video/quicktime'))
  await app.tap('发布视频')
  expect(app.toast()).toBe('上传成功')
  expect(app.requests(VIDEO_UPLOAD)).toHaveLength(1)
  await app.tap('删除文件')
  expect(app.find('发布视频')).toBeTruthy()
})
