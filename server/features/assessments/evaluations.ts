import { type EvaluationRecord, yellowVipList } from '@/features/assessments/evaluations/api'
import { answer, paged } from '@server/frame'
import { counsellors } from '@server/world/counsellors'
import type { Evaluation } from '@server/world/evaluations'

export const evaluationRow = ({ id, title, summary, picture, timesTaken, price }: Evaluation): EvaluationRecord => ({
  id,
  title,
  info: summary,
  thumb: picture,
  browse: timesTaken,
  price,
})

answer(yellowVipList, fields =>
  paged(
    counsellors().flatMap(({ id, yellowV }) => (yellowV ? [{ id }] : [])),
    fields,
  ),
)
