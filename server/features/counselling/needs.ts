import { inCny, toFen } from '@/core/money'
import { formatSeconds } from '@/core/time'
import { claimNeed, needsInService } from '@/features/counselling/demandCentre/api'
import * as api from '@/features/counselling/needs/api'
import { DemandAction, DemandListType, DemandState } from '@/features/counselling/needs/api'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse, type Refusal } from '@server/frame'
import { examples } from '@server/routeList'
import { isShown, refusalTo } from '@server/world/account/blocks'
import { type Member, memberById } from '@server/world/account/members'
import { tellParty } from '@server/world/chat/notices'
import { CHANGED } from '@server/world/counselling/consultationSteps'
import { concernTitle, counsellorById, refreshHalls } from '@server/world/counselling/counsellors'
import {
  endNeed,
  isGradedFor,
  isInService,
  isOverdue,
  isWaiting,
  matchingEnd,
  needById,
  needOf,
  type NeedOrder,
  needs,
  needsClaimedBy,
  needsPublishedBy,
  otherPartyOf,
  ownNeed,
  partBack,
  TASK_CENTRE,
  thankMoneyOf,
  waitingWords,
} from '@server/world/counselling/needs'
import { isAmount } from '@server/world/money/amounts'
import { hasCaseRecord } from '@server/world/orders/caseRecords'
import { changed, createOrder, join, nobody, type OrderKind, refund } from '@server/world/orders/orders'
import { evaluationOf, momentText } from '@server/world/orders/rows'
import { daysAgo } from '@server/world/state'
import { SeededNeed } from './needSeeds'

const GONE = '需求不存在或已结束'
const CLAIMED = { msg: '领取成功，请尽快联系来访者。' }
/** The form's field takes four digits, in CNY. */
const MOST_RAISED_FEN = 999_900
const COUNSELLORS_ONLY = refuse('认证咨询师才能查看和领取需求')

function rowOf(need: NeedOrder): api.DemandRecord {
  const { state, counsellorId, moods, topicIds, content, grade, seconds, secondsLeft, claimedAt } = need.detail
  const [client, counsellor] = [memberById(need.member)!, memberById(counsellorId)]
  return {
    id: need.id,
    sn: need.sn,
    status: state,
    member_id: client.id,
    seek_id: counsellorId,
    title: moods.join('、'),
    content,
    classnames: topicIds.map(concernTitle),
    price: need.fen / 100,
    thank_price: thankMoneyOf(need) / 100,
    fenzhong: seconds / 60,
    duration: seconds,
    hour_second: secondsLeft,
    gradetype: grade,
    pay_time: momentText(need.paidAt),
    created_time: momentText(need.refundedAt ?? need.paidAt),
    seektime: momentText(claimedAt),
    overtype: Number(isOverdue(need)),
    overtime: matchingEnd(need),
    txt: isWaiting(need) && !isOverdue(need) ? waitingWords(need) : '',
    case_record: Number(hasCaseRecord(need)),
    head_img_fabu: client.head_img,
    nickname_fabu: client.nickname,
    head_img_qingting: counsellor?.head_img ?? '',
    nickname_qingting: counsellor?.nickname ?? '',
    evaluate: evaluationOf(need),
  }
}

/** None for a member who may not read the list. */
const LISTS: Record<string, (member: Member) => NeedOrder[] | undefined> = {
  // Thank money, or matching anew, moves a need up.
  [DemandListType.open](member) {
    const counsellor = counsellorById(member.id)
    return (
      counsellor &&
      needs()
        .filter(need => isWaiting(need) && isShown(need.member) && isGradedFor(counsellor, need))
        .sort((a, b) => b.detail.matchingSince - a.detail.matchingSince)
    )
  },
  [DemandListType.published]: needsPublishedBy,
  [DemandListType.claimed]: needsClaimedBy,
}

forMembers(api.needList, ({ type, status, page, num, limit, keyword }, member) => {
  const listed = LISTS[Number(type)]?.(member)
  if (!listed) return COUNSELLORS_ONLY
  const rows = listed
    .map(rowOf)
    .filter(
      row =>
        (!Number(status) || same(row.status, status)) && [row.title, row.content, row.sn].some(text => text.includes(keyword)),
    )
  return paged(rows, { page, limit: num || limit })
})

forMembers(needsInService, (_, member) => {
  const count = needsClaimedBy(member).filter(isInService).length
  return { count, msg: count ? `您还有${count}个需求正在服务中，是否继续接单？` : '' }
})

