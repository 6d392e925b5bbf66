import { type Banner, banners } from '@/features/banners/api'
import { answer } from '../frame'
import { state } from '../world/state'

export const bannersByType = state<Record<string, Banner[]>>(() => ({
  3: [
    {
      thumb: `/sample/poster/1.svg?${new URLSearchParams({ title: '今天，也辛苦了', text: '给自己十分钟，安静地呼吸' })}`,
      url: '/pages/home/MeditationZone/MeditationZone',
    },
  ],
}))

answer(banners, ({ type }) => {
  const lists = bannersByType()[type] ?? []
  return { response_data: { lists, count: lists.length } }
})
