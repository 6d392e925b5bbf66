/** Poster designs, and the posters that bear a member's own code. */
import * as api from '@/features/promotion/posters/api'
import { NO_QR_CODE } from '@/features/promotion/referrals/api'
import { same } from '@/platform/basics'
import { answer, app, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { poster } from '@server/samples/addresses'
import { box, svg, words } from '@server/samples/drawing'
import { posterPicture } from '@server/samples/scenes'
import type { Member } from '@server/world/account/members'
import { keepFile } from '@server/world/files'
import { SEEDS_FROM, state } from '@server/world/state'

const as = '13800000002'
const FIRST = SEEDS_FROM.promotion + 470
examples({
  '/pages/min/poster/index/index': {},
  '/pages/min/poster/poster_item/poster_item': { query: { id: FIRST }, as },
})

const DESIGNS = [
  ['慢慢说', '我在听'],
  ['今天辛苦了', '来坐一会儿'],
  ['睡个好觉', '从放下肩膀开始'],
  ['和孩子好好说话', '亲子沟通公益讲座'],
  ['情绪没有对错', '它只是想被听见'],
  ['你不必一直坚强', '一对一倾听'],
  ['给心放个假', '周末正念练习'],
  ['说出来就好了', '夜间倾听'],
  ['重新认识自己', '心理成长课'],
  ['好的关系', '从好好说话开始'],
  ['考前的心', '需要稳稳托住'],
  ['允许一切慢慢发生', '催眠放松体验'],
].map(([title = '', text = ''], index) => ({ id: FIRST + index, scene: index, title, text }))

answer(api.posterDesigns, paging => {
  const { count, data } = paged(DESIGNS, paging)
  return { count, data: data.map(({ id, scene, title, text }) => ({ id, title, url: poster(scene, title, text) })) }
})

/** The member's code as a picture within a drawing, which can't load anything itself. */
async function codeOf({ xcx_qrcode }: Member) {
  const reply = xcx_qrcode.startsWith('/') ? await app.request(xcx_qrcode) : undefined
  const type = reply?.headers.get('content-type') ?? ''
  if (!reply?.ok || !type.startsWith('image/')) return undefined
  return `data:${type};base64,${Buffer.from(await reply.arrayBuffer()).toString('base64')}`
}

/** The addresses of the posters, by design, name and code. */
const made = state(() => new Map<string, string>())

forMembers(api.makePoster, async ({ id }, member) => {
  const design = DESIGNS.find(one => same(one.id, id))
  if (!design) return refuse('海报不存在')
  if (!member.xcx_qrcode) return refuse('你未上传个人二维码', NO_QR_CODE)
  const key = [design.id, member.id, member.nickname, member.xcx_qrcode].join()
  if (!made().has(key)) {
    const code = await codeOf(member)
    if (!code) return refuse('二维码无法读取，请重新上传')
    const [x, y, side] = [255, 980, 240]
    const drawing =
      posterPicture(design.scene, design.title, design.text) +
      box(x - 24, y - 24, side + 48, side + 108, '#fff', 28) +
      `<image href="${code}" x="${x}" y="${y}" width="${side}" height="${side}"/>` +
      words(375, y + side + 52, `${member.nickname} · 扫码加我`, { size: 28, fill: '#333', width: side + 20, centred: true })
    made().set(key, keepFile('poster.svg', new TextEncoder().encode(svg(750, 1334, drawing)).buffer, 'image/svg+xml'))
  }
  return { src: made().get(key)! }
})
