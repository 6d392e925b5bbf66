import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { WriteOffPackage } from '@/features/kit/notices/api'

export interface OrderEvaluation {
  /** Stars, 1 to 5. */
  attitude?: Numeric
  ability?: Numeric
  degree?: Numeric
  type?: Numeric
  evaluate?: string[]
}

/** An order as every list delivers it. Money is in fen, and a moment that is no text in Unix seconds. */
export interface OrderRecord {
  id: Numeric
  sn: string
  /** A number in the lists of one kind, a letter in those of all kinds: see `kindOf`. */
  type?: Numeric
  order_status?: Numeric
  state?: Numeric
  refund?: Numeric
  advisory_type?: Numeric
  on_type?: Numeric
  /** Why an unpaid order can't be paid any more. */
  lapsed?: string
  /** How the seller's commission stands. */
  is_issue?: Numeric
  /** What a refund has taken back from the seller, in fen. */
  taken_back?: Numeric
  pay_time?: string
  refund_time?: string

  /** The buyer, the seller, and whichever of them the reader is not. */
  member_id?: Numeric
  to_member_id?: Numeric
  duifangID?: Numeric
  /** The seller's. */
  name?: string
  /** The other party's. */
  nickname?: string
  head_img?: string
  grade?: Numeric
  /** Above 0: the seller keeps an archive on the buyer. */
  archive?: Numeric

  title?: string
  class_name?: string
  tag_arr?: { tag_name: string }[]
  store_name?: string

  /** What was paid. */
  total_price?: Numeric
  /** The order's amount; from a discount zone (`zone_types` not 0) it is `subscribe_price`. */
  total_prices?: Numeric
  subscribe_price?: Numeric
  zone_types?: Numeric
  /** Savings: a coupon, the membership, a first order. */
  bargain_price?: Numeric
  vip_price?: Numeric
  firstorder?: Numeric
  is_project_invite?: Numeric
  is_first_free_txt?: string

  /** Seconds as ordered, seconds left, and a package's time left as text. */
  ready_second?: Numeric
  hour_second?: Numeric
  hour_seconds?: string
  /** How many slots are booked, on which date, and which: "09:00-10:00,10:00-11:00". */
  num?: Numeric
  str_date?: string
  detail?: string
  s_starttime?: Numeric
  /** The end of the booked time, or of an instant order's validity. */
  o_endtime?: Numeric
  /** When it was accepted. */
  sstarttime?: string
  /** Until when it may be accepted. */
  djs?: Numeric
  validity?: string
  medical?: Numeric | boolean
  /** 1: its parties meet in the room. */
  is_case?: Numeric
  /** Its room; 0 until there is one. */
  group_id?: Numeric
  /** 1: it may be rebooked. */
  issssss?: Numeric
  is_self?: Numeric
  /** Of a course: 1 not watched, 2 in progress (`look`), 3 completed. Of other orders, 1 with `is_self` 1: may be evaluated. */
  status?: Numeric
  look?: string
  /** When the access to a course ends. */
  endtime?: string
  /** 0: the seller has written no case record yet. */
  case_record?: Numeric
  appraisal_id?: Numeric
  /** Above 1: the buyer's report of the test `appraisal_id`. */
  qingan_id?: Numeric
  evaluate?: OrderEvaluation | '' | null

  subscribe_id?: Numeric
  /** The counsellor whose privilege was bought: there is no service to open. */
  privilege_of?: Numeric
  package_id?: Numeric
  /** The service or package of a row whose `type` is a letter. */
  pid?: Numeric
  project_id?: Numeric
  project_type?: Numeric
  /** A course's tags. */
  txt?: { name: string }[]
  /** 2: ordered in a live room. */
  is_live?: Numeric
  /** 3: ordered in the mini program. */
  recom_type?: Numeric
}

/** A course that the buyer may watch for a time without paying. */
export type GiftCourse = Pick<OrderRecord, 'head_img' | 'title' | 'nickname' | 'project_id' | 'project_type' | 'sn'> & {
  price: Numeric
}

export type OrderCounts = Record<'count_all' | 'count_subscribe' | 'count_package' | 'count_order' | 'count_disabuse', Numeric>

type Page = { page: number; num: number }
type AllKinds = { data: OrderRecord[]; count: Numeric; countinfo: OrderCounts }
type OneKind = { response_data: { lists: OrderRecord[]; count: Numeric; giveCourse?: GiftCourse[] } }

export const orderLists = {
  buyer: {
    all: main<Page & { keyword?: string }, AllKinds>('/Myorder/myAllOrder'),
    ofKind: main<Page & { type: number }, OneKind>('/Myorder/my_order_list'),
  },
  seller: {
    all: main<Page & { keyword?: string }, AllKinds>('/Saleorder/mySaleAllOrder'),
    ofKind: main<Page & { type: number }, OneKind>('/Saleorder/sale_order_list'),
  },
}

/** The `type` of `deleteOrder`. A link-mic order has none. */
export const DELETE_TYPES = { counselling: 1, package: 3, course: 4 } as const
export const deleteOrder = main<{ type: number; ids: Numeric }>('/Myorder/del_order', { once: 'untilHeard' })
/** `data` is what the buyer is asked before finishing or cancelling. */
export const closingQuestion = main<{ order_id: Numeric }, { data: string }>('/Subscribe/getSuborderOrderfy')
export const finishConsultation = main<{ id: Numeric }>('/Subscribe/closure_order', { once: 'untilHeard' })
export const finishPackage = main<{ order_id: Numeric }>('/Myorder/closure_package_order', { once: 'untilHeard' })
export const cancelOrder = main<{ order_id: Numeric }>('/Subscribe/CancelOrder', { once: 'untilHeard' })

export const Decision = { accept: 1, reject: 2 } as const
export const decideOrder = main<{ order_id: Numeric; status: number }>('/Subscribe/ManualOrder', { once: 'untilHeard' })

export type Scores = Record<'attitude' | 'ability' | 'degree', number>
/** A second one for the same order is a follow-up. `type` is an `EvaluationKind`. */
export const evaluateOrder = main<Scores & { order_id: Numeric; type: number; evaluate: string }>(
  '/Subscribe/subscribeEvaluate',
  { once: 'untilHeard' },
)

export const CaseStatus = { inProgress: 1, finished: 2 } as const

/** With the fields of its order that the contact buttons read. */
export interface OnSiteCaseRecord extends WriteOffPackage, Omit<OrderRecord, 'id'> {
  project_name?: string
  lecturer_name?: string
  status_str?: string
  /** Set when the reader is the case's counsellor. */
  is_lecturer?: Numeric | boolean
}
export const onSiteCaseList = main<{ page: number; num: number }, { data: OnSiteCaseRecord[]; count: Numeric }>(
  '/myorder/caseList',
)

export const caseDetail = main<
  { case_id?: Numeric },
  { data: { title: string; lecturer_name: string; zxtimes: Numeric; sponsor_name: string; status: Numeric } }
>('/myorder/caseDetail')

export const WriteOffState = { waiting: 1, agreed: 2, refused: 3 } as const

export interface WriteOffApplication {
  id: Numeric
  /** The applicant's. */
  head_img?: string
  name?: string
  times: Numeric
  apply_time?: string
  status: Numeric
  /** 1: it is the reader's to decide. */
  is_operable: Numeric
}
export const writeOffApplications = main<PageFields & { case_id?: Numeric }, { data: WriteOffApplication[]; count: Numeric }>(
  '/myorder/caseWriteOffList',
)
