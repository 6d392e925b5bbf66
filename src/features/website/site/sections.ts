import type { Route } from '@/platform/pageTable'

/** The site's home page. It shows several sections; its `istype` names one. */
export const SITE: Route = '/website/index/index'
export const Section = { home: 0, courses: 1, orders: 2, signIn: 9 } as const

interface Tab {
  name: string
  /** A page of its own; the others are sections of the home page, by their place. */
  route?: Route
}
export const TABS: Tab[] = [
  { name: '首页' },
  { name: '课程' },
  { name: '我的订单' },
  { name: '咨询师申请', route: '/website/counselor/counselor' },
  { name: '集团简介', route: '/website/about/about' },
]

/** Where the header leads whoever isn't signed in: by "我的订单" and by "未登录". */
export const GUESTS = {
  page: { ordersAskFirst: true, label: 'signIn' },
  course: { ordersAskFirst: false, label: 'signIn' },
  purchase: { ordersAskFirst: false, label: 'courses' },
} as const
