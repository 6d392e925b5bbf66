import { main, type Numeric, rest } from '@/core/endpoints'

export interface ProfileForm {
  head_img: string
  nickname: string
  name: string
  mobile: string
  sign: string
  /** "1" male, "2" female; empty while it isn't known. */
  sex: string
  birthday: string
  height: string
  province_id: Numeric
  city_id: Numeric
  area_id: Numeric
}
export const updateProfile = rest<ProfileForm>('/user/user/update_user_info')

export interface MemberIdentity {
  head_img?: string
  /** A picture that lies over the avatar. */
  avatar_frame?: string
  nickname?: string
  sign?: string
  /** 1: the yellow-V badge */
  yellow?: Numeric
  /** 1 to 24 */
  grade?: Numeric
  is_sale?: Numeric
  /** A short badge text. */
  ajia?: string
  /** Follows, fans and favourites. */
  attention?: Numeric
  fensi?: Numeric
  collection?: Numeric
  /** The membership. */
  is_vip?: Numeric
  grade_id?: Numeric
  grade_title?: string
  vip_end?: string
  button?: string
  /** Coins, balance and points, ready to show, each with its unit. */
  currency?: Numeric
  currency_txt?: string
  amount?: Numeric
  amount_txt?: string
  integral?: Numeric
  integral_txt?: string
  /** 1: also a member of the sister service */
  is_rozavod?: Numeric
  /** The referrer. */
  tjnickname?: string
  tjname?: string
}

export const memberIdentity = main<{ member_id?: Numeric }, { data: MemberIdentity }>('/AppMember/getMemberIdentity')
