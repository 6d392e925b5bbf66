import { main, type Numeric, type PageFields } from '@/core/endpoints'

export interface PosterItem {
  id: Numeric
  url?: string
  title?: string
}
export const posterDesigns = main<PageFields, { data: PosterItem[]; count: Numeric }>('/Images/getPosterList')
/** Makes the member's own poster of a design. Refused with `NO_QR_CODE` while the member has none, since the poster shows it. */
export const makePoster = main<{ id: Numeric }, { src: string }>('/Images/makeImages')
