import { updateProfile } from '@/features/account/profile/api'
import { forMembers, refuse } from '@server/frame'
import { placeByIds } from '@server/world/kit/regions'

// The legal name and the mobile number arrive too, but only a certification changes them.
forMembers(updateProfile, ({ head_img, nickname, sign, sex, birthday, height, province_id, city_id, area_id }, member) => {
  if (!nickname.trim()) return refuse('昵称不能为空')
  if (nickname.length > 8) return refuse('昵称不能超过8个字')
  if (sign.length > 30) return refuse('签名不能超过30个字')
  Object.assign(
    member,
    { head_img, nickname, sign, birthday, height, sex: Number(sex) || 0 },
    placeByIds(province_id, city_id, area_id),
  )
})
