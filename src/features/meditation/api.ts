import { main, type Numeric, type PageFields } from '@/core/endpoints'

/** Whatever else the server sends travels with it to the player. */
export interface MuseItem {
  muse_title: string
  muse_img?: string
  muse_music: string
}

/** Its success is `code` 0, and 1 is a refusal. */
export const museList = main<PageFields, { count: Numeric; data: MuseItem[] }>('/Muse/getMuseList')
