import type { Component } from 'vue'
import IconMoments from '~icons/mingcute/moment-fill'
import IconQq from '~icons/mingcute/qq-fill'
import IconWeChat from '~icons/mingcute/wechat-fill'
import IconWeibo from '~icons/mingcute/weibo-fill'

export interface ShareTarget {
  id: 'weixin' | 'qq' | 'sinaweibo' | 'Quarni'
  type?: 'WXSenceTimeline' | 'Quarniline'
  /** The kind of share. In the compact popup, 3 marks the share inside the app. */
  value: number
  text: string
  /** Without one, the app's logo. */
  icon?: Component
  color?: string
}

export const FRIEND: ShareTarget = { id: 'weixin', value: 0, text: '微信好友', icon: IconWeChat, color: '#1fbf63' }
export const MOMENTS: ShareTarget = { ...FRIEND, type: 'WXSenceTimeline', text: '朋友圈', icon: IconMoments }
const QQ: ShareTarget = { id: 'qq', value: 1, text: 'QQ好友', icon: IconQq, color: '#2aa7f5' }
const WEIBO: ShareTarget = { id: 'sinaweibo', value: 3, text: '微博好友', icon: IconWeibo, color: '#f0533f' }
const IN_APP: ShareTarget = { id: 'Quarni', type: 'Quarniline', value: 0, text: 'Quarnivox' }

/** What every share menu offers. */
const shareList = [FRIEND, MOMENTS, QQ]

/** In the order of the phone's services; the app itself comes last. */
export const targetsFor = (services: readonly string[]) => [
  ...services.flatMap(service => [...shareList, WEIBO].filter(({ id }) => id === service)),
  IN_APP,
]

export const compactTargets = [FRIEND, MOMENTS, { ...QQ, text: 'QQ' }, { ...IN_APP, value: 3 }]
