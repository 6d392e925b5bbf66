/** For whom a purchase is: the buyer, a student or somebody who gets it as a gift; and who has recommended it. */
import { computed, reactive, toRefs } from 'vue'
import type { Check } from '@/core/checks'
import { isMobile } from '@/core/text'
import { same } from '@/platform/basics'
import { CheckoutKind, type CheckoutProps } from './purchase'

export const FOR_ONESELF = 1
export const FOR_ANOTHER = 2

export function useRecipient(props: CheckoutProps) {
  const typed = reactive({
    zixun_222: FOR_ONESELF,
    zixun_333: FOR_ANOTHER,
    tj_name: '',
    tj_phone: '',
    seek_mobile: '',
  })
  const item = computed(() => props.ByConsulting ?? {})

  /** Whom an enrolment can be for, by the names of the options; empty where the sheet doesn't ask. */
  const enrolFor = computed((): Partial<Record<string, number>> => {
    if (props.active_nav !== CheckoutKind.enrolment || !(Number(item.value.is_belv) > 0)) return {}
    if (same(props.tt_tt, 2)) return { 自用: FOR_ONESELF }
    return { 给学员报名: FOR_ANOTHER, ...(same(item.value.quato_id, 7) && { 自用: FOR_ONESELF }) }
  })
  const forStudent = computed(() => '给学员报名' in enrolFor.value && (typed.zixun_333 === FOR_ANOTHER || !enrolFor.value.自用))
  /** Whether it can be a gift: only a coupon that costs something, as everybody claims free ones for themselves. */
  const isGivable = computed(() => props.active_nav === CheckoutKind.coupon && Number(item.value.price) > 0)
  const isGroupGift = computed(() => props.active_nav === CheckoutKind.supervisionGift)
  const isGift = computed(() => isGroupGift.value || (isGivable.value && typed.zixun_222 === FOR_ANOTHER))

  const checks = (): Check[] => [
    [!forStudent.value || typed.tj_name.trim(), '请输入学员姓名'],
    [!forStudent.value || typed.tj_phone.length === 11, '请输入正确的手机号'],
    [!isGift.value || isMobile(typed.seek_mobile), '请输入正确的手机号'],
  ]

  /** The recipient's part of the `CheckoutChoice`. */
  const fields = () => ({
    ...typed,
    zixun_222: isGift.value ? FOR_ANOTHER : FOR_ONESELF,
    zixun_333: forStudent.value ? FOR_ANOTHER : FOR_ONESELF,
  })

  return reactive({ ...toRefs(typed), enrolFor, forStudent, isGivable, isGift, checks, fields })
}
