/**
 * The screens that several areas open. Each opener takes what its screen reads, and gives the screen's codes a name. A
 * screen that one area alone opens has its opener there.
 */
import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'

/** How a screen opens. `pages.replace` puts it in the place of the page that opens it. */
type Go = typeof pages.open

/** Agreements, rules and notes: the title of the page, and the number of the set on the server. */
export const documents = {
  terms: { title: '用户协议', open_type: 1 },
  registrationTerms: { title: '注册条款', open_type: 1 },
  privacy: { title: '隐私政策', open_type: 2 },
  membership: { title: '会员服务协议', open_type: 64 },
  lives: { title: '服务协议', open_type: 62 },
  liveRules: { title: '直播规范', open_type: 68 },
  invoices: { title: '开票说明', open_type: 82 },
  groups: { title: '群组服务协议', open_type: 83 },
  publishingNeeds: { title: '需求发布协议', open_type: 84 },
  services: { title: '服务协议', open_type: 85 },
  privileges: { title: '服务协议', open_type: 86 },
  commission: { title: '佣金协议', open_type: 87 },
  takingOrders: { title: '接单说明', open_type: 88 },
  tests: { title: '测评须知', open_type: 89 },
  practicalCertificate: { title: '证书说明', open_type: 90 },
  claimingNeeds: { title: '接单规则', open_type: 92 },
  depositLedger: { title: '收益押金规则说明', open_type: 94 },
  commissionLedger: { title: '业绩提成规则说明', open_type: 95 },
  coupons: { title: '代金券协议', open_type: 96 },
  groupBuys: { title: '服务协议', open_type: 97 },
  rebooking: { title: '改签协议', open_type: 99 },
  recharge: { title: '充值须知', open_type: 101 },
  bankCards: { title: '服务协议', open_type: 101 },
  earningsDeposit: { title: '收益押金规则', open_type: 102 },
  counselling: { title: '咨询指南', open_type: 103 },
}
export type DocumentName = keyof typeof documents
export const openDocument = (name: DocumentName, o?: Parameters<Go>[2]) =>
  pages.open('/pages/min/userDetail/userNotebookDetail', documents[name], o)

const orderViews = {
  orders: {},
  /** The view after a purchase, with the on-site cases beside the orders. */
  bought: { order_info: 9 },
  boughtFromCart: { order_info: 16 },
  onSiteCases: { hexiao: 1 },
}
export const MY_ORDERS = '/pages/min/order/index'
/** The orders that the member has bought. */
export const openMyOrders = (view: keyof typeof orderViews = 'orders', go: Go = pages.open) => go(MY_ORDERS, orderViews[view])

export const SOLD_ORDERS = '/pages/min/order/saleOrder'
/** The orders that the member has sold, or taken from the pool. */
export const openSoldOrders = () => pages.open(SOLD_ORDERS)

export const MEMBERSHIP = '/pages/vipinfo/index/index'
/** Where a membership is bought. */
export const openMembership = () => pages.open(MEMBERSHIP)

/** Where coins are bought. */
export const openRecharge = (go: Go = pages.open) => go('/pages/min/my/toRecharge')

export const ARTICLE = '/pages/home/article/article-item-new'
export const isPost = (article: { new?: Numeric }) => same(article.new, 1)
/** An article, or a post: `new` tells which. */
export function openArticle(article: { id?: Numeric; new?: Numeric }) {
  if (Number(article.id)) pages.open(isPost(article) ? '/pages/home/article/article-item' : ARTICLE, { ids: article.id })
}

const complaints = { article: 1, liveProduct: 2, course: 3, liveShow: 4, case: 11, chat: 12 }
/** The form in which a member reports something; `member_id` is whose it is. */
export const openComplaint = (about: keyof typeof complaints, id: Numeric | undefined, member_id?: Numeric) =>
  pages.open('/pages/min/yisuse/jubao', { type: complaints[about], id, member_id })
