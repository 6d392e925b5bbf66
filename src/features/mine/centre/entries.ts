import type { Component } from 'vue'
import { SOLD_ORDERS } from '@/features/kit/routes/openers'
import { PERSONAL_SHOP } from '@/features/stores/personalShop/personalShop'
import IconBill from '~icons/mingcute/bill-fill'
import IconBook from '~icons/mingcute/book-5-fill'
import IconBuilding from '~icons/mingcute/building-2-fill'
import IconCalendar from '~icons/mingcute/calendar-2-fill'
import IconCertificate from '~icons/mingcute/certificate-fill'
import IconChartBar from '~icons/mingcute/chart-bar-fill'
import IconChat from '~icons/mingcute/chat-2-fill'
import IconCoin from '~icons/mingcute/coin-2-fill'
import IconCoupon from '~icons/mingcute/coupon-fill'
import IconDocument from '~icons/mingcute/document-2-fill'
import IconDownload from '~icons/mingcute/download-2-fill'
import IconFileNew from '~icons/mingcute/file-new-fill'
import IconFlag from '~icons/mingcute/flag-3-fill'
import IconFolder from '~icons/mingcute/folder-2-fill'
import IconGift from '~icons/mingcute/gift-fill'
import IconGroup from '~icons/mingcute/group-3-fill'
import IconHeart from '~icons/mingcute/heart-fill'
import IconHeartbeat from '~icons/mingcute/heartbeat-fill'
import IconHome from '~icons/mingcute/home-4-fill'
import IconHorn from '~icons/mingcute/horn-fill'
import IconInbox from '~icons/mingcute/inbox-fill'
import IconLink from '~icons/mingcute/link-2-fill'
import IconLive from '~icons/mingcute/live-fill'
import IconMapPin from '~icons/mingcute/map-pin-fill'
import IconNotebook from '~icons/mingcute/notebook-fill'
import IconPencil from '~icons/mingcute/pencil-3-fill'
import IconPic from '~icons/mingcute/pic-fill'
import IconQrcode from '~icons/mingcute/qrcode-fill'
import IconQuestion from '~icons/mingcute/question-fill'
import IconSafetyCertificate from '~icons/mingcute/safety-certificate-fill'
import IconSchedule from '~icons/mingcute/schedule-fill'
import IconScan from '~icons/mingcute/scan-fill'
import IconSettings from '~icons/mingcute/settings-2-fill'
import IconShare from '~icons/mingcute/share-2-fill'
import IconShop from '~icons/mingcute/shop-fill'
import IconShoppingBag from '~icons/mingcute/shopping-bag-2-fill'
import IconSparkles from '~icons/mingcute/sparkles-fill'
import IconRocket from '~icons/mingcute/rocket-fill'
import IconStore from '~icons/mingcute/store-2-fill'
import IconSun from '~icons/mingcute/sun-fill'
import IconTask from '~icons/mingcute/task-2-fill'
import IconTicket from '~icons/mingcute/ticket-fill'
import IconVideo from '~icons/mingcute/video-fill'
import IconVip from '~icons/mingcute/vip-2-fill'
import IconWallet from '~icons/mingcute/wallet-3-fill'
import IconWechat from '~icons/mingcute/wechat-fill'
import type { Route } from '@/platform/pageTable'

export const WALLET = '/pages/min/my/myWallet'
export const POINTS_MALL = '/pages/PointsMall/point'
export const CONSULT_SETTINGS = '/pages/min/q-k/q-k'
export const QR_UPLOAD = '/pages/min/yisuse/shangchuan'

/** What is known of the member, as far as entries depend on it. */
export type Standing = Record<
  'seller' | 'storeOwner' | 'belvaneMember' | 'giftsWaiting' | 'couponsExpiring' | 'ordersToTake',
  boolean
>

export interface Entry {
  text: string
  image: Component
  page: Route
  query?: object
  /** Shown only while this holds. */
  only?: keyof Standing
  /** Marked while this holds. */
  dot?: keyof Standing
}

const manual = (title: string, type: number): Entry => ({
  text: title,
  image: IconNotebook,
  page: '/pages/min/userDetail/userNotebook',
  query: { type, title },
})

