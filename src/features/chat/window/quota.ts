import { computed, reactive, ref } from 'vue'
import type { Numeric } from '@/core/endpoints'

const UNLIMITED = [999, 999_999]
export const FIRST_CONTACT = 20

/** The free messages that are left. Until the server has told, and where it sets no limit, nothing is counted. */
export function useQuota(usedUpText: () => string) {
  const left = ref<number>()
  return reactive({
    usedUp: computed(() => left.value === 0),
    placeholder: computed(() =>
      left.value === undefined ? '请输入新消息' : left.value ? `剩余发送条数${left.value}条` : usedUpText(),
    ),
    set(count: Numeric | undefined) {
      const given = Number(count ?? NaN)
      left.value = Number.isNaN(given) || UNLIMITED.includes(given) ? undefined : Math.max(0, given)
    },
    spend: () => void (left.value &&= left.value - 1),
  })
}
