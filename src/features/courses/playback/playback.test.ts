import { courseById, Sample } from '@server/world/courses/courses'
import { grantCourse, scheduleOf } from '@server/world/courses/studies'
import { type App, CLIENT, COUNSELLOR, type Start, startApp } from '@test/app'
import { expect, onTestFinished, test, vi } from 'vitest'
import { miniPlayer } from '@/platform/media'
import { chapterList } from './api'

const COURSE = '/pages/course/courseDetail/index'
const AUDIO = '/pages/new_class/other/audioPlay'

async function open(open_id: number, o: Start = {}) {
  const app = await startApp('/pages/course/index', {}, { as: CLIENT, ...o })
  await again(app, open_id)
  if (app.route() === COURSE) await app.tap('目录')
  return app
}

async function again(app: App, open_id: number) {
  await app.open(COURSE, { open_id })
  await app.wait(200)
}

const videoOf = (app: App) => app.all('video')[0] as HTMLVideoElement
const playing = (app: App) => /(\d+)\.webm/.exec(videoOf(app).src)?.[1]

async function reach(app: App, currentTime: number, event = 'timeupdate') {
  Object.defineProperty(videoOf(app), 'duration', { value: 100, configurable: true })
  videoOf(app).currentTime = currentTime
  videoOf(app).dispatchEvent(new Event(event))
  await app.wait()
}

test('whoever has not bought sees the approved chapters, and can play only the trial', async () => {
  const app = await open(Sample.grouped)
  expect([playing(app), app.text().match(/\d、/g)]).toEqual(['0', ['1、', '2、', '3、']])
  await app.tap('1、第一周：觉察情绪')
  expect([app.toast(), playing(app)]).toEqual(['您未购买该课程暂无法观看！', '0'])
  await app.tap('试看')
  await reach(app, 100, 'ended')
  expect([playing(app), videoOf(app).paused]).toEqual(['101', false])

  const { response_data } = await chapterList({ project_id: Sample.grouped, page: 1, num: 10 })
  expect(response_data?.lists.map(chapter => !!chapter.class_video)).toEqual([true, false, false, false])
})

test('its teacher sees every chapter, and previews by the review state', async () => {
  const app = await open(Sample.grouped, { as: COUNSELLOR })
  await app.tap('未审核')
  expect([app.text().match(/\d、/g)?.length, playing(app)]).toEqual([4, '104'])
})

test('the end of a chapter moves on past what is hidden, and watching raises the progress', async () => {
  const course = () => courseById(Sample.grouped)!
  function world() {
    grantCourse(1, course())
    course().chapters[1]!.status = 2
  }
  const app = await open(Sample.grouped, { world })
  expect(app.text().match(/\d、/g)).toEqual(['1、', '3、'])
  await app.tap('播放')
  await reach(app, 100)
  await reach(app, 100, 'ended')
  expect([playing(app), scheduleOf(1, course())]).toEqual(['103', 50])
  await reach(app, 100, 'ended')
  expect(playing(app)).toBe('103')
})

test.for([
  ['the saved chapter', '2、看见自己的模式', 42],
  ['any other', '3、身体知道答案', 0],
] as const)('after a back while playing, %s starts at the right second', async ([, chapter, second]) => {
  const app = await open(Sample.practical)
  await app.tap('2、看见自己的模式')
  await app.tap('播放')
  await reach(app, 42)
  await app.back()
  await again(app, Sample.practical)
  expect(playing(app)).toBe('2002')
  await app.tap(chapter)
  await app.tap('播放')
  expect([videoOf(app).currentTime, app.text().includes('已为您定位至')]).toEqual([second, second > 0])
})

test.for([
  ['playing', 'android', 1, 1],
  ['playing', 'ios', 1, 0],
  ['paused', 'android', 0, 0],
] as const)('back while %s on %s saves %i positions and opens %i windows', async ([state, device, saves, windows]) => {
  const supported = vi.spyOn(miniPlayer, 'supported').mockReturnValue(true)
  const start = vi.spyOn(miniPlayer, 'start').mockResolvedValue()
  onTestFinished(() => [supported, start].forEach(spy => spy.mockRestore()))
  const app = await open(Sample.practical, { search: { device } })
  await app.tap('播放')
  if (state === 'paused') await app.tap('暂停')
  await app.back()
  const playingOn = start.mock.calls.filter(([video]) => !video.paused)
  expect([app.requests('/addProjectLocation').length, playingOn.length]).toEqual([saves, windows])
})

test('a book that is not owned plays as far as it is free', async () => {
  const app = await open(Sample.audio)
  await app.tap('3、身体知道答案')
  expect(app.toast()).toBe('您未购买该本书暂无法观看！')
  await app.tap('试看')
  await app.tap('上一首')
  expect(app.toast()).toBe('当前是第一段')
  await app.tap('下一首')
  await app.tap('下一首')
  expect([app.toast(), app.text()]).toEqual(['下一段是付费内容', expect.stringContaining('看见自己的模式')])
  expect(app.requests('/projectLookLogs').map(({ fields }) => fields.project_class_id)).toEqual(['1301', '1302'])
})

test('an owned book opens the audio player by itself, and no route unlocks a chapter', async () => {
  const app = await open(Sample.ownedAudio)
  expect([app.route(), app.query()?.project_info]).toEqual([AUDIO, undefined])
  const { response_data } = await chapterList({ project_id: Sample.audio, page: 1, num: 10 })
  await app.open(AUDIO, { project_info: response_data?.lists, now: 1, is_have: 1 })
  await app.tap('下一首')
  expect(app.toast()).toBe('下一段是付费内容')
})

test('after a reload the audio player leads to its course', async () => {
  const app = await startApp(AUDIO, { open_id: Sample.audio, project_type: 4, now: 1 })
  await app.tap('查看课程')
  expect([app.routes(), app.query()]).toEqual([[COURSE], { open_id: '13', project_type: '4' }])
})

test('a sound file among videos plays alone', async () => {
  const app = await open(Sample.owned)
  await app.tap('3、睡前放松引导')
  await app.tap('下一首')
  expect([app.route(), app.toast()]).toEqual([AUDIO, '当前是最后一段'])
})

test('a meditation track leaves no viewing log', async () => {
  const muse_info = { muse_title: '林间细雨', muse_music: '/sample/audio/1.wav' }
  const app = await startApp(AUDIO, { type: 99, muse_info }, { as: CLIENT })
  await app.tap('暂停')
  expect([app.text(), app.requests('/projectLookLogs')]).toEqual([expect.stringContaining('【今日读书】林间细雨'), []])
})
