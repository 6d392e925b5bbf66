import { ref, watch } from 'vue'
import { listOf, quietly, succeeded } from '@/core/answers'
import { getTokenStorage } from '@/platform/storage'
import { type BankCardRecord, bankList } from './api'

const changes = ref(0)
export const announceCardsChanged = () => void changes.value++

/** The member's cards; undefined until they are known. They are asked for anew only after a change or another login. */
export function useSavedCards() {
  const cards = ref<BankCardRecord[]>()
  watch(
    [getTokenStorage, changes],
    async (_now, _before, onOutdated) => {
      let outdated = false
      onOutdated(() => (outdated = true))
      cards.value = undefined
      const answer = await quietly(bankList({}))
      if (!outdated && answer && succeeded(answer, { loggedOut() {} })) cards.value = listOf(answer.data)
    },
    { immediate: true },
  )
  return cards
}
