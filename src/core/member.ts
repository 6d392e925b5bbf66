/** The logged-in member's record. A screen that needs a field tests it for empty. */
export interface UserInfo {
  /** As text, also the member's IM user id. */
  id: number
  nickname?: string
  head_img?: string
  /** 0 not given, 1 male, 2 female */
  sex?: number
  sign?: string
  birthday?: string
  height?: string
  mobile?: string
  phonecode?: string
  province_id?: number
  province_name?: string
  city_id?: number
  city_name?: string
  area_id?: number
  area_name?: string
  /** The legal name and the identity card's number; empty until the real-name check has passed. */
  name?: string
  cardid?: string
  type?: number
  tag_arr?: unknown[]
  /** The certifications held. */
  verify_types?: (number | string)[]
  /** 1: takes orders */
  is_sale?: number
  is_open_now?: number
  is_belvaneren?: number
  /** Not 0: the deposit for online consultations, or for those in person, is paid. */
  on_subscribe_price?: number
  off_subscribe_price?: number
  /** Withdrawable earnings, in fen. */
  amount?: number
  /** Quarni coins. */
  currency?: number
  /** The badges shown in a live room. */
  level?: number[]
  /** Points. */
  integral?: number
  wx_openid?: string
  wx_name?: string
  alipay_account?: string
  /** Pictures of the member's own codes: to be added in WeChat, and to be paid through WeChat Pay and Alipay. */
  xcx_qrcode?: string
  weixin_zhifu?: string
  zhifubao_zhifu?: string
  /** Not empty when a payment PIN is set. */
  pay_password?: string
}
