import { isMobile } from '@/core/text'
import { type Activity, activityInfo, createActivityOrder } from '@/features/home/banners/api'
import { answer, forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { poster } from '@server/samples/addresses'
import { regionById } from '@server/world/kit/regions'
import { createOrder } from '@server/world/orders/orders'
import { registration, whyNotRegister } from '@server/world/points/registrations'

const ACTIVITIES = new Map<string, Activity>([
  ['1', { title: '催眠高阶研修班', bm_price: 39_800, thumb_lists: poster(2, '催眠高阶研修班', '两天小班研习 · 398 元') }],
  ['2', { title: '正念减压周末营', bm_price: 128_000, thumb_lists: poster(3, '正念减压周末营', '留一个周末，给自己') }],
])
const BEGINNERS: Activity = { title: '初阶班Quarnivox', bm_price: 0 }

answer(activityInfo, ({ id }) => {
  const active_info = ACTIVITIES.get(id)
  return active_info ? { response_data: { active_info } } : refuse('活动不存在或已结束')
})

forMembers(createActivityOrder, (fields, member) => {
  const { active_id, my_name, my_mobile, province_id, city_id, area_id, referrer_name, referrer_number } = fields
  const activity = active_id ? ACTIVITIES.get(active_id) : BEGINNERS
  if (!activity) return refuse('活动不存在或已结束')
  if (!my_name || !isMobile(my_mobile) || !regionById(city_id)) return refuse('报名信息不完整')
  const detail = { active_id, my_name, my_mobile, province_id, city_id, area_id, referrer_name, referrer_number }
  const obstacle = whyNotRegister(member.id, detail)
  if (obstacle) return refuse(obstacle)
  const { sn } = createOrder(registration, member, { title: `报名${activity.title}`, fen: Number(activity.bm_price), detail })
  return { response_data: { lists: sn } }
})

examples({
  '/pages/home/bannerDetail/bannerActive/high_course': { query: { id: 1 }, visitors: true },
  '/pages/home/bannerDetail/bannerActive/courseRegis': { query: { id: 2 }, visitors: true },
  '/pages/home/bannerDetail/bannerActive/submitPay': { query: { id: 1 } },
})
