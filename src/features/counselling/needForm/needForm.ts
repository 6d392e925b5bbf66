import { reactive, ref } from 'vue'
import { listOf, quietly, succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import type { Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { handleLogin } from '@/core/messaging'
import { toFen } from '@/core/money'
import { currentMember } from '@/core/session'
import { throttle } from '@/core/taps'
import { useUntilHeard } from '@/core/untilHeard'
import { type Category, serviceClasses } from '@/features/counselling/counsellorSearch/api'
import { type DemandPriceTier, gradeTable } from '@/features/counselling/levels/api'
import { toMember } from '@/features/kit/sending/targets'
import { usePayment } from '@/features/money/payment/hosting'
import { same } from '@/platform/basics'
import { im } from '@/platform/im'
import { usePage } from '@/platform/pages'
import * as api from './api'

const PRESELECTED = 2
const TOLD_AFTER = 600

/** A tier with the hourly price that is picked in it. */
export type Tier = DemandPriceTier & { price?: Numeric }

/** Nobody waits for the messages: a need that reaches no one this way still stands in the demand centre. */
async function relay(referrals: api.ReferralMessage[]) {
  await handleLogin(currentMember())
  for (const referral of referrals)
    void quietly(im.send(im.custom(toMember(referral.member_id), { data: JSON.stringify(referral) })))
}

/** `announce` shows the server's words on a need that is paid and on its way. */
export function useNeedForm(announce: (text?: string) => void) {
  const page = usePage()
  const untilHeard = useUntilHeard()
  const payment = usePayment()
  const form = reactive({
    moodIds: [] as Numeric[],
    topicIds: [] as Numeric[],
    content: '',
    length: api.LENGTHS[1] as Category,
    tier: undefined as Tier | undefined,
    agreed: false,
  })
  const published = ref(false)

  const moods = useLoading(api.moods, ({ data }) => listOf(data))
  const topics = useLoading(
    () => serviceClasses({ pid: 0, type: 2, is_home: 0 }),
    answer => listOf(answer.response_data?.lists),
  )
  const prices = useLoading(
    () => gradeTable({}),
    ({ data, txt }) => {
      const tiers = listOf(data).map((tier): Tier => ({ ...tier, price: listOf(tier.price_list)[0] }))
      form.tier = tiers[PRESELECTED] ?? tiers.at(-1)
      return { tiers, txt }
    },
  )
  for (const part of [topics, prices, moods]) page.onLoad(part.again)

  async function sendOut(sn: Numeric, text?: string) {
    published.value = true
    const answer = await untilHeard(() => api.referrals({ sn }))
    if (!answer || !succeeded(answer)) return
    void relay(listOf(answer.response_data))
    page.later(TOLD_AFTER, () => announce(text))
  }

  function publish() {
    const { agreed, topicIds, content, length, tier: { id = '', type_id = '', price = '' } = {} } = form
    if (!passes([agreed, '请先同意协议'], [topicIds.length, '什么事情影响了你?'], [type_id !== '' && price !== '', '请选择价格']))
      return
    const title = form.moodIds.flatMap(chosen => moods.value?.find(mood => same(mood.id, chosen))?.title ?? [])
    return payment.buy({
      payapi: '/Pay/DemandPayCondition',
      loading: '正在加载',
      order: () =>
        api.publishNeed({
          title,
          content,
          sex: 0,
          class_id: '',
          c_class_id: topicIds,
          price,
          protocol: 1,
          id,
          type_id,
          duration: length.id,
        }),
      toPay: answer => ({ sn: answer.order_id, fen: answer.price == null ? undefined : toFen(answer.price) }),
      paid: ({ sn, answer }) => sendOut(sn, answer.txt),
    })
  }

  return { form, moods, topics, prices, payment, published, publish: throttle(publish) }
}
