import { type EvaluationRecord, yellowVipList } from '@/features/evaluations/api'
import { answer, paged } from '../frame'
import { counsellors } from '../world/counsellors'
import type { Evaluation } from '../world/evaluations'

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
