import { clock } from '@test/live'
import { expect, test, vi } from 'vitest'
import type { RoomGroup } from '@/features/live/group/group'
import { feedback } from '@/platform/feedback'
import type { Music, MusicOptions } from '@/platform/rtc'
import { MediaPlayer } from './player'

const [rain, film, bell] = [
  { id: 1, file_url: 'rain', file_type: 2 },
  { id: 2, file_url: 'film', file_type: 1 },
  { id: 3, file_url: 'bell', file_type: '2' },
]

function player() {
  const said: string[] = []
  let latest!: MusicOptions
  const music = vi.fn(async (o: MusicOptions) => {
    latest = o
    const say = (what: string) => () => void said.push(`${o.url} ${what}`)
    say('starts')()
    const piece = { pause: say('rests'), resume: async () => say('goes on')(), stop: say('stops') }
    return { ...piece, volume() {}, loop() {}, seek() {}, seconds: () => 0, duration: () => 0 } satisfies Music
  })
  const group = { clock, when() {}, isOver: false } as unknown as RoomGroup
  const media = Object.assign(new MediaPlayer(group, { music }), { files: [rain, film, bell] })
  return { media, said, end: () => latest.ended!() }
}
const told = () => feedback.toast?.text

test('the list goes from sound to sound, past the videos, and ends with its last', async () => {
  const { media, said, end } = player()
  await media.toggle()
  await end()
  expect([media.isCurrent(bell), said]).toEqual([true, ['rain starts', 'rain stops', 'bell starts']])
  await media.step(-1)
  expect(media.isCurrent(rain)).toBe(true)
  await media.step(-1)
  expect([told(), media.state]).toEqual(['到头了~', 'stopped'])
  await media.play(bell)
  await end()
  expect([told(), media.state]).toEqual(['没有更多了~', 'stopped'])
})

test('a file that rests goes on where it was', async () => {
  const { media, said } = player()
  await media.play(rain)
  for (let times = 0; times < 2; times++) await media.toggle()
  expect([said, media.state]).toEqual([['rain starts', 'rain rests', 'rain goes on'], 'playing'])
})

test('what is stopped while it loads stays silent', async () => {
  const { media, said } = player()
  const starting = media.play(rain)
  media.stop()
  await starting
  expect([said, media.state]).toEqual([['rain starts', 'rain stops'], 'stopped'])
})
