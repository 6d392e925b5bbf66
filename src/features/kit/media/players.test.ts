import { reachedIn } from '@server/world/courses/studies'
import { type App, CLIENT, showPart } from '@test/app'
import { expect, onTestFinished, test, vi } from 'vitest'
import { h, shallowReactive } from 'vue'
import ImtAudio from './ImtAudio.vue'
import SunnyVideo from './SunnyVideo.vue'

/** Nothing is decoded here: the test says how far the element has come. */
async function reach(app: App, media: HTMLMediaElement, currentTime: number, event = 'timeupdate') {
  Object.defineProperty(media, 'duration', { value: 3725, configurable: true })
  media.currentTime = currentTime
  for (const name of ['durationchange', event]) media.dispatchEvent(new Event(name))
  await app.wait()
}

async function showVideo(given: InstanceType<typeof SunnyVideo>['$props']) {
  const props = shallowReactive({ src: '/sample/video/1.webm', obj_info: { id: 2002, project_id: 20 }, ...given })
  const app = await showPart(() => h(SunnyVideo, { ...props }), { as: CLIENT })
  await app.tap('播放')
  return { app, props, video: app.all('video')[0] as HTMLVideoElement }
}

test('only the first start jumps to the saved place, and the viewing is reported', async () => {
  const { app, video } = await showVideo({ seekTime: 75 })
  expect([video.currentTime, app.text()]).toEqual([75, expect.stringContaining('已为您定位至00:01:15')])
  await app.wait(3000)
  expect(app.text()).not.toContain('已为您定位至')

  await reach(app, video, 90)
  await app.tap('暂停')
  expect(reachedIn(1, 2002)).toBe(90 / 3725)
  expect(app.requests('/projectLookLogs').map(({ fields }) => fields.look_id === '0')).toEqual([true, false])
  await app.tap('播放')
  expect(video.currentTime).toBe(90)
})

test('a new chapter starts at normal speed, without the position of the last', async () => {
  const { app, props, video } = await showVideo({})
  await reach(app, video, 90)
  await app.tap('1.0X倍')
  await app.tap('1.5X')
  props.obj_info = { ...props.obj_info }
  await app.wait()
  expect(video.playbackRate).toBe(1.5)
  video.pause()
  Object.assign(props, { src: '/sample/video/2.webm', obj_info: { id: 2003, project_id: 20 } })
  await app.wait()
  await app.tap('播放')
  expect([video.playbackRate, app.text(), reachedIn(1, 2003)]).toEqual([1, expect.stringContaining('1.0X倍'), 0])
})

test('the trial ends at its limit, and lifting the limit frees the player', async () => {
  const { app, props, video } = await showVideo({ trialTime: 30 })
  // An iPhone's full screen holds nothing but the video.
  const webkitExitFullscreen = vi.fn()
  Object.assign(video, { webkitDisplayingFullscreen: true, webkitExitFullscreen })
  await reach(app, video, 29)
  expect([video.paused, webkitExitFullscreen.mock.calls]).toEqual([false, []])
  await reach(app, video, 30)
  expect([video.paused, app.text()]).toEqual([true, expect.stringMatching(/试看已结束\s*成为会员免费观看$/)])
  expect(webkitExitFullscreen).toHaveBeenCalled()
  props.trialTime = 0
  await app.wait()
  await app.tap('播放')
  expect(video.paused).toBe(false)
})

async function showAudio(given: InstanceType<typeof ImtAudio>['$props']) {
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play')
  onTestFinished(() => play.mockRestore())
  const heard: string[] = []
  const props = shallowReactive({ src: '/sample/audio/1.wav', autoplay: true, ...given })
  const app = await showPart(() =>
    h(ImtAudio, { ...props, onFirsttime: () => heard.push('start'), onNext: () => heard.push('next') }),
  )
  const times = () => app.all('time').map(time => time.textContent)
  return { app, props, heard, times, audio: play.mock.contexts[0] as HTMLMediaElement }
}

test('a dragged handle does not jump back while the piece plays', async () => {
  const { app, audio, times } = await showAudio({})
  await reach(app, audio, 75)
  expect(times()).toEqual(['01:15', '62:05'])
  const bar = Object.assign(app.find('播放进度'), { value: '600' })
  bar.dispatchEvent(new Event('input'))
  await reach(app, audio, 76)
  expect(times()[0]).toBe('10:00')
  bar.dispatchEvent(new Event('change'))
  await app.wait()
  expect([audio.currentTime, times()[0]]).toEqual([600, '10:00'])
})

test.each([
  [true, ['start', 'next', 'start'], '62:05'],
  [false, ['start', 'start'], '00:00'],
])('the end of a piece with continue %s; a new source starts by itself', async (goesOn, events, time) => {
  const { app, props, audio, heard, times } = await showAudio({ continue: goesOn })
  await reach(app, audio, 3725)
  await reach(app, audio, 3725, 'ended')
  expect(times()[0]).toBe(time)
  Object.assign(props, { src: '/sample/audio/2.wav', autoplay: false })
  await app.wait()
  expect(heard).toEqual(events)
})
