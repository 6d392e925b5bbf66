/** Picking three cards: face down from the tarot's spread, or face up from batches of OH cards. */
import { computed, ref, shallowRef } from 'vue'
import { quietly, succeeded } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { signedIn } from '@/core/session'
import { cardsOf, type DrawnCard } from '@/features/assessments/readingOrders/material'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { pages, type ThisPage, usePage } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'
import { dealOhCards, drawTarot } from './api'

export const PICKS = 3
const LOOK_AT_CARDS_MS = 3000

export const orientedTitle = ({ title = '', sequence }: DrawnCard) => title + (same(sequence, 1) ? '（正位）' : '（逆位) ')

function wholeDraw(cards: unknown) {
  const drawn = cardsOf(cards)
  return drawn.length === PICKS && drawn.every(card => card.thumb) ? drawn : undefined
}

/** The cards that a question page was opened with, unless they can't be read. */
export const cardsIn = (page: ThisPage) => wholeDraw(page.handed('info'))

/** A while after the last pick, the question page takes this one's place with the `cards`. */
function usePicks<Picked>(questionPage: Route, cards: (picks: Picked[]) => DrawnCard[] | undefined) {
  const page = usePage()
  const picks = shallowRef<Picked[]>([])
  const goOn = () =>
    pages.replace(questionPage, { appraisal_id: page.query.appraisal_id }, { note: { info: cards(picks.value) } })

  function add(pick: Picked) {
    if (!signedIn() || picks.value.length === PICKS || picks.value.includes(pick)) return false
    picks.value = [...picks.value, pick]
    if (picks.value.length === PICKS) page.later(LOOK_AT_CARDS_MS, () => page.whenOnTop(goOn))
    return true
  }

  return { picks, add }
}

/** The server has drawn already: whichever card is tapped, the next of its three turns over. */
export function useTarotDraw() {
  const page = usePage()
  const { appraisal_id = '' } = page.query
  const drawn = useLoading(
    () => drawTarot({ appraisal_id }),
    ({ data }) => wholeDraw(data),
  )
  page.onLoad(drawn.again)

  const { picks, add } = usePicks<number>('/pages/home/tarot-cards/load', () => drawn.value)
  const revealed = computed(() => drawn.value?.slice(0, picks.value.length) ?? [])
  return { drawn, picks, revealed, selectThis: add }
}

/** `uniqId` tells apart the same card in two batches. */
export type OhCard = DrawnCard & { uniqId: string }

export function useOhDraw() {
  const page = usePage()
  const { appraisal_id = '' } = page.query
  const batch = shallowRef<OhCard[]>([])
  const dealing = ref(false)
  const { picks, add } = usePicks<OhCard>('/pages/home/tarot-cards/O_card_load', picked => picked)
  let latest = 0

  async function deal() {
    const mine = ++latest
    dealing.value = true
    const answer = await quietly(dealOhCards({ appraisal_id }))
    if (mine !== latest) return
    dealing.value = false
    if (!answer) void toast('获取卡牌失败，请重试')
    else if (succeeded(answer))
      batch.value = cardsOf(answer.data).map((card, index) => ({
        ...card,
        uniqId: `oh_card_${appraisal_id}_${index}_${Date.now()}`,
      }))
  }
  if (appraisal_id) page.onLoad(deal)

  const selectThis = (card: OhCard) => add(card) && deal()
  return { batch, dealing, picks, deal, selectThis }
}
