import { main, type Numeric, type PageFields } from '@/core/endpoints'

export interface Column {
  column_title?: string
  column_img?: string
  /** A route with its query. */
  column_url?: string
  /** 1: the route is a tab. */
  column_introduce?: Numeric
}

/**
 * Where columns are shown: in the home tab's row and strip, in the category search, in the course tab, in the consulting tab's
 * two strips, and with the offline courses as banners, row, strip and the search's categories.
 */
export const ColumnType = {
  row: 1,
  strip: 2,
  categorySearch: 3,
  courses: 10,
  selfHelp: 8,
  quickSearch: 11,
  offlineBanners: 4,
  offlineRow: 5,
  offlineStrip: 6,
  offlineCategories: 7,
} as const

export const columnList = main<{ column_type: number }, { response_data: Column[] }>('/Column/getColumnList')

/** Whatever else the server sends travels with it to the player. */
export interface MuseItem {
  muse_title: string
  muse_img?: string
  muse_music: string
}

/** Its success is `code` 0, and 1 is a refusal. */
export const museList = main<PageFields, { count: Numeric; data: MuseItem[] }>('/Muse/getMuseList')
