import { courseById, courses, putChapter, Sample } from '@server/world/courses/courses'
import { ANCHOR, type App, COUNSELLOR, NOW, startApp } from '@test/app'
import { fillAsTold, pick } from '@test/forms'
import { file, phone, picture } from '@test/phone'
import { expect, test } from 'vitest'
import { storage } from '@/platform/storage'
import { type CourseReleaseRecord, deleteChapter, ownChapters, publishCourse, saveChapter, setPayType } from './api'

const FORM = '/pages/course/releaseCourse/index'
const CATALOGUE = '/pages/course/releaseCourse/catalog'
const CHAPTER = '/pages/course/releaseCourse/addVideo'
const KEY = 'add_local_catalog_list_2'
const PUBLISHED = { project_id: Sample.grouped, project_type: 2, open_id: 3 }

const drafts = ['甲&乙=丙', '第二节'].map((title, index) => ({
  id: '',
  title,
  class_video: `/${index}.mp4`,
  sort: `${index + 1}`,
}))
const withDrafts = { as: COUNSELLOR, stored: { [KEY]: drafts } }

async function upload(app: App, road: string, chosen: File) {
  phone.willChoose(chosen)
  await app.tap('添加文件')
  await app.tap(road)
  await app.wait(300)
}

const writeChapter = (app: App, button: string) =>
  fillAsTold(app, button, [
    ['课程标题不能为空', () => app.type('输入标题会更精彩', '新的一节')],
    ['课程视频不能为空', () => upload(app, '上传视频', file('课.mp4', 'video/mp4'))],
    ['课程章节不正确', () => app.type('请输入课时', '0')],
  ])

test('a course is published with its chapters, which then leave the phone', async () => {
  const app = await startApp(FORM, {}, withDrafts)
  await app.tap('已添加2节')
  await app.tap('新增视频或音频')
  await writeChapter(app, '提交')
  await app.back()
  expect(app.text()).toContain('已添加3节')

  await app.type('请输入费用', '19.99')
  phone.willChoose(file('讲义.pdf', 'application/pdf'))
  await app.tap('上传')
  phone.willChoose(picture())
  await fillAsTold(app, '提交', [
    ['请先同意协议', () => app.tap('已阅')],
    ['封面图不能为空', () => app.tap('添加封面').then(() => app.wait(100))],
    ['标题不能为空', () => app.type('输入标题会更精彩', '慢下来')],
    ['内容介绍不能为空', () => app.type('请输入介绍', '字'.repeat(49))],
    ['内容介绍不能小于50字', () => app.type('请输入介绍', '字'.repeat(50))],
    ['请选择课程分类', () => pick(app, '课程分类')],
  ])
  expect([app.toast(), app.text()]).toEqual(['发布成功', expect.stringMatching(/\+ ?10/)])
  expect(app.requests('/add_project').at(-1)!.fields).toMatchObject({
    price: '1999',
    project_type: '2',
    free_type: '1',
    is_bargain: '1',
  })
  expect(courses().at(-1)).toMatchObject({ title: '慢下来', price: 1999, teacherId: 2, materials: { name: '讲义.pdf' } })
  expect(
    courses()
      .at(-1)!
      .chapters.map(chapter => chapter.title),
  ).toEqual(['新的一节', '甲&乙=丙', '第二节'])
  expect(storage.get(KEY)).toBeUndefined()
})

test('an edit keeps what was not touched, can drop every picture, and leaves the local chapters alone', async () => {
  const discount = {
    kind: 2,
    scale: 5000,
    starts: Date.parse('2026-04-01T00:00:00') / 1000,
    ends: Date.parse('2026-04-09T23:59:59') / 1000,
  }
  const kept = { kind: 3, discount, insidersOnly: true, materials: { address: '/a.pdf', name: 'a.pdf' } }
  const app = await startApp(FORM, { id: 1 }, { ...withDrafts, world: () => Object.assign(courseById(1)!, kept) })
  expect(app.requests('/project_tag_lists').map(({ fields }) => fields.type)).toEqual(['3'])
  expect(app.find('是').getAttribute('aria-pressed')).toBe('true')
  await app.tap('删除图片')
  await app.tap('取消')
  await app.tap('删除图片', 1)
  await app.tap('已阅')
  await app.tap('提交')
  expect(app.requests('/add_project')[0]!.fields).toMatchObject({ coupon_scale: '50', info_thumb: '', project_class: 'null' })
  expect(courseById(1)).toMatchObject({ ...kept, price: 9900, pictures: [] })
  expect(storage.get(KEY)).toEqual(drafts)
})

test('local chapters are edited in place and deleted after a yes', async () => {
  const app = await startApp(CATALOGUE, { project_id: 0 }, withDrafts)
  await app.tap('编辑')
  expect(JSON.stringify(app.query())).not.toContain('.mp4')
  await app.type('请输入课时', '9')
  await app.tap('提交')
  expect(app.text()).toMatch(/甲&乙=丙第9节.*第二节/)
  for (const answer of ['取消', '确定']) {
    await app.tap('删除')
    await app.tap(answer)
  }
  expect(storage.get(KEY)).toEqual([drafts[1]])
})

