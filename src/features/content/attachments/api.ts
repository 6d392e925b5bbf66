import { live, main, type Numeric } from '@/core/endpoints'

/** What travels with a member's articles: a postscript or a business card. */
export interface Attachment {
  id: Numeric
  title: string
  /** `IN_USE`, or anything else. */
  status?: Numeric
}
export const IN_USE = 2
export const MOST_ATTACHMENTS = 5

export interface Postscript extends Attachment {
  content?: string
}

export interface BusinessCard extends Attachment {
  name?: string
  mobile?: string
  /** The holder's picture. */
  thumb?: string
  /** The picture of the holder's WeChat code. */
  ewm?: string
}

export type AnyAttachment = Postscript & BusinessCard

const endpointsOf = <Row extends Attachment>(name: string) => ({
  list: main<void, { list: Row[] }>(`/ActiveVip/${name}List`),
  use: main<{ id: Numeric }>(`/ActiveVip/${name}Use`),
  remove: main<{ id: Numeric }>(`/ActiveVip/${name}Del`, { once: 'untilHeard' }),
  add: live<Omit<Row, 'id' | 'status'>>(`/api/ActiveVip/${name}Add`, { once: 'untilHeard' }),
  edit: live<Omit<Row, 'status'>>(`/api/ActiveVip/${name}Edit`),
})
export const postscriptApi = endpointsOf<Postscript>('postscript')
export const cardApi = endpointsOf<BusinessCard>('card')

/** `value` is in fen. */
export const tipPresets = main<void, { list: { id: Numeric; value: Numeric; name: string }[] }>('/ActiveVip/priceList')
export const tipOrder = main<{ article_id: Numeric; price: number }, { sn: string; price: Numeric }>('/ActiveVip/tipOrder')

/** `id` is the article's, the rest its author's. */
export interface TipTarget {
  id: Numeric
  member_id?: Numeric
  head_img?: string
}
