/** How a store's owner sees each kind of order: its summary, and the lines under it. */
import type { Numeric } from '@/core/endpoints'
import { projectType, roomDigits } from '@/core/text'
import { withHours } from '@/core/time'
import { AdvisoryType } from '@/features/orders/records/codes'
import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'
import { type StoreOrder, StoreOrderType } from './api'

type Text = string | undefined
type Line = [label: string, value: Text]

interface Kind {
  page: Route
  /** The `StoreOrderType` of the list in which an open order is read again. */
  type?: number
  picture: (order: StoreOrder) => Text
  /** Over the picture's upper and lower edge. */
  marks?: (order: StoreOrder) => [top: Text, bottom?: Text]
  title: (order: StoreOrder) => Text
  fen: (order: StoreOrder) => Numeric | undefined
  text?: (order: StoreOrder) => Text
  /** The word for a finished order on its own page, where the lists use another one. */
  finished?: string
  groups: (order: StoreOrder) => Line[][]
}

const STATES: Record<string, string> = { 1: '未支付 未完成', 2: '已支付 未完成', 3: '已支付 已完成', 4: '已退款' }
export const stateOf = ({ order_status }: StoreOrder) => STATES[String(order_status)] ?? ''

const ADVISORY: Record<string, string> = { 1: '即刻咨询', 2: '预约咨询' }

const placed = (order: StoreOrder, created = '下单时间：'): Line[] => [
  ['订单编号：', order.sn],
  [created, order.created_time],
  ['付款时间：', order.pay_time || '暂未付款'],
]
const consulted = (at: Text, { time_num }: StoreOrder, duration: Text): Line[] => [
  ['咨询时间：', at || '暂未咨询'],
  ['订单时长：', `${time_num || '无'}分钟`],
  ['咨询时长：', duration || '暂无时长'],
]
const buyer = ({ mai_member_name }: StoreOrder): Line => ['下单用户：', mai_member_name]

const ofService = {
  picture: order => order.subscribe_thumb,
  title: order => order.subscribe_title,
  fen: order => order.total_price,
  text: order => order.subscribe_description,
  finished: '已使用',
} satisfies Partial<Kind>
const heldFor = ({ ready_second }: StoreOrder) => (Number(ready_second) ? withHours(Number(ready_second)) : '')

const kinds = {
  online: {
    ...ofService,
    page: '/pages/min/order-management/item/xszx-item',
    type: StoreOrderType.online,
    marks: order => [order.class_name, ADVISORY[String(order.subscribe_type ?? order.advisory_type)]],
    groups: order => [
      placed(order),
      [
        ...consulted(order.s_starttime, order, heldFor(order)),
        ...(same(order.subscribe_type, AdvisoryType.booked) ? [[' 咨询时间：', order.s_starttime || '暂未咨询'] as Line] : []),
      ],
      [buyer(order)],
    ],
  },
  inStore: {
    ...ofService,
    page: '/pages/min/order-management/item/ddzx-item',
    type: StoreOrderType.inStore,
    marks: order => [order.class_name, '到店咨询'],
    groups: order => [
      placed(order),
      consulted(order.s_starttime, order, heldFor(order)),
      [['门店名称：', order.store_name], buyer(order)],
    ],
  },
  course: {
    page: '/pages/min/order-management/item/kc-item',
    picture: order => order.cover_thumb,
    marks: order => [projectType(order.project_type)],
    title: order => order.project_title,
    fen: order => order.y_total_price,
    text: order => order.project_content,
    finished: '已使用',
    groups: order => [placed(order), [buyer(order)]],
  },
  live: {
    page: '/pages/min/order-management/item/zbdd-item',
    picture: order => order.live_thumb,
    marks: order => [`房号:${roomDigits(order.live_sn)}`],
    title: order => order.live_title,
    fen: order => order.live_price,
    text: order => order.member_t_content,
    groups: order => [
      placed({ ...order, pay_time: order.updated_time }),
      [
        ['咨询时间：', order.create_time || '暂未咨询'],
        ['直播时长 ：', order.live_start_time || '暂未直播'],
      ],
      // The order of a live may name its buyer as `member_name`.
      [buyer({ ...order, mai_member_name: order.mai_member_name ?? order.member_name })],
    ],
  },
  /** An order of a listening group shows the counsellor's face as its picture. */
  group: {
    page: '/pages/min/studio/order/item',
    picture: order => order.member_head_img,
    title: order => order.subscribe_title || '暂无',
    fen: order => order.total_price,
    groups: order => [
      placed(order, '创建时间：'),
      consulted(order.detail, order, String(order.hour ?? '') && withHours(Number(order.hour))),
    ],
  },
} satisfies Record<string, Kind>
export type StoreOrderKind = keyof typeof kinds
export const KINDS: Record<StoreOrderKind, Kind> = kinds

export const openStoreOrder = (kind: StoreOrderKind, order: StoreOrder) =>
  pages.open(KINDS[kind].page, {}, { note: { item: order } })
