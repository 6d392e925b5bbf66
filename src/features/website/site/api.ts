import { main, type Numeric, type PageFields } from '@/core/endpoints'

/** A picture with a title and a text. */
export interface Highlight {
  img?: string
  tit?: string
  txt?: string
}

/** The texts and pictures that the server places on the site. */
export interface SiteContent {
  /** The home page's banner, and the picture on it that leads to the application form. */
  img_swiper?: string
  shiy?: string
  nav_data?: Highlight[]
  /** Between the teachers and the stories: a picture, and another laid over it. */
  shiy2?: string
  shiy3?: string
  /** Above the application form: a picture with a headline, a line and highlights on it. */
  shiy5?: string
  tit3?: string
  tit4?: string
  nav_33?: Highlight[]
  /** The application form's headline, line, heading and picture. */
  tit6?: string
  tit7?: string
  tit8?: string
  shiy7?: string
  /** Above the footer of every page. */
  shiy6?: string
}
export const siteContent = main<void, { data: SiteContent }>('/OfficialWebsite/OfficialInfo')

export interface CourseCategory {
  id: Numeric
  name?: string
  thumb?: string
}
export interface SiteFooter {
  copy?: string
  icp?: string
  nav_44?: CourseCategory[]
}
export const siteFooter = main<void, { data: SiteFooter }>('/OfficialWebsite/publicInfo')

export const OfficialListType = { teachers: 1, stories: 2, application: 3 } as const

export interface OfficialListItem {
  id: Numeric
  title?: string
  /** Its line breaks separate lines. */
  desc?: string
  img?: string
  thumb?: string
  /** HTML whose entities are escaped. */
  content?: string
  created_time?: string
}
export const officialList = main<PageFields & { type: number }, { list: OfficialListItem[] }>('/OfficialWebsite/OfficialList')

/** `tit4` leads, `tit2` is the main text. */
export const officialAbout = main<void, { data: { tit2?: string; tit4?: string } }>('/OfficialWebsite/OfficialAbout')

export const officialMessage = main<{ name: string; mobile: string; info: string }>('/OfficialWebsite/officialMessage', {
  once: 'untilHeard',
})
