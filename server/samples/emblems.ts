import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { cycle } from '../world/state'
import { box, disc, gradient, placed, shape, stroke, svg, times, words } from './drawing'

let icons: Map<string, { body: string }> | undefined

export function iconSet(name: string) {
  const file = createRequire(`${process.cwd()}/`).resolve(`@iconify-json/${name}/icons.json`)
  const set = JSON.parse(readFileSync(file, 'utf8')) as { icons: Record<string, { body: string }> }
  return new Map(Object.entries(set.icons))
}

/** 24 by 24, in `currentColor`. */
export function iconDrawing(name: string) {
  icons ??= iconSet('mingcute')
  return (icons.get(name) ?? icons.get(`${name}-fill`))?.body
}

/** The tile's top and bottom, and the icon. */
const TILES = [
  ['#fff1e2', '#ffe0c2', '#ff8a30'],
  ['#e8f3ff', '#d2e6fd', '#4f97e8'],
  ['#e6f8ef', '#cdeedd', '#35b37e'],
  ['#ffedf0', '#fdd8df', '#f2708a'],
  ['#f1edff', '#e0d9fb', '#8b76e4'],
  ['#fff7dd', '#fdeab5', '#eda61c'],
  ['#e3f7f8', '#c9edef', '#2fb0ba'],
] as const

/** A name without "-fill" or "-line" means the filled icon. */
export function iconTile(name: string) {
  const found = iconDrawing(name)
  if (!found) return undefined
  const [top, bottom, ink] = cycle(
    TILES,
    [...name].reduce((sum, letter) => sum + letter.charCodeAt(0), 0),
  )
  const tile = gradient('tile', top, bottom, 0, 120) + box(0, 0, 120, 120, 'url(#tile)', 40)
  return svg(120, 120, `${tile}<g color="${ink}">${placed(27, 27, found, 2.75)}</g>`)
}

const TRAININGS = ['心理咨询基础培训', '催眠技术专业培训', '家庭治疗连续培训', '正念减压师资培训']

/** Without a `holder` it is a sample, which names a training and no person. */
export function certificatePicture(n: number, { title, holder, day }: { title?: string; holder?: string; day?: string }) {
  const colour = cycle(['#b48a45', '#4d7094', '#4f8570'], n)
  const line = (y: number, text: string, size: number, fill = '#5c5346') =>
    words(420, y, text, { size, fill, width: 640, centred: true, bold: size > 30 })
  const rosette =
    shape('M-26 20l-14 70 26-14 14 20 14-20 26 14-14-70z', '#c8584e') +
    times(4, i => placed(0, 0, box(-38, -38, 76, 76, colour, 8), 1, i * 22.5)) +
    disc(0, 0, 32, '#fff', 0.3) +
    stroke('M-14 0l10 11 19-21', '#fff', 7)
  return svg(
    840,
    594,
    [
      box(0, 0, 840, 594, '#fffcf3'),
      stroke('M24 24h792v546H24z', colour, 10) + stroke('M42 42h756v510H42z', colour, 1.5),
      line(150, '结 业 证 书', 58, colour),
      stroke('M300 184h240', colour, 2),
      line(255, holder ?? (title || cycle(TRAININGS, n)), 36),
      line(312, holder ? `于 ${day} 通过「${title}」，特发此证。` : '已修完全部课程，考核合格，特发此证。', 24),
      placed(420, 415, rosette),
      words(90, 500, `编号 QX${String(n).padStart(6, '0')}`, { size: 20, fill: '#8d8474', width: 240 }),
      words(590, 500, '青禾心理研修学院', { size: 20, fill: '#8d8474', width: 240 }),
    ].join(''),
  )
}