test('one member neither finds nor overwrites the chapters of another', async () => {
  const app = await startApp(FORM, {}, { ...withDrafts, as: ANCHOR })
  await app.tap('已添加0节')
  await app.tap('新增视频或音频')
  await writeChapter(app, '提交')
  await app.back()
  expect(app.text()).toContain('已添加1节')
  expect(storage.get(KEY)).toEqual(drafts)
})

test('an edit that has lost its chapter offers no blank one to save over it', async () => {
  const app = await startApp(CHAPTER, { type: 2, curr_index: 0 }, withDrafts)
  expect(app.text()).not.toContain('提交')
})

test('a course stays dearer than its group offer', async () => {
  const app = await startApp(FORM, { id: Sample.grouped }, { as: COUNSELLOR })
  await app.type('请输入费用', '1')
  await app.tap('已阅')
  await app.tap('提交')
  expect([app.toast(), courseById(Sample.grouped)!.price]).toEqual(['价格需高于拼团价', 9900])
})

test('a refused chapter stays on its page; an accepted one closes both pages', async () => {
  const app = await startApp(FORM, {}, withDrafts)
  await app.open(CATALOGUE, PUBLISHED)
  await app.tap('新增视频或音频')
  app.reply('/my_project_class_add', 'refused')
  await writeChapter(app, '上传课时')
  expect([app.route(), app.toast()]).toEqual([CHAPTER, '服务繁忙'])
  app.reply('/my_project_class_add', 'normal')
  await app.tap('上传课时')
  expect([app.routes(), app.toast()]).toEqual([[FORM], '提交成功'])
  expect(courseById(1)!.chapters.map(chapter => chapter.sort)).toEqual([0, 1, 2, 3, 4])
  expect(storage.get(KEY)).toEqual(drafts)
})

test("a published course's chapters are paged, freed, changed and deleted", async () => {
  const world = () =>
    Array.from({ length: 8 }, (_, at) => putChapter(courseById(1)!, { title: '加课', sort: at + 5, media: '/a.mp4' }))
  const app = await startApp(CATALOGUE, PUBLISHED, { as: COUNSELLOR, world })
  await app.scrollToEnd()
  expect(app.text()).toMatch(/情绪急救箱待审核.*第12节/)
  await app.tap('设为免费')
  expect(app.text()).toContain('第2节设为付费')
  for (const text of ['删除', '确定', '编辑']) await app.tap(text)
  await app.type('输入标题会更精彩', '改过了')
  await app.tap('上传课时')
  expect(app.text()).toContain('改过了已通过')
  expect(courseById(1)!.chapters[0]).toMatchObject({ id: 102, title: '改过了', trial: true })
})

test.for([
  ['课.MP3', 'audio/mpeg', '上传完成', [`Audio/2026371000-${NOW}.MP3`]],
  ['课.mp4', 'video/mp4', '上传完成', [`Audio/2026371000-${NOW}.mp4`]],
  ['课.flac', 'audio/flac', '请上传正确的视频或音频文件', []],
  ['课.txt', 'text/plain', '请上传正确的视频或音频文件', []],
] as const)('%s on the audio road', async ([name, type, told, keys]) => {
  const app = await startApp(CHAPTER, { type: 1, project_type: 4 }, { as: COUNSELLOR })
  await upload(app, '上传音频', file(name, type))
  expect([app.toast(), app.requests('/credentials').map(({ fields }) => fields.key)]).toEqual([told, keys])
})

test('a failed upload is told, and stores nothing', async () => {
  const app = await startApp(CHAPTER, { type: 1 }, { as: COUNSELLOR, replies: { '/file/upload': 'bare' } })
  await upload(app, '上传视频', file('课.mp4', 'video/mp4'))
  expect(app.text()).toContain('上传失败')
  expect([app.busy(), app.all('video')]).toEqual([false, []])
})

test('only its teacher reads or changes a course', async () => {
  await startApp(FORM, {}, { as: ANCHOR })
  const chapter = { title: '夺', class_video: '/a.mp4', sort: 1 }
  const answers = await Promise.all([
    publishCourse({ id: 1 } as CourseReleaseRecord),
    ownChapters({ project_id: 1, page: 1, num: 10 }),
    saveChapter({ ...chapter, project_id: 1 }),
    saveChapter({ ...chapter, project_id: 2, id: 103 }),
    setPayType({ id: 103, pay_type: 2 }),
    deleteChapter({ id: 103, project_id: 1 }),
  ])
  expect(new Set(answers.map(answer => answer.msg))).toEqual(new Set(['只能修改自己的课程']))
})
