import { cycle } from '../world/state'
import { disc, oval, placed, stroke, svg, times } from './drawing'
import { emojiDrawing } from './gifts'
import { DAYS, foreground, hills, type Palette, skyOf, table } from './scenes'

const meadow = (p: Palette) => disc(480, 310, 215, '#fff', 0.55) + hills(p) + foreground(p) + oval(480, 500, 170, 14, p.ink, 0.14)
const waves = (p: Palette) =>
  disc(480, 320, 200, '#fff', 0.6) +
  times(3, i => stroke(`M${220 - i * 85} 320a${260 + i * 85} ${260 + i * 85} 0 1 1 0 1z`, p.near, 10, 0.4 - i * 0.1))

/** The ground of each kind, and emoji that take turns: never 7 or 14, or each would always get the same of the 7 colours. */
const KINDS = {
  article: [meadow, 'butterfly tulip deciduous-tree snail hyacinth duck blossom turtle sunflower kite swan'],
  course: [table, 'open-book headphone light-bulb seedling pencil key books compass graduation-cap backpack telescope teapot'],
  group: [meadow, 'heart-hands nest-with-eggs handshake dove tent two-hearts sunflower teddy-bear'],
  live: [waves, 'studio-microphone television bell headphone radio clapper-board microphone megaphone'],
  reading: [table, 'artist-palette crystal-ball abacus fountain-pen framed-picture'],
  school: [meadow, 'artist-palette classical-building owl graduation-cap school office-building'],
  service: [table, 'couch-and-lamp teapot love-letter potted-plant mending-heart umbrella candle feather ring-buoy'],
  store: [meadow, 'house-with-garden classical-building potted-plant hut fountain window wind-chime post-office tulip door'],
  test: [table, 'clipboard puzzle-piece mirror thermometer balance-scale nesting-dolls stopwatch bar-chart memo bullseye'],
  workshop: [table, 'artist-palette chair bell spiral-calendar drum hourglass-done yarn world-map'],
} satisfies Record<string, [ground: (p: Palette) => string, emoji: string]>

export type CoverKind = keyof typeof KINDS
export const COVER_KINDS = Object.keys(KINDS) as CoverKind[]

/** What a title tells of, and the emoji that stand for it. The first that fits is taken. */
const SUBJECTS: [told: RegExp, emoji: string][] = [
  [/手机/, 'mobile-phone'],
  [/进食/, 'fork-and-knife-with-plate'],
  [/疲劳/, 'couch-and-lamp'],
  [/催眠/, 'mantelpiece-clock hourglass-done candle'],
  [/睡|眠|夜|小憩/, 'crescent-moon owl bed'],
  [/正念|冥想|呼吸|放松|减压|压力|紧绷|松绑|身体|午休/, 'lotus teacup-without-handle leaf-fluttering-in-wind'],
  [/焦虑|紧张|不安/, 'umbrella ring-buoy leaf-fluttering-in-wind'],
  [/失恋/, 'mending-heart'],
  [/孩|亲子|青春期|父母|家长|育|儿童/, 'teddy-bear kite hatching-chick'],
  [/原生家庭|家庭/, 'house-with-garden nest-with-eggs'],
  [/低谷|低落|抑郁|难过|哀伤|告别|再见/, 'sun-behind-cloud candle rainbow'],
  [/婚|恋|亲密|依恋|爱|两个人|吵架/, 'two-hearts love-letter'],
  [/职|工作|下班|通勤|新人/, 'briefcase compass'],
  [/拖延|专注|注意力/, 'alarm-clock stopwatch'],
  [/情绪|怒/, 'rainbow sun-behind-rain-cloud'],
  [/听|说|沟通|表达|讲话|会谈|聊/, 'speech-balloon teapot'],
  [/自信|自我|自己|性格/, 'mirror seedling'],
  [/写/, 'fountain-pen'],
  [/音乐/, 'guitar'],
  [/戏剧/, 'performing-arts'],
  [/园艺/, 'potted-plant'],
]

/** The emoji's colours are calmed down to those of the scenes. */
export function coverPicture(kind: CoverKind, id: number, title = '') {
  const [ground, ofKind] = KINDS[kind]
  const emoji = SUBJECTS.find(([told]) => told.test(title))?.[1] ?? ofKind
  const colours = cycle(DAYS, id)
  const calm = '<filter id="calm" color-interpolation-filters="sRGB"><feColorMatrix type="saturate" values=".7"/></filter>'
  const motif = `<g filter="url(#calm)">${placed(304, 158, emojiDrawing(cycle(emoji.split(' '), id))!, 11)}</g>`
  return svg(960, 640, skyOf(colours) + ground(colours) + calm + motif)
}
