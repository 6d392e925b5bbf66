import { cycle } from '../world/state'
import { box, disc, gradient, placed, shape, stroke, svg, times, words } from './drawing'
import { iconDrawing } from './emblems'

/** In the order of their numbers. */
export const TAROT_DECK: [title: string, emblem: string, keywords: string][] = [
  ['愚者', 'walk', '出发、好奇、轻装上阵'],
  ['魔术师', 'magic-2', '行动、创造、善用所长'],
  ['女祭司', 'book-6', '直觉、安静、向内倾听'],
  ['皇后', 'flower-2', '滋养、丰盛、温柔'],
  ['皇帝', 'vip-2', '秩序、担当、边界'],
  ['教皇', 'key-2', '传承、请教、信念'],
  ['恋人', 'love', '联结、选择、坦诚'],
  ['战车', 'steering-wheel', '方向、意志、前进'],
  ['力量', 'paw', '勇气、耐心、以柔克刚'],
  ['隐士', 'lantern', '独处、沉淀、寻找答案'],
  ['命运之轮', 'ferris-wheel', '转机、起伏、顺势而为'],
  ['正义', 'balance', '权衡、公平、负责'],
  ['倒吊人', 'sandglass', '暂停、等待、换个角度'],
  ['死神', 'butterfly', '告别、蜕变、重新开始'],
  ['节制', 'drop', '调和、适度、慢慢来'],
  ['恶魔', 'lock', '执着、束缚、看见欲望'],
  ['高塔', 'lightning', '变动、醒悟、重建'],
  ['星星', 'star', '希望、疗愈、平静'],
  ['月亮', 'moon-stars', '走出不安、看清真相'],
  ['太阳', 'sun', '活力、坦率'],
  ['审判', 'bell-ringing', '回顾、召唤、释怀'],
  ['世界', 'earth-2', '圆满、整合、抵达'],
]

/** The sky's top and bottom, and the hills. */
const SKIES = [
  ['#3d4a9e', '#c79bd0', '#39356f'],
  ['#1f6a86', '#a5dcc8', '#1d5266'],
  ['#9a4673', '#fbbf94', '#6a3358'],
  ['#5a3f9c', '#f2a7b5', '#412f75'],
  ['#b85c38', '#fbdc94', '#7b4132'],
] as const
const GOLD = '#ffe3a3'
const PAPER = '#fff8e8'

const roman = (n: number) =>
  'X'.repeat(Math.floor(n / 10)) + cycle(['', 'I', 'II', 'III', 'IV', 'V', 'VI', 'VII', 'VIII', 'IX'], n) || '0'

export function tarotPicture(n: number) {
  const [title, emblem] = cycle(TAROT_DECK, n)
  const [top, bottom, hills] = cycle(SKIES, n)
  const rays = times(24, i => placed(0, 0, stroke(`M0-112v${i % 2 ? -16 : -36}`, GOLD, 3, 0.85), 1, i * 15))
  const halo = disc(0, 0, 126, '#fff', 0.1) + disc(0, 0, 98, GOLD) + disc(0, 0, 93, hills)
  return svg(
    378,
    654,
    [
      box(0, 0, 378, 654, PAPER),
      gradient('sky', top, bottom, 16, 520) + box(16, 16, 346, 540, 'url(#sky)', 12),
      times(26, i => disc(36 + ((i * 131 + n * 47) % 306), 40 + ((i * i * 37) % 400), 1.2 + (i % 3) * 0.8, '#fff', 0.6)),
      placed(189, 262, `${rays}${halo}<g color="${GOLD}">${placed(-66, -66, iconDrawing(emblem)!, 5.5)}</g>`),
      shape(`M16 480q80-${50 + (n % 4) * 14} 170-6t176-22v104H16z`, hills, 0.5),
      shape('M16 505q100 36 190 0t156 6v45H16z', hills),
      stroke('M30 30h318v512H30z', GOLD, 2, 0.7),
      words(189, 80, roman(n % TAROT_DECK.length), { size: 32, fill: GOLD, width: 200, centred: true, bold: true }),
      words(189, 620, title, { size: 44, fill: hills, width: 300, centred: true, bold: true }),
    ].join(''),
  )
}
