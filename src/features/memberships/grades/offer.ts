/** The member's choice among the grades, and what the chosen one costs them. */
import { computed, reactive, ref, watch } from 'vue'
import { listOf } from '@/core/answers'
import type { Answer, Numeric } from '@/core/endpoints'
import { type Loading, useLoading } from '@/core/loading'
import { same } from '@/platform/basics'
import { usePage } from '@/platform/pages'
import { givenIn } from '@/platform/routes'
import { gradePlans, orderVip, Step, UPGRADE_QUOTED, VIP_PAY, type VipGrade, type VipPlan } from './api'

const ACTIONS: Record<string, string> = { [Step.upgrade]: '升级会员', [Step.renewal]: '会员续费' }

/** An upgrade quote reads as the one plan that there is. */
async function plansOf(grade_id: Numeric): Promise<Answer<{ data: VipPlan[]; upgrade: boolean }>> {
  const answer = await gradePlans({ grade_id })
  if (!same(answer.code, UPGRADE_QUOTED)) return answer
  return { code: 1, upgrade: true, data: [{ id: answer.news?.id, total_price: answer.payprice, pay_price: answer.pay_price }] }
}

/** The first plan runs for a year. Others can be chosen only where their title says for how long. */
const withTerms = (plans: VipPlan[]) =>
  plans.map((plan, index) => ({ title: index ? '' : '一年', ...plan })).filter(({ title }) => title)

export function useGradeOffer<Grade extends VipGrade>(grades: Loading<Grade[]>) {
  const { small_shop_id = 0 } = givenIn(usePage().query)
  const current = ref(0)
  const picked = ref(0)
  const grade = computed(() => grades.value?.[current.value])
  const prices = useLoading(
    () => plansOf(grade.value!.grade_id),
    ({ data, upgrade }) => ({ plans: withTerms(listOf(data)), upgrade }),
  )
  const plan = computed(() => prices.value?.plans[picked.value])
  const action = computed(() => ACTIONS[String(grade.value?.is_up)] ?? '开通会员')

  // It opens at the grade that the member holds.
  watch(
    () => grades.value,
    (now, before) => {
      if (!before) current.value = Math.max(0, now?.findIndex(({ is_up }) => same(is_up, Step.renewal)) ?? 0)
    },
  )
  watch(grade, (now, before) => {
    // The same grade, read again, keeps what was picked.
    if (!same(now?.grade_id, before?.grade_id)) {
      picked.value = 0
      prices.value = undefined
    }
    void prices.again()
  })

  /** What buys the plan that shows at this moment, even if its order goes out later. Inviter and coupon are optional. */
  function purchase(from_user_id?: Numeric) {
    const shown = { id: plan.value?.id, is_up: same(grade.value?.is_up, Step.upgrade) ? 1 : 0 } as const
    return {
      payapi: VIP_PAY,
      order: ({ coupons_id }: { coupons_id?: Numeric } = {}) => orderVip({ ...shown, small_shop_id, from_user_id, coupons_id }),
      toPay: ({ response_data: order }: Awaited<ReturnType<typeof orderVip>>) => ({ sn: order?.sn, fen: order?.price }),
    }
  }

  return reactive({ small_shop_id, current, picked, grade, prices, plan, action, purchase })
}

export type GradeOffer = ReturnType<typeof useGradeOffer<VipGrade>>

/** For `useLoading`: without a grade there is nothing to show. */
export const anyGrades = <Grade>({ data }: { data?: Grade[] }) => (listOf(data).length ? data : undefined)
