import { type EvaluationRecord, yellowVipList } from '@/features/assessments/evaluations/api'
import { answer, paged } from '@server/frame'
import { stripRow } from '@server/world/counsellorRows'
import { counsellors, memberOf } from '@server/world/counsellors'
import type { Evaluation } from '@server/world/evaluations'

export const evaluationRow = ({ id, title, summary, picture, timesTaken, price }: Evaluation): EvaluationRecord => ({
  id,
  title,
  info: summary,
  thumb: picture,
  browse: timesTaken,
  price,
})

answer(yellowVipList, (fields, viewer) =>
  paged(
    counsellors().flatMap(counsellor => (counsellor.yellowV ? stripRow(memberOf(counsellor), viewer) : [])),
    fields,
  ),
)
