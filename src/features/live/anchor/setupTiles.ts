import type { Component } from 'vue'
import { PUSHED } from '@/features/live/group/group'
import type { AnchorRoom } from '@/features/live/room/anchorRoom'
import { toast } from '@/platform/feedback'
import IconPreview from '~icons/mingcute/calendar-time-add-line'
import IconFlip from '~icons/mingcute/camera-rotate-line'
import IconCharge from '~icons/mingcute/copper-coin-line'
import IconIntroduction from '~icons/mingcute/document-2-line'
import IconMirror from '~icons/mingcute/flip-vertical-line'
import IconTopic from '~icons/mingcute/hashtag-line'
import IconIdentity from '~icons/mingcute/idcard-line'
import IconPassword from '~icons/mingcute/lock-line'
import IconBeauty from '~icons/mingcute/magic-2-line'
import IconShare from '~icons/mingcute/share-forward-line'
import IconGoods from '~icons/mingcute/shopping-bag-2-line'

interface Tile {
  icon: Component
  tap(room: AnchorRoom): unknown
  /** For a tile that is a switch. */
  isOn?(room: AnchorRoom): boolean
}

const TILES = {
  翻转: { icon: IconFlip, tap: ({ camera }) => camera.flip() },
  镜像: { icon: IconMirror, tap: ({ camera }) => camera.toggleMirror(), isOn: ({ camera }) => camera.mirror },
  美化: { icon: IconBeauty, tap: ({ popups }) => popups.open('beauty') },
  商品: { icon: IconGoods, tap: ({ goods }) => goods.checkCart() },
  介绍: { icon: IconIntroduction, tap: ({ popups }) => popups.open('introduce_Modal') },
  收费: { icon: IconCharge, tap: ({ show, popups }) => (show.password ? toast('请先取消密码') : popups.open('charge_Modal')) },
  分享: { icon: IconShare, tap: ({ popups }) => popups.open('shareSheet') },
  预告: { icon: IconPreview, tap: ({ popups }) => popups.open('Modal_Preview') },
  密码: { icon: IconPassword, tap: ({ show, popups }) => (show.price ? toast('请先取消付费') : popups.open('password_Modal')) },
  主题: { icon: IconTopic, tap: ({ popups }) => popups.open('zhuti_Modal') },
  身份: { icon: IconIdentity, tap: ({ popups }) => popups.open('identity_settings_Modal') },
} satisfies Record<string, Tile>

type TileName = keyof typeof TILES

const FIRST: TileName[] = ['翻转', '镜像', '美化', '商品', '介绍']
const PUSHED_SHOW: TileName[] = [...FIRST, '收费', '分享', '预告', '密码']
const SHOW_OF_A_KIND: TileName[] = [...FIRST, '分享', '预告', '主题']
const INTERACTIVE_SHOW: TileName[] = [...PUSHED_SHOW, '身份']
/** Hidden for a show that goes on: it keeps what its anchor has set with these tiles. */
const FOR_A_NEW_SHOW: TileName[] = ['介绍', '收费', '密码', '主题', '身份']

export function tilesOf({ kind, show }: AnchorRoom): (Tile & { name: string })[] {
  const names = kind !== PUSHED ? INTERACTIVE_SHOW : show.ofKind ? SHOW_OF_A_KIND : PUSHED_SHOW
  return names.filter(name => !show.running || !FOR_A_NEW_SHOW.includes(name)).map(name => ({ name, ...TILES[name] }))
}
