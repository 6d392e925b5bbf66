import { formatPrice } from '@/core/money'
import * as api from '@/features/assessments/centre/api'
import { evaluationList, type EvaluationRecord, yellowVipList } from '@/features/assessments/evaluations/api'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { answer, paged } from '@server/frame'
import { examples } from '@server/routeList'
import { banner } from '@server/samples/addresses'
import { classTitle, type Evaluation, EVALUATION_CLASSES, evaluations } from '@server/world/assessments/evaluations'
import { stripRow } from '@server/world/counselling/counsellorRows'
import { counsellors, memberOf } from '@server/world/counselling/counsellors'

const ACTIVITY = '/pages/NewEvaluation/activity-it/activity-it'
const CLASS_BROWSER = '/pages/NewEvaluation/New_other/allClass_new'
const CLASS_PAGE = '/pages/NewEvaluation/tab-it/tab-it'
const ON_HOME_TAB = 3

examples({
  '/pages/NewEvaluation/index': { visitors: true },
  '/pages/NewEvaluation/Tarotconsultant': { visitors: true },
  '/pages/seachGo/index': { visitors: true },
  [ACTIVITY]: { query: { istype: 2 }, visitors: true },
  [CLASS_BROWSER]: { visitors: true },
  [CLASS_PAGE]: { query: { ids: 2, index: 1 }, visitors: true },
})

export const chargeOf = ({ price }: Evaluation) => (price ? 2 : 1)

export const evaluationRow = (test: Evaluation): EvaluationRecord => ({
  id: test.id,
  title: test.title,
  info: test.summary,
  thumb: test.picture,
  browse: test.timesTaken,
  price: test.price,
  price_txt: test.price ? `活动价${formatPrice(test.price)}元` : '免费测',
  is_charge: chargeOf(test),
  class_id: test.classId,
  class_name: classTitle(test.classId),
})

answer(api.classList, () => ({
  response_data: EVALUATION_CLASSES,
  txt1: '花几分钟，听听自己心里的声音',
  txt2: 'Quarnivox测评中心',
}))

answer(evaluationList, ({ page, limit, num, keyword, keywords, classid, istype, tuijian }) => {
  const word = (keyword || keywords).trim()
  const found = evaluations().filter(
    test =>
      (!Number(classid) || same(test.classId, classid)) &&
      (test.recommended || !(tuijian || istype)) &&
      `${test.title} ${test.summary} ${classTitle(test.classId)}`.includes(word),
  )
  const { count, data } = paged(found, { page, limit: tuijian ? String(ON_HOME_TAB) : limit || num })
  const activity = istype && { title: '认识自己月', thumb: banner(5) }
  return { ...activity, response_data: { count, lists: data.map(evaluationRow) } }
})

answer(api.popularKeywords, () => ({
  response_data: ['焦虑', '睡眠', '性格', '依恋', '职场'].map(keyword => ({ keyword })),
}))

answer(api.evaluationAds, () => ({
  data: [
    { img: banner(5, '认识自己月', '六个小测评，六次和自己的对话'), url: routeText(ACTIVITY, { istype: 2 }) },
    { img: banner(2, '性格里藏着什么', '从一个测评开始了解自己'), url: routeText(CLASS_PAGE, { ids: 2, index: 1 }) },
    { img: banner(9, '全部测评分类', '健康、情感、职场，慢慢挑'), url: CLASS_BROWSER },
  ],
}))

answer(yellowVipList, (fields, viewer) =>
  paged(
    counsellors().flatMap(counsellor => (counsellor.yellowV ? stripRow(memberOf(counsellor), viewer) : [])),
    fields,
  ),
)
