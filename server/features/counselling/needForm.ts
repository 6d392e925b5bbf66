import * as api from '@/features/counselling/needForm/api'
import { same } from '@/platform/basics'
import { answer, forMembers, refuse } from '@server/frame'
import { concernTitle } from '@server/world/counselling/counsellors'
import { needsPublishedBy, newNeed, publishing, referralsOf, waitingWords } from '@server/world/counselling/needs'
import { feeFor, NEED_TIERS } from '@server/world/counselling/needTiers'
import { createOrder } from '@server/world/orders/orders'

const MOODS = ['焦虑', '难过', '疲惫', '孤独', '烦躁', '委屈', '迷茫', '害怕', '失眠', '愤怒', '内疚', '麻木', '说不清']

answer(api.moods, () => ({ data: MOODS.map((title, index) => ({ id: index + 1, title })) }))

forMembers(api.publishNeed, ({ title, content, c_class_id, price, protocol, id, type_id, duration }, client) => {
  const tier = NEED_TIERS.find(one => same(one.id, id) && same(one.type_id, type_id))
  const topicIds = [...new Set(c_class_id.split(',').map(Number))].filter(concernTitle)
  if (protocol !== '1') return refuse('请先同意协议')
  if (!topicIds.length) return refuse('请选择困扰类型')
  if (!tier?.price_list.includes(Number(price))) return refuse('价格已变化，请重新选择')
  if (!api.LENGTHS.some(length => same(length.id, duration))) return refuse('请选择咨询时长')
  if (content.length > api.MOST_LETTERS) return refuse(`描述不能超过${api.MOST_LETTERS}字`)

  const seconds = Number(duration)
  const detail = newNeed({
    moods: title.split(',').filter(mood => MOODS.includes(mood)),
    topicIds,
    content,
    grade: tier.id,
    seconds,
  })
  const need = createOrder(publishing, client, { title: '发布需求', fen: feeFor(Number(price), seconds), detail })
  return { order_id: need.sn, price: need.fen / 100, txt: waitingWords(need) }
})

forMembers(api.referrals, ({ sn }, client) => {
  const need = needsPublishedBy(client).find(one => one.sn === sn)
  return need ? { response_data: referralsOf(need) } : refuse('需求不存在或尚未支付')
})
