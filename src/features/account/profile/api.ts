import { type Numeric, rest } from '@/core/endpoints'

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
