/**
 * A scene's subject stands around x 480, between y 120 and 560. Sky and ground reach far to the left and beyond the top
 * and the bottom, so that a cover, a banner and a poster are three views of one drawing.
 */
import { cycle } from '../world/state'
import { box, disc, gradient, oval, placed, shape, stroke, svg, times, words } from './drawing'

const palette = (sky: string, horizon: string, far: string, middle: string, near: string, accent: string, ink: string) => ({
  sky,
  horizon,
  far,
  middle,
  near,
  accent,
  ink,
})
export type Palette = ReturnType<typeof palette>

const DAWN = palette('#ffd9bd', '#fff4e2', '#f7bfa0', '#e99f88', '#b9777c', '#ff8f55', '#7d3f2f')
const MEADOW = palette('#cbe9e6', '#fbf8e1', '#b7dab4', '#86c09b', '#54997f', '#f59a6b', '#275a4c')
const SEASIDE = palette('#bfe0f5', '#fdf4e7', '#a5d2e6', '#76b5d6', '#4a8cb8', '#f7876b', '#224f75')
const LILAC = palette('#d9d2f5', '#ffe9e3', '#c6b8e6', '#a398d4', '#756fae', '#f7959b', '#453d7e')
const HARVEST = palette('#ffe7b0', '#fffaea', '#f5d08a', '#e6ae62', '#b98350', '#e8744f', '#74471c')
const BLOSSOM = palette('#fbd3d9', '#fff5ec', '#f3bcc2', '#df9aa9', '#a9738f', '#f2798a', '#7c3a52')
const LAGOON = palette('#c3ebe4', '#f5fbef', '#9fd8d0', '#6cbcba', '#40909a', '#ffa36c', '#1d5760')
const NIGHT = palette('#2c3868', '#8b83b8', '#62659f', '#484f88', '#2f3768', '#ffd98e', '#fff6e0')
export const DAYS = [DAWN, MEADOW, SEASIDE, LILAC, HARVEST, LAGOON, BLOSSOM]

const CREAM = '#fffaf0'
const WOOD = '#8a6450'
const LEAF = '#5fa384'
const YOUNG_LEAF = '#8cc4a0'

function ridge(y: number, height: number, length: number, shift: number, fill: string) {
  const heightAt = (x: number) => y - height * (Math.sin(x / length + shift) + 0.35 * Math.sin((x / length) * 2.1 + shift * 3))
  return shape(`M-700 1000${times(172, step => `L${step * 10 - 700} ${heightAt(step * 10 - 700).toFixed(1)}`)}V1000z`, fill)
}
export const hills = (p: Palette) => ridge(450, 26, 150, 1, p.far) + ridge(505, 22, 190, 4, p.middle)
export const foreground = (p: Palette) => ridge(590, 16, 210, 2, p.near)
const waves = (p: Palette) => ridge(530, 7, 48, 2, p.middle) + ridge(595, 9, 60, 0, p.near)
const water = (p: Palette) =>
  box(-700, 430, 1700, 600, p.far) +
  times(14, i => box(-620 + i * 118, 452 + ((i * 23) % 56), 50 + (i % 3) * 20, 5, '#fff', 3, 0.45))
export const table = (p: Palette) =>
  disc(480, 330, 215, '#fff', 0.5) + box(-700, 500, 1700, 500, p.far) + oval(480, 512, 190, 16, p.middle, 0.55)
const sun = (x: number, y: number, r: number, fill = '#fff') =>
  disc(x, y, r * 1.9, fill, 0.14) + disc(x, y, r * 1.4, fill, 0.22) + disc(x, y, r, fill, 0.92)
const cloud = (x: number, y: number, scale = 1) =>
  placed(x, y, shape('M-70 20a22 22 0 0 1 6-43 38 38 0 0 1 70-14 28 28 0 0 1 42 18 20 20 0 0 1 8 39z', '#fff', 0.8), scale)
const clouds = cloud(215, 215, 0.85) + cloud(770, 160, 1.1)
const birds = (x: number, y: number, p: Palette) =>
  placed(x, y, stroke('M0 0q12-12 22 2 10-14 22-2m20-30q9-9 16 2 8-11 17-2', p.near, 4))
const pine = (x: number, y: number, scale: number, fill: string) =>
  placed(x, y, shape('M0-150l34 56H20l30 48H30L64 4H7v26H-7V4h-57l34-50h-20l30-48h-14z', fill), scale)
const leaf = (x: number, y: number, turn: number, scale: number, fill: string) =>
  placed(x, y, shape('M0 0C-46-36-36-96 0-130 36-96 46-36 0 0z', fill) + stroke('M0-10v-84', '#fff', 3, 0.35), scale, turn)
