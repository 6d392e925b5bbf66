/** The anchor's grid and the viewer's menu. Each offers what the room has, and marks what is in effect. */
import type { Component } from 'vue'
import { PUSHED } from '@/features/live/group/group'
import type { LiveRoom } from '@/features/live/room/room'
import IconClear from '~icons/mingcute/broom-line'
import IconFlip from '~icons/mingcute/camera-rotate-line'
import IconTorch from '~icons/mingcute/flashlight-line'
import IconMirror from '~icons/mingcute/flip-vertical-line'
import IconGift from '~icons/mingcute/gift-line'
import IconClarity from '~icons/mingcute/tv-2-line'
import IconMute from '~icons/mingcute/mic-off-line'
import IconBag from '~icons/mingcute/red-packet-line'
import IconShare from '~icons/mingcute/share-forward-line'
import IconEffects from '~icons/mingcute/sparkles-line'

export interface MenuEntry {
  name: string
  icon: Component
  /** The menu closes, unless this gives `false`. */
  tap(): unknown
  /** For a switch: whether it is on. */
  on?: boolean
}

const SHARE_SHEET_AFTER = 300

const offered = (entries: (MenuEntry | false | undefined)[]) => entries.filter(entry => !!entry)

export function anchorsGrid({ camera, gifts, kind, luckyBag, popups }: LiveRoom) {
  return offered([
    camera && { name: '翻转', icon: IconFlip, tap: camera.flip },
    camera && { name: '闪光灯', icon: IconTorch, tap: camera.toggleTorch, on: camera.torch },
    camera && { name: '镜像', icon: IconMirror, tap: camera.toggleMirror, on: camera.mirror },
    camera && { name: '静音', icon: IconMute, tap: () => camera.setMuted(!camera.muted), on: camera.muted },
    kind === PUSHED && { name: '清晰度', icon: IconClarity, tap: () => popups.open('definition_Modal') },
    { name: '分享', icon: IconShare, tap: () => popups.open('shareSheet') },
    gifts && { name: '礼物设置', icon: IconGift, tap: () => popups.open('SetAudience') },
    luckyBag && { name: '福袋', icon: IconBag, tap: () => popups.open('luckybag') },
  ])
}

export function viewersMenu(room: LiveRoom) {
  const { gifts, group, popups, sharing } = room
  const share = () => group.clock.later(SHARE_SHEET_AFTER, () => popups.open('shareSheet'))
  return offered([
    sharing.inMenu && { name: '分享', icon: IconShare, tap: share },
    { name: '清屏', icon: IconClear, tap: () => (room.cleared = true) },
    gifts && { name: '特效开关', icon: IconEffects, tap: () => gifts.switchEffects(!gifts.showsEffects), on: gifts.showsEffects },
  ])
}