export const MyServices: Entry[] = [
  { text: '创作中心', image: IconPencil, page: '/pages/CreatorCenter/CreatorCenter' },
  { text: '我的订单', image: IconBill, page: '/pages/min/order/index' },
  { text: '活动管理', image: IconCalendar, page: '/pages/vote/my/Activity-management/Activity-management' },
  { text: '我的认证', image: IconSafetyCertificate, page: '/pages/min/authentication/my_authentication' },
  { text: '我的课程', image: IconBook, page: '/pages/min/wo-ke/wo-ke' },
  { text: '我的推广', image: IconHorn, page: '/pages/min/invited' },
  { text: '提交作业', image: IconTask, page: '/pages/min/writeWork/zuoyejilu' },
  { text: '资料库', image: IconFolder, page: '/pages/min/poster/database/database' },
  { text: '权益服务', image: IconVip, page: '/pages/min/qy/index/index' },
  manual('发布者手册', 15),
  { text: '礼物赠送', image: IconGift, page: '/pages/min/wo-gift/wo-gift', dot: 'giftsWaiting' },
  { text: '我的拼团', image: IconGroup, page: '/pages/min/poster/lex' },
  { text: '直播门票', image: IconTicket, page: '/pages/min/chenh/chenh' },
  { text: 'Miravel中心', image: IconSparkles, page: '/pages/home/miravelMember/miravelMemberList' },
  { text: '先锋队', image: IconFlag, page: '/pages/min/generalization/generalization', query: { istype: 3 }, only: 'seller' },
  { text: '我的社群', image: IconChat, page: '/TUIKit/TUI-Conversation/search/search' },
  { text: '提交工单', image: IconFileNew, page: '/pages/min/userDetail/submitWorder' },
]

export const MyAssets: Entry[] = [
  { text: '个人主页', image: IconHome, page: '/pages/new_counsel/consult/consult_details' },
  { text: '证书列表', image: IconCertificate, page: '/pages/min/writeWork/certificatelist' },
  { text: '我的钱包', image: IconWallet, page: WALLET },
  { text: '充值', image: IconCoin, page: '/pages/min/my/toRecharge' },
  { text: '券包', image: IconCoupon, page: '/pages/min/roll_package/index', dot: 'couponsExpiring' },
  { text: 'Davoder商城', image: IconShoppingBag, page: POINTS_MALL },
  { text: 'Quarni商城', image: IconStore, page: PERSONAL_SHOP },
  { text: '兑换代金券', image: IconScan, page: '/pages/Scan/claim' },
  { text: '开具发票', image: IconDocument, page: '/pages/min/invoice/invoice' },
  manual('用户手册', 3),
]

export const MyQt: Entry[] = [
  { text: '咨询设置', image: IconSettings, page: CONSULT_SETTINGS },
  { text: '开通分销', image: IconShare, page: '/pages/min/retail/retail' },
  { text: '我要开店', image: IconShop, page: '/pages/min/open-shop/open-shop' },
  { text: '我的海报', image: IconPic, page: '/pages/min/poster/index/index' },
  { text: '我要挂靠', image: IconLink, page: '/pages/min/Store-management/affiliatedtheheadquarters' },
  { text: '门店管理', image: IconBuilding, page: '/pages/min/studio/listengroupmerging', only: 'storeOwner' },
  { text: '接单中心', image: IconInbox, page: '/pages/min/Order_center/Order_center', only: 'seller', dot: 'ordersToTake' },
  { text: '课程推广', image: IconRocket, page: '/pages/Advertisingplacement/Advertisingplacement' },
  manual('咨询师手册', 14),
  { text: '解惑订单', image: IconQuestion, page: '/pages/Interviewer/index' },
  { text: '销售订单', image: IconChartBar, page: SOLD_ORDERS },
  { text: '课程表', image: IconSchedule, page: '/pages/min/release/selectCounselTime' },
]

export const MyQxs: Entry[] = [
  { text: '上传二维码', image: IconQrcode, page: QR_UPLOAD },
  { text: '地面课管理', image: IconMapPin, page: '/pages/min/Organizer/index/index' },
  { text: 'Belvane亲属', image: IconHeart, page: '/pages/min/Belv_style_relatives/index', only: 'belvaneMember' },
  { text: '晨会列表', image: IconSun, page: '/pages/min/chenh/listche' },
]

export const developerEntries: Entry[] = [
  { text: '下载页', image: IconDownload, page: '/pages/appDownload/index' },
  { text: '脑波图', image: IconHeartbeat, page: '/website/BrainWave/BrainWave' },
  { text: '二维码', image: IconQrcode, page: '/pages/min/uniqrcode/index' },
  { text: 'wx登录', image: IconWechat, page: '/pages/login/login' },
  { text: '直播1', image: IconLive, page: '/pages/live_broadcast/list/list' },
  { text: '直播2', image: IconVideo, page: '/pages/live_broadcast/main/main' },
]
