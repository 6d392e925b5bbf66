import { cycle } from '../world/state'
import { disc, oval, shape, stroke, svg } from './drawing'

const BACKGROUNDS = ['#ffe3cc', '#d9ecf5', '#e2f0dc', '#f9dfe3', '#e7e2f7', '#fdf0c8', '#d6efe9']
const CLOTHES = [
  '#5b8aa8',
  '#e58f6c',
  '#6f9f87',
  '#46587a',
  '#d9a54e',
  '#b07f9c',
  '#8a9bc9',
  '#c96f6b',
  '#7c8794',
  '#4f8f92',
  '#b89777',
]
const HAIR = ['#33292b', '#51382e', '#2b2d38', '#704a35', '#40302c']
const SKINS = [
  ['#fcdcc4', '#f0c0a2'],
  ['#f7cfb0', '#e8b48f'],
  ['#fde3d0', '#f3c8ad'],
  ['#efc29e', '#dfa880'],
] as const

const SIDE_PARTING = 'M60 94C52 52 78 38 101 38s47 16 39 56c-3-13-10-24-23-31-12 14-35 19-52 20z'
const MIDDLE_PARTING = 'M60 98C52 54 76 38 100 38s48 16 40 60c-8-14-30-20-40-37-10 17-32 23-40 37z'
const FRINGE = 'M59 96C52 52 77 38 100 38s48 14 41 58l-7-19q-10 2-19 0l-3-9-3 10q-22 2-43-1z'

/** What lies behind the head, and what in front. */
const LONG_STYLES = [
  ['M56 88c0-66 88-66 88 0 0 26 8 44 7 76H49c-1-32 7-50 7-76z', MIDDLE_PARTING],
  ['M55 88c0-66 90-66 90 0 0 16 6 28 1 40-8 16-84 16-92 0-5-12 1-24 1-40z', FRINGE],
  ['M82 35a18 17 0 1 1 36 0 18 17 0 1 1-36 0z', SIDE_PARTING],
  ['M57 84c0-60 86-60 86 0 12 14 2 24 10 36 10 18-4 38-24 38H71c-20 0-34-20-24-38 8-12-2-22 10-36z', SIDE_PARTING],
  ['M122 50c32-8 38 28 32 52-3 16 0 28 6 38-26 0-36-22-32-44z', FRINGE],
  ['M56 88c0-66 88-66 88 0 0 18 0 34 9 50-20 12-86 12-106 0 9-16 9-32 9-50z', SIDE_PARTING],
] as const
const SHORT_STYLES = [
  ['', 'M62 96C52 66 60 48 74 46c12-16 50-14 58 4 14 6 12 28 6 46l-6-24c-14 2-36-1-50-8q-12 6-14 14z'],
  ['', 'M62 95C54 56 76 40 100 40s46 16 38 55l-7-26q-31-9-62 0z'],
  ['', 'M61 96C48 56 76 36 102 38c30-2 48 24 37 58l-6-20q-14 0-24-13-14 17-42 15z'],
  [
    '',
    'M62 95c-10-12-9-27-1-32-1-14 12-22 22-19 8-10 26-10 34-1 13-2 23 8 22 20 9 7 7 21-1 32l-7-23q-10 3-16-4-14 8-26 0-8 7-20 4z',
  ],
] as const

const NECKLINES: ((skin: string) => string)[] = [
  skin => shape('M83 147q17 26 34 0z', skin),
  skin => shape('M85 146l15 18 15-18z', skin) + shape('M86 141l14 22-15 9-10-23zm28 0-14 22 15 9 10-23z', '#fff'),
  skin =>
    shape('M78 149l8 51h28l8-51z', '#fbf7f0') +
    shape('M85 146q15 22 30 0z', skin) +
    stroke('M76 151l-6 18 14 26m40-44 6 18-14 26', '#000', 2, 0.12),
]

const INK = '#3d2f2f'
const OPEN_EYES =
  oval(85, 97, 3.2, 4, INK) + oval(115, 97, 3.2, 4, INK) + disc(86, 95.5, 1.1, '#fff') + disc(116, 95.5, 1.1, '#fff')
const SMILING_EYES = stroke('M80 98q5-6 10 0m20 0q5-6 10 0', INK, 2.4)
const GLASSES = stroke(
  'M73 97a11.500 10.500 0 1 0 23 0 11.500 10.500 0 1 0-23 0m31 0a11.500 10.500 0 1 0 23 0 11.500 10.500 0 1 0-23 0m-8-1q4-3 8 0',
  '#6b5650',
  1.7,
)
const SMILE = stroke('M91 116q9 8 18 0', '#c4665c', 2.6)
const LAUGH = shape('M90 114h20c-1 13-19 13-20 0z', '#c4665c') + shape('M92 115h16q-1 4-8 4t-8-4z', '#fff')

export function portrait(n: number, isMan: boolean) {
  const [skin, shadow] = cycle(SKINS, Math.floor(n / 3))
  const [behind, inFront] = cycle<readonly [string, string]>(isMan ? SHORT_STYLES : LONG_STYLES, n + Math.floor(n / 12))
  const hair = cycle(HAIR, n)
  const parts = [
    shape('M0 0h200v200H0z', cycle(BACKGROUNDS, n)),
    disc(100, 108, 78, '#fff', 0.35),
    shape(behind, hair),
    shape('M30 204c2-40 24-52 56-58h28c32 6 54 18 56 58z', cycle(CLOTHES, n)),
    shape('M87 122h26v26q-13 10-26 0z', shadow),
    cycle(NECKLINES, Math.floor(n / 2))(shadow),
    oval(63, 100, 6, 8, shadow) + oval(137, 100, 6, 8, shadow),
    shape('M64 84c0-48 72-48 72 0v14c0 24-18 38-36 38s-36-14-36-38z', skin),
    oval(76, 110, 7, 4.5, '#f58f85', isMan ? 0.2 : 0.38) + oval(124, 110, 7, 4.5, '#f58f85', isMan ? 0.2 : 0.38),
    stroke('M79 86q6-3 12-1m18 0q6-2 12 1', hair, isMan ? 2.8 : 1.8),
    n % 5 === 4 ? SMILING_EYES : OPEN_EYES,
    stroke('M97 107q3 3 6 0', shadow, 2.2),
    n % 3 === 1 ? LAUGH : SMILE,
    shape(inFront, hair),
    n % (isMan ? 3 : 7) === 0 ? GLASSES : '',
    !isMan && n % 2 === 0 ? disc(62, 111, 2.8, '#fff3d6') + disc(138, 111, 2.8, '#fff3d6') : '',
  ]
  return svg(400, 400, parts.join(''), '8 10 184 184')
}