const flower = (x: number, y: number, scale: number, fill: string) =>
  stroke(`M${x} ${y}q-14 120 0 ${600 - y}`, LEAF, 7) +
  leaf(x - 6, y + 150, 48, 0.55, LEAF) +
  placed(x, y, times(8, i => placed(0, 0, oval(0, -38, 17, 28, fill), 1, i * 45)) + disc(0, 0, 21, '#ffcb5c'), scale)
const stars = times(70, i =>
  disc(((i * 397) % 1650) - 660, ((i * i * 53) % 800) - 440, 1.5 + (i % 3), '#fff', 0.3 + (i % 4) * 0.15),
)
const moon = (x: number, y: number) =>
  disc(x, y, 135, '#fff', 0.06) +
  disc(x, y, 100, '#fff', 0.08) +
  placed(x, y, shape('M14-68a70 70 0 1 0 52 92A58 58 0 0 1 14-68z', NIGHT.accent))

const sunrise = (p: Palette) =>
  sun(480, 300, 92, p.accent) +
  clouds +
  birds(590, 220, p) +
  ridge(400, 52, 105, 0.3, p.far) +
  ridge(480, 40, 135, 3.4, p.middle) +
  foreground(p)

const sailing = (p: Palette) =>
  sun(620, 250, 58) +
  clouds +
  water(p) +
  shape('M478 190v262H340q84-110 138-262z', '#fff') +
  shape('M494 236q84 96 104 216H494z', p.accent) +
  stroke('M486 180v290', WOOD, 7) +
  shape('M350 468h270q-20 56-62 62H412q-44-8-62-62z', p.ink) +
  waves(p)

const loneTree = (p: Palette) =>
  sun(680, 270, 50) +
  clouds +
  hills(p) +
  stroke('M480 540V320m0 110-52-60m52 30 50-56', WOOD, 18) +
  disc(400, 300, 76, p.middle) +
  disc(562, 296, 80, p.middle) +
  disc(480, 240, 104, p.near) +
  disc(440, 318, 58, p.near) +
  disc(530, 314, 56, p.near) +
  times(8, i => disc(390 + i * 26, 200 + ((i * 67) % 140), 9, p.accent)) +
  stroke('M545 370v100m44-104v104', WOOD, 3) +
  box(535, 468, 64, 9, WOOD, 4) +
  ridge(550, 18, 200, 5.5, p.near)

const balloon = (p: Palette) => {
  const body =
    shape('M0-130c140 0 150 150 30 236h-60C-150 20-140-130 0-130z', p.accent) +
    shape('M0-130c76 0 82 150 16 236h-32C-82 20-76-130 0-130z', CREAM) +
    shape('M0-130c28 0 30 150 6 236H-6c-24-86-22-236 6-236z', p.accent) +
    stroke('M-26 106l8 36m44-36-8 36', WOOD, 3) +
    box(-24, 140, 48, 36, WOOD, 9)
  return clouds + cloud(640, 360, 0.6) + hills(p) + placed(480, 265, body) + placed(290, 340, body, 0.3) + foreground(p)
}

const lighthouse = (p: Palette) =>
  sun(480, 215, 44) +
  clouds +
  birds(610, 280, p) +
  water(p) +
  shape('M448 245h64l24 250H424z', '#fff') +
  shape('M443 295h74l5 48h-84zm-9 96h92l5 48H429z', p.accent) +
  box(456, 195, 48, 46, '#ffdf8e') +
  box(436, 236, 88, 12, p.ink, 6) +
  shape('M442 198l38-42 38 42z', p.ink) +
  shape('M290 560q50-84 190-80 150-4 200 80z', p.near) +
  waves(p)

const cottage = (p: Palette) =>
  sun(660, 240, 54, p.accent) +
  cloud(260, 210) +
  hills(p) +
  pine(300, 490, 1.15, p.near) +
  pine(675, 500, 0.9, p.near) +
  box(525, 280, 30, 70, p.near, 4) +
  box(380, 380, 200, 150, CREAM, 6) +
  shape('M348 392l132-122 132 122z', p.accent) +
  box(410, 432, 52, 98, WOOD, 8) +
  box(496, 428, 56, 52, '#ffd98e', 8) +
  disc(480, 348, 16, CREAM) +
  stroke('M540 258q-18-22 2-42t0-40', '#fff', 10, 0.8) +
  ridge(540, 12, 200, 5.5, p.near)