forMembers(claimNeed, ({ id }, counsellor) => {
  const graded = counsellorById(counsellor.id)
  if (!graded) return COUNSELLORS_ONLY
  const need = needById(id)
  if (!need || need.status === 'refunded') return refuse(GONE)
  if (need.member === counsellor.id) return refuse('不能领取自己发布的需求')
  // Who asks again has not heard the first answer.
  if (need.detail.counsellorId === counsellor.id) return isInService(need) ? CLAIMED : refuse(GONE)
  if (!isWaiting(need)) return refuse('该需求已被其他咨询师领取')
  if (!isGradedFor(graded, need)) return refuse('您的等级还不能领取该需求')
  const refusal = refusalTo(counsellor.id, need.member)
  if (refusal) return refusal
  Object.assign(need.detail, { state: DemandState.inService, counsellorId: counsellor.id, claimedAt: daysAgo(0) })
  changed(need, { buyer: `咨询师${counsellor.nickname}已领取您的需求，可在“我的需求”中联系。` })
  refreshHalls()
  return CLAIMED
})

forMembers(api.overdueNeed, (_, member) => {
  const longest = needsPublishedBy(member).findLast(isOverdue)
  if (!longest) return refuse('暂无超时的需求')
  const { id, title, classnames, pay_time } = rowOf(longest)
  return { data: { id, title: title || classnames.join('、'), pay_time }, msg: '暂时还没有咨询师接单，是否继续等待？' }
})

function askToFinish(need: NeedOrder) {
  const { secondsLeft } = need.detail
  const back = (need.fen + thankMoneyOf(need)) * partBack(need)
  if (back) return { msg: `结束后 ${inCny(back)} 将原路退回，确定结束本次咨询吗？` }
  const loss = secondsLeft ? `本单还剩${formatSeconds(secondsLeft)}，结束后不能再使用，费用不予退还。` : ''
  return { msg: `${loss}确定结束本次咨询吗？` }
}

const askToEndMatching = (need: NeedOrder) => ({
  msg: `结束后 ${inCny(need.fen + thankMoneyOf(need))} 将原路退回，确定结束匹配吗？`,
})

/** What only the client does, each with the state that allows it. */
const STEPS: Record<string, [allows: (need: NeedOrder) => boolean, take: (need: NeedOrder) => { msg: string } | void]> = {
  [DemandAction.askToFinish]: [isInService, askToFinish],
  [DemandAction.finish]: [isInService, endNeed],
  [DemandAction.askToEndMatching]: [isWaiting, askToEndMatching],
  [DemandAction.endMatching]: [isWaiting, need => refund(need)],
  [DemandAction.keepWaiting]: [isWaiting, () => ({ msg: '增加感恩金，可以更快匹配到咨询师' })],
}

function tellOfMissedCall(caller: Member, id: string): Refusal | void {
  const need = needOf(caller, needById(id)?.sn ?? '')
  if (!need || !isInService(need)) return refuse(GONE)
  const text = `${caller.nickname}想与您通话，请尽快联系对方。`
  tellParty(
    otherPartyOf(need, caller),
    { title: '未接来电', text },
    `${TASK_CENTRE}?is_type=${Number(caller.id === need.member)}`,
  )
}

forMembers(api.actOnNeed, ({ id, status }, member) => {
  if (same(status, DemandAction.peerOffline)) return tellOfMissedCall(member, id)
  const need = ownNeed(member, id)
  const [allows, take] = STEPS[Number(status)] ?? []
  if (!need) return refuse(GONE)
  if (!allows || !take) return refuse('不支持该操作')
  return allows(need) ? take(need) : CHANGED
})

const raising: OrderKind<NeedOrder> = {
  obstacle: ({ detail: need }) => (isWaiting(need) ? undefined : '需求已被领取或已结束'),
  paid(raise) {
    join(raise.detail, raise)
    raise.detail.detail.matchingSince = daysAgo(0)
    refreshHalls()
  },
  concerns: nobody,
}

forMembers(api.rematch, ({ type, id, price }, member) => {
  const need = ownNeed(member, id)
  if (!need || !isWaiting(need)) return refuse(GONE)
  if (same(type, api.Rematch.asBefore)) {
    need.detail.matchingSince = daysAgo(0)
    refreshHalls()
    return { msg: '已为您重新匹配' }
  }
  const fen = toFen(price)
  if (!isAmount(fen) || fen > MOST_RAISED_FEN) return refuse('请输入正确的金额')
  return { price: fen, order_id: createOrder(raising, member, { title: '追加感恩金', fen, detail: need }).sn }
})

/** The query is a getter, since other files may still add seeds while this one loads. */
const handing = (id: number, as?: string) => ({
  as,
  get query() {
    const need = needById(id)!
    return { info: { ...rowOf(need), order_price: need.fen } }
  },
})

const COUNSELLOR = '13800000002'
examples({
  '/pages/Questionnaire/DemandCenter/DemandCenter': { as: COUNSELLOR },
  '/pages/Questionnaire/DemandCenter-item/DemandCenter-item': handing(SeededNeed.open, COUNSELLOR),
  '/pages/Questionnaire/RequirementRecommendation/RequirementRecommendation': handing(SeededNeed.open, COUNSELLOR),
  '/pages/Questionnaire/TaskCenter/Task-item': handing(SeededNeed.completed),
})
