import { main, type Numeric } from '@/core/endpoints'

/** What the detail and the preview say of a test. Amounts are in fen. */
export interface TestOffer {
  title?: string
  /** Its square cover. */
  thumb?: string
  detail_banner?: string
  /** 2: it costs. */
  is_charge?: Numeric
  price?: Numeric
  original_price?: Numeric
  /** 0: the member hasn't paid. */
  is_pay?: Numeric
}

export interface EvaluationDetail extends TestOffer {
  id: Numeric
  /** Above 0: a test built on a scale, which `content` describes in markup. */
  gauge_id?: Numeric
  content?: string
  /** "1": bought before it is answered. */
  buy_type?: Numeric
  /** Its questions, and how many have taken it. */
  count?: Numeric
  browse?: Numeric
  /** Pictures; the server sends 0 for none. */
  theory?: string[]
  iscoupons?: Numeric
  is_coupon?: Numeric
}

export interface Guest {
  head_img?: string
  nickname?: string
  created_time?: string
  is_login?: Numeric
}

export interface EvaluationPreview extends TestOffer {
  /** 1: the report is unlocked. */
  is_active?: Numeric
  /** Above 0: invitations can unlock it, until `share_end` (Unix seconds). */
  share_num?: Numeric
  share_end?: Numeric
  /** How often the invitation was looked at, and how many of its guests registered and signed in. */
  count?: Numeric
  register_num?: Numeric
  login_num?: Numeric
  /** The headline of the invitation box; its body and the note above the buttons, in markup. */
  txt1?: string
  txt2?: string
  txt3?: string
  share_log?: Guest[]
}

export const evaluationDetail = main<
  { id: Numeric; cepin: number; istype: Numeric; sn: string },
  { response_data: EvaluationDetail }
>('/Evaluation/appraisal_info')

export const evaluationPreview = main<{ appraisal_id: Numeric; istype: Numeric }, { response_data: EvaluationPreview }>(
  '/Evaluation/preview',
)

/** The invitation of `member_id` has been looked at. */
export const logInvitationView = main<{ appraisal_id: Numeric; member_id: Numeric }>('/Evaluation/save_point_log')

/** `coupon_id` 0: none fits. `coupon_price` is in CNY; `total_price` is what is left to pay. */
export const autoSelectCoupon = main<
  { appraisal_id: Numeric; type: number },
  { data: { coupon_id: Numeric; coupon_price: Numeric; total_price: Numeric } }
>('/Coupons/auto_select_coupon')

export interface AppraisalOrder {
  appraisal_id: Numeric
  istype?: Numeric
  /** Who invited the buyer. */
  from_id?: Numeric
  coupon_id?: Numeric
  /** Of a reading: its price tier, the buyer's question, and its material as JSON text. */
  stair?: Numeric
  connect?: string
  tarot?: string
}

/** `price` is what is to be paid, in fen. */
export interface PlacedOrder {
  response_data: { sn: string; price?: Numeric }
}

/** The `code` with which an order is accepted. */
export const PLACED = 200

export const createAppraisalOrder = main<AppraisalOrder, PlacedOrder>('/Evaluation/creatAppraisalOrder')
export const PAY_APPRAISAL = '/Evaluation/payAppraisalOrder'