const plant = (p: Palette) =>
  table(p) +
  stroke('M480 410V270m0 130-56-70m56 70 58-80', LEAF, 6) +
  leaf(476, 392, -74, 0.9, YOUNG_LEAF) +
  leaf(484, 392, 72, 0.95, YOUNG_LEAF) +
  leaf(430, 338, -36, 1.05, LEAF) +
  leaf(532, 328, 34, 1.05, LEAF) +
  leaf(480, 285, 0, 1.1, YOUNG_LEAF) +
  shape('M412 416h136l-16 84q-2 12-16 12h-72q-14 0-16-12z', p.accent) +
  box(402, 398, 156, 30, CREAM, 10)

const tea = (p: Palette) =>
  table(p) +
  stroke('M584 368c86-14 76 92-22 90', p.accent, 20) +
  oval(480, 504, 160, 16, CREAM) +
  shape('M362 335h236c0 110-38 166-118 166s-118-56-118-166z', p.accent) +
  oval(480, 335, 118, 22, CREAM) +
  oval(480, 338, 102, 14, '#c98f5a') +
  shape('M480 452c-54-34-26-70 0-44 26-26 54 10 0 44z', CREAM) +
  stroke('M432 286q-22-26 0-52t0-46m48 92q-24-30 0-60t0-62m48 128q-22-26 0-52t0-46', p.middle, 9, 0.6) +
  leaf(330, 510, -66, 0.6, LEAF)

const lotus = (p: Palette) =>
  sun(480, 300, 110) +
  ridge(410, 18, 120, 2, p.middle) +
  water(p) +
  oval(480, 484, 175, 32, LEAF) +
  oval(235, 550, 90, 20, YOUNG_LEAF) +
  oval(735, 530, 78, 17, YOUNG_LEAF) +
  [-76, 76, -50, 50, -24, 24, 0]
    .map((turn, i) => leaf(480, 474, turn, 1.3 + i * 0.08, ['#f29aa8', '#f7b4bd', '#fbcdd2', '#fff0ee'][i >> 1]!))
    .join('')

const stones = (p: Palette) =>
  sun(480, 290, 125) +
  birds(660, 230, p) +
  water(p) +
  oval(480, 530, 230, 28, '#fff', 0.3) +
  oval(480, 485, 148, 50, p.near) +
  oval(472, 408, 112, 40, p.middle) +
  oval(486, 344, 82, 32, p.near) +
  oval(478, 292, 54, 25, p.accent) +
  leaf(480, 270, 30, 0.5, LEAF) +
  leaf(478, 270, -40, 0.38, YOUNG_LEAF)

const rainbow = (p: Palette) =>
  ['#f59c94', '#fcc083', '#fde6a0', '#a8d8b9', '#9cc5e8']
    .map((colour, i) => stroke(`M${230 + i * 27} 470a1 1 0 0 1 ${500 - i * 54} 0`, colour, 28))
    .join('') +
  cloud(275, 400, 1.3) +
  cloud(700, 405, 1.2) +
  cloud(780, 170, 0.7) +
  hills(p) +
  foreground(p)

const forest = (p: Palette) =>
  sun(660, 200, 48) +
  shape('M170 480l290-310q20-18 40 0l300 310z', p.middle) +
  shape('M385 250l75-80q20-18 40 0l78 80-50-12-42 34-44-34z', '#fff') +
  cloud(290, 290, 0.9) +
  ridge(450, 20, 150, 1, p.far) +
  times(16, i => pine(-640 + i * 105, 510 + (i % 3) * 12, 0.5 + (i % 3) * 0.1, p.middle)) +
  pine(245, 560, 1.3, p.near) +
  pine(720, 560, 1.45, p.near) +
  pine(630, 580, 0.9, p.near) +
  foreground(p)

const daisies = (p: Palette) =>
  clouds +
  hills(p) +
  flower(345, 345, 0.9, '#fff') +
  flower(615, 325, 1, '#fff') +
  flower(480, 250, 1.35, p.accent) +
  foreground(p)

const whale = (p: Palette) =>
  clouds +
  water(p) +
  shape(
    'M290 450c0-170 250-170 310-40 20 30 50 10 54-34-34-10-44-36-40-60 26 4 46 14 56 30 14-16 36-22 60-18-4 28-20 44-42 50 0 110-70 172-220 172-110 0-178-30-178-100z',
    p.near,
  ) +
  shape('M294 476q130 40 260 66-200 34-260-66z', CREAM) +
  stroke('M356 428q12 12 24 0', '#fff', 6) +
  oval(392, 454, 16, 9, p.accent, 0.8) +
  stroke('M420 300q0-70-48-62m48 62q0-90 52-76', '#fff', 12) +
  ridge(530, 7, 48, 2, p.middle) +
  ridge(595, 9, 60, 0, p.near)

