import { quietly } from '@/core/answers'
import { RoomPart } from '@/features/live/group/part'
import type { RoomGroup } from '@/features/live/group/group'
import { PlatformError, same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import type { Music, RtcRoom } from '@/platform/rtc'
import { type MediaFile, MediaType } from './api'

const isAudio = ({ file_type }: MediaFile) => same(file_type, MediaType.audio)
const NOTHING = '请先传入音频数据哦~'

/** Plays the anchor's sound files into the room, one after the other. */
export class MediaPlayer extends RoomPart {
  files: MediaFile[] = []
  /** None: nothing plays or waits. */
  current?: MediaFile = undefined
  state: 'stopped' | 'starting' | 'playing' | 'paused' = 'stopped'
  position = 0
  duration = 0
  /** From 0 to 1. */
  volume = 1
  /** The same file again and again, in place of the whole list. */
  single = false
  private music?: Music = undefined

  constructor(
    group: RoomGroup,
    private media: Pick<RtcRoom, 'music'>,
  ) {
    super(group)
    group.when('over', () => this.stop())
  }

  isCurrent({ id }: MediaFile) {
    return same(this.current?.id, id)
  }

  /** Goes on where it was paused; any other file begins anew. */
  async play(file: MediaFile) {
    if (this.state === 'starting') return
    if (this.isCurrent(file) && this.state === 'paused') return this.resume()
    this.stop()
    if (!file.file_url) return void toast('请选择背景音乐')
    Object.assign(this, { current: file, state: 'starting' })
    const { volume, single: loop } = this
    const ended = () => this.step(1)
    try {
      const music = await withLoading('音频缓存中...', this.media.music({ url: file.file_url, volume, loop, ended }))
      // Stopped, or the room was left, while it was loading.
      if (!this.isCurrent(file) || this.group.isOver) return music.stop()
      this.music = music
      music.volume(this.volume)
      music.loop(this.single)
      this.state = 'playing'
      this.timers.every('position', 250, () => this.follow())
    } catch (error) {
      if (!(error instanceof PlatformError)) throw error
      this.stop()
      void toast('背景音乐播放失败')
    }
  }

  pause() {
    if (this.state !== 'playing') return
    this.music?.pause()
    this.state = 'paused'
  }

  /** The one button that plays and pauses. */
  toggle() {
    if (this.state === 'playing') return this.pause()
    const next = this.current ?? this.files.find(isAudio)
    return next ? this.play(next) : toast(NOTHING)
  }

  /** To the next sound file in that direction. Beyond the last there is none: the list doesn't begin again. */
  step(by: 1 | -1) {
    const { current, files } = this
    if (!files.length) return toast(NOTHING)
    if (!current) return this.toggle()
    const place = files.findIndex(file => this.isCurrent(file))
    const next = by > 0 ? files.slice(place + 1).find(isAudio) : files.slice(0, Math.max(0, place)).findLast(isAudio)
    if (next) return this.play(next)
    this.stop()
    return toast(by > 0 ? '没有更多了~' : '到头了~')
  }

  stop() {
    this.timers.stop('position')
    this.music?.stop()
    Object.assign(this, { music: undefined, current: undefined, state: 'stopped', position: 0, duration: 0 })
  }

  seek(seconds: number) {
    this.music?.seek(seconds)
    this.position = seconds
  }

  setVolume(volume: number) {
    this.volume = volume
    this.music?.volume(volume)
  }

  repeat(single: boolean) {
    this.single = single
    this.music?.loop(single)
  }

  private async resume() {
    if (!this.music) return
    const playing = await quietly(this.music.resume().then(() => true))
    if (playing) this.state = 'playing'
    else void toast('背景音乐操作失败')
  }

  private follow() {
    this.position = this.music?.seconds() ?? 0
    this.duration = this.music?.duration() || 0
  }
}
