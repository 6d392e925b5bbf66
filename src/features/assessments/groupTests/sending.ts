import { succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { oneAtATime } from '@/core/taps'
import type { EvaluationRecord } from '@/features/assessments/evaluations/api'
import { Came, DETAIL } from '@/features/assessments/evaluations/evaluation'
import { INVITATION, readersNote } from '@/features/assessments/evaluations/invitation'
import { ShareKind, writeCard } from '@/features/kit/sending/cards'
import { useCardToChat } from '@/features/kit/sending/cardToChat'
import { toGroup, toMember } from '@/features/kit/sending/targets'
import { withLoading } from '@/platform/feedback'
import type { Target } from '@/platform/im'
import { usePage } from '@/platform/pages'
import { givenIn, routeText } from '@/platform/routes'
import { shareInGroup } from './api'

type TestCard = Pick<EvaluationRecord, 'title' | 'thumb'> & { type: number; pageUrl: string }

/** For a page that sends one test card, and then goes back to the chat. */
export function useTestCards() {
  const { send, isSent } = useCardToChat()
  return {
    isSent,
    send: (to: Target, description: string, { pageUrl, type, thumb = '', title = '' }: TestCard) =>
      send(to, writeCard('share', description, { pageUrl, type, imageUrl: thumb, title })),
  }
}

/** Invites to a test, in the chat that the page's address names. */
export function useTestSending() {
  const { member_id: chat = '', grType, from_member_id } = givenIn(usePage<'/pages/NewEvaluation/tab-it/tab-it'>().query)
  const cards = useTestCards()
  /** The ids of the shares, by test: a card that is tried again belongs to the same share. */
  const shares = new Map<Numeric, Numeric | undefined>()

  return oneAtATime(async (test: EvaluationRecord) => {
    const { id } = test
    if (cards.isSent()) return
    if (grType === 'GROUP' && !shares.has(id)) {
      const answer = await withLoading('', shareInGroup({ appraisal_id: id, group_id: chat }))
      if (!succeeded(answer)) return
      shares.set(id, answer.chat_appraisal_id)
    }
    const origin = { cepin: Came.fromChat, chat_appraisal_id: shares.get(id) }
    const pageUrl = routeText(DETAIL, { id, from_member_id, ...origin })
    await cards.send(grType === 'GROUP' ? toGroup(chat) : toMember(chat), `${INVITATION}，${readersNote(origin)}`, {
      ...test,
      type: ShareKind.invitation,
      pageUrl,
    })
  })
}