const catOnBooks = (p: Palette) =>
  table(p) +
  box(330, 464, 300, 46, p.near, 10) +
  box(352, 475, 278, 24, CREAM, 6) +
  box(350, 420, 262, 44, p.accent, 10) +
  box(350, 430, 240, 24, CREAM, 6) +
  shape('M400 420c-10-160 200-160 196 0z', '#f3b374') +
  stroke('M500 312v26m32-22-6 26m36-8-12 22', '#dd9250', 9) +
  stroke('M590 406q62 6 48 64', '#dd9250', 22) +
  shape('M368 346l2-66 46 32zm124 0-2-66-46 32z', '#dd9250') +
  oval(430, 362, 72, 58, '#f8c590') +
  stroke('M392 360q11 11 22 0m32 0q11 11 22 0m-48 22q5 7 10-2 5 9 10 2', '#7a5240', 4.5) +
  stroke('M520 236h22l-22 24h22m20-70h30l-30 32h30', p.middle, 6)

const moonlitLake = (p: Palette) =>
  stars +
  moon(480, 240) +
  ridge(410, 30, 120, 0.6, p.middle) +
  water(p) +
  times(5, i => box(420 + i * 9, 450 + i * 22, 120 - i * 18, 7, p.accent, 4, 0.7)) +
  pine(220, 570, 1.3, p.near) +
  pine(750, 570, 1.1, p.near) +
  foreground(p)

const camp = (p: Palette) =>
  stars +
  moon(640, 210) +
  hills(p) +
  pine(270, 510, 1.5, p.near) +
  pine(700, 520, 1, p.near) +
  disc(480, 470, 170, p.accent, 0.1) +
  shape('M330 545l150-215 150 215z', '#f6b26b') +
  shape('M425 545l55-150 55 150z', '#fff0c4') +
  ridge(550, 10, 200, 5.5, p.near)

const SCENES = [
  sunrise,
  loneTree,
  sailing,
  catOnBooks,
  cottage,
  lotus,
  balloon,
  moonlitLake,
  tea,
  lighthouse,
  daisies,
  plant,
  stones,
  forest,
  whale,
  camp,
  rainbow,
]

export const skyOf = (p: Palette) => gradient('sky', p.sky, p.horizon, 40, 470) + box(-700, -500, 1700, 1500, 'url(#sky)')

function scene(n: number) {
  const draw = cycle(SCENES, n)
  const colours = draw === moonlitLake || draw === camp ? NIGHT : cycle(DAYS, n)
  return { drawing: skyOf(colours) + draw(colours), fill: colours.ink }
}

export const viewPicture = (n: number) => svg(960, 640, scene(n).drawing)

export const ohCardPicture = (n: number) => svg(388, 542, scene(n).drawing, '250 10 460 643')

function headedScene(n: number, title: string, text: string) {
  const { drawing, fill } = scene(n)
  const lettering =
    words(-600, 225, title, { size: 104, fill, width: 690, bold: true }) + words(-598, 322, text, { size: 54, fill, width: 690 })
  return drawing + lettering
}

/** In two lines, broken between words. */
function halves(title: string) {
  const parts = Array.from(new Intl.Segmenter('zh', { granularity: 'word' }).segment(title), ({ segment }) => segment)
  let first = ''
  while (first.length < title.length / 2) first += parts.shift()
  return [first, parts.join('')]
}

const BANNER = '-690 0 1604 640'

export function signboardPicture(n: number, title: string) {
  const { drawing, fill } = scene(n)
  const lines = halves(title).map((line, index) =>
    words(-610, 300 + index * 105, line, { size: 84, fill, width: 540, bold: true }),
  )
  return svg(702, 280, drawing + lines.join(''), BANNER)
}

export const bannerPicture = (n: number, title: string, text: string) => svg(702, 280, headedScene(n, title, text), BANNER)

export const slidePicture = (n: number, title: string, text: string) =>
  svg(800, 450, headedScene(n, title, text), '-700 -190 1614 908')

export function posterPicture(n: number, title: string, text: string, height = 1334) {
  const { drawing, fill } = scene(n)
  const middle = { fill, width: 540, centred: true }
  const lettering = words(480, -100, title, { ...middle, size: 76, bold: true }) + words(480, -20, text, { ...middle, size: 34 })
  return svg(750, height, drawing + lettering, `105 ${187 - height / 2} 750 ${height}`)
}
