import { live, main, type Numeric } from '@/core/endpoints'
import type { Category } from '@/features/counselling/counsellorSearch/api'

export const moods = main<void, { data: Category[] }>('/Subscribe/subscribeMood')

/** Each `id` is the length in seconds. */
export const LENGTHS = [
  { id: 1500, title: '25分钟' },
  ...[1, 2, 3, 4, 5, 6].map(hours => ({ id: hours * 3600, title: `${hours}小时` })),
]
export const MOST_LETTERS = 800

interface NeedToPublish {
  /** The names of the moods. */
  title: string[]
  content: string
  sex: 0
  class_id: ''
  /** The topics. */
  c_class_id: Numeric[]
  /** CNY for an hour. */
  price: Numeric
  protocol: 1
  /** The ids of the chosen tier. */
  id: Numeric
  type_id: Numeric
  duration: Numeric
}

/** The answer's `price` is what to pay, in CNY; `txt` is told once it is paid. */
export const publishNeed = live<NeedToPublish, { order_id: Numeric; price: Numeric; txt: string }>(
  '/Demand/DemandManagement/DemandAdd',
)

/** Offers a need to one counsellor. It travels from the client's app as the server gave it. */
export interface ReferralMessage {
  RecommendedIM: 2
  /** The counsellor. */
  member_id: Numeric
  id: Numeric
  gradetype: Numeric
  title: string
  content: string
  /** Fen. */
  order_price: Numeric
  head_img: string
}

export const referrals = live<{ sn: Numeric }, { response_data: ReferralMessage[] }>(
  '/Demand/DemandManagement/GetReferralCounselor',
)
