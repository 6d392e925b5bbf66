import { startApp } from '@test/app'
import { expect, onTestFinished, test } from 'vitest'
import { settings } from '@/platform/settings'

const LIST = '/pages/min/audio/index'
const PLAYER = '/pages/min/audio/video_playback'

test('a video of the second page plays, and only the arrow leaves it', async () => {
  const app = await startApp(LIST)
  await app.scrollToEnd()
  await app.scrollToEnd()
  expect(app.requests('/video_list').map(({ fields }) => `${fields.page}/${fields.num}`)).toEqual(['1/10', '2/10', '3/10'])

  await app.tap('空椅子技术')
  expect(app.all('video')[0]?.getAttribute('src')).toBe('/sample/video/11.webm')
  await app.back()
  expect(app.route()).toBe(PLAYER)
  await app.tap('返回')
  expect(app.route()).toBe(LIST)
})

test('without an address the default video plays; one that fails says so', async () => {
  const app = await startApp(PLAYER)
  expect(app.all('video')[0]?.getAttribute('src')).toBe(settings.demoVideo)
  app.all('video')[0]!.dispatchEvent(new Event('error'))
  await app.wait()
  expect(app.text()).toContain('视频加载失败')
})

test('where the settings name no default video, the page says that there is none', async () => {
  const { demoVideo } = settings
  settings.demoVideo = ''
  onTestFinished(() => void (settings.demoVideo = demoVideo))
  const app = await startApp(PLAYER)
  expect(app.text()).toContain('暂无可播放的视频')
})
