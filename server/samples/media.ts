import { readFileSync } from 'node:fs'
import { cycle } from '../world/state'
import { AUDIO_SECONDS } from './addresses'

const RATE = 8000
const NOTE_SECONDS = 1.5
/** In a pentatonic scale any order of notes sounds calm. */
const SCALE = [261.63, 293.66, 329.63, 392, 440, 523.25]
const MELODY = [0, 2, 3, 4, 3, 2, 1, 2, 0, 3, 5, 4, 2, 3, 1, 0]

/** Soft chimes, as a WAV file of one channel and 16 bits. */
export function chimes(n: number) {
  const length = AUDIO_SECONDS * RATE
  const file = Buffer.alloc(44 + length * 2)
  file.write('RIFF')
  file.writeUInt32LE(file.length - 8, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(1, 22)
  file.writeUInt32LE(RATE, 24)
  file.writeUInt32LE(RATE * 2, 28)
  file.writeUInt16LE(2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(length * 2, 40)

  const ring = (note: number, age: number) =>
    note < 0
      ? 0
      : Math.sin(2 * Math.PI * cycle(SCALE, cycle(MELODY, note) + n) * age) * Math.min(1, age * 25) * Math.exp(-1.8 * age)
  for (let sample = 0; sample < length; sample++) {
    const note = Math.floor(sample / RATE / NOTE_SECONDS)
    const age = sample / RATE - note * NOTE_SECONDS
    file.writeInt16LE(Math.round(6000 * (ring(note, age) + ring(note - 1, age + NOTE_SECONDS))), 44 + sample * 2)
  }
  return file
}

export const film = () => readFileSync('server/samples/breathing.webm')
/** Upright, as a phone films; its end runs into its beginning. */
export const uprightFilm = () => readFileSync('server/samples/evening.webm')

/** By their numbers; any other is an exercise of a course. */
const PAPERS: Record<number, [title: string, ...lines: string[]]> = {
  2: [
    '情绪自助手册',
    '心里乱的时候，先做一件小事：喝口水，站起来走几步。',
    '给此刻的感受起一个名字，不评判它。',
    '把担心的事写下来，能做的圈出来，其余的先放一放。',
    '告诉一个信得过的人：“我最近不太好。”',
    '撑不住的时候，请拨打心理援助热线 12356。',
  ],
  3: [
    '测评报告示例',
    '焦虑水平：中等。最近两周，您比平时更容易紧张。',
    '睡眠：入睡偏慢，醒后精神一般。',
    '建议：睡前一小时放下手机，每天散步二十分钟。',
    '结果只供了解自己，不能代替医生的诊断。',
  ],
}
const EXERCISE = [
  '找一个安静的地方坐下，双脚平放在地面。',
  '用鼻子慢慢吸气，心里数到四。',
  '轻轻停一下，再用六拍把气呼出去。',
  '重复十次，留意身体有什么变化。',
]

/** One page, in a Chinese font that every reader supplies itself. */
export function handout(n: number) {
  const [title, ...lines] = PAPERS[n] ?? [`课后练习 ${n}：安心呼吸`, ...EXERCISE]
  const line = (text: string, size: number, y: number) =>
    `BT /F ${size} Tf 72 ${y} Td <${Buffer.from(text, 'utf16le').swap16().toString('hex')}> Tj ET`
  const content = [line(title, 24, 750), ...lines.map((text, index) => line(text, 14, 700 - index * 32))].join('\n')
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F 5 0 R>>>>>>',
    `<</Length ${content.length}>>\nstream\n${content}\nendstream`,
    '<</Type/Font/Subtype/Type0/BaseFont/STSong-Light/Encoding/UniGB-UCS2-H/DescendantFonts[6 0 R]>>',
    '<</Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 2>>/FontDescriptor 7 0 R>>',
    '<</Type/FontDescriptor/FontName/STSong-Light/Flags 6/FontBBox[0 -200 1000 900]/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 90>>',
  ]
  let file = '%PDF-1.4\n'
  let table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n`
  for (const [index, object] of objects.entries()) {
    table += `${String(file.length).padStart(10, '0')} 00000 n \n`
    file += `${index + 1} 0 obj\n${object}\nendobj\n`
  }
  return Buffer.from(`${file}${table}trailer\n<</Size ${objects.length + 1}/Root 1 0 R>>\nstartxref\n${file.length}\n%%EOF\n`)
}
