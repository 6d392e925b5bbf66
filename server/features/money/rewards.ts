import { formatPrice } from '@/core/money'
import { formatTime, initDate } from '@/core/time'
import * as api from '@/features/money/rewards/api'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { video } from '@server/samples/addresses'
import type { Member } from '@server/world/account/members'
import { held, type Holding, movementsOf, release } from '@server/world/money/earnings'

const MULTIPLE = 1.5

/** `base` is in fen. */
interface Instalments {
  holding: Holding
  base: number
  title: string
}

const claimsOf = (member: Member, holding: Holding) => movementsOf(member, holding).filter(({ cause }) => cause === 'claim')

function standing(member: Member, { holding, base }: Instalments) {
  const claims = claimsOf(member, holding)
  const left = held(member, holding)
  return {
    left,
    today: Math.min(left, base * MULTIPLE),
    claimed: claims.some(({ at }) => at * 1000 >= initDate()),
    collected: claims.reduce((sum, { fen }) => sum - fen, 0),
    tipss: left ? '每日可领金额 = 基数 × 加速倍数。\n看完视频即可领取，每天一次，领取后转入余额。' : '当前没有可领取的额度。',
  }
}

function collect(member: Member, kind: Instalments) {
  const { today, claimed } = standing(member, kind)
  if (claimed) return refuse('今日已领取，请明天再来')
  if (!today) return refuse('当前没有可领取的额度')
  release(member, kind.holding, today, kind.title, 'claim')
  return { msg: `已领取${formatPrice(today)}元，可在钱包中查看` }
}

function answerFamily(family: api.AwardFamily, kind: Instalments) {
  forMembers(family.summary, (_, member) => {
    const { left, today, claimed, collected, tipss } = standing(member, kind)
    return {
      data: {
        rate: formatPrice(today),
        is_ling: Number(claimed),
        jjjsss: formatPrice(kind.base),
        beishu: `${MULTIPLE}倍`,
        price: formatPrice(left + collected),
        zong_record: formatPrice(collected),
        tipss,
      },
    }
  })
  forMembers(family.claims, (fields, member) => ({
    data: paged(claimsOf(member, kind.holding), fields).data.map(({ title, at, fen }) => ({
      title,
      lqdate: formatTime(at),
      price: formatPrice(-fen),
      state: 2,
    })),
  }))
  forMembers(family.collect, (_, member) => collect(member, kind))
}

answerFamily(api.subsidy, { holding: 'subsidy', base: 200, title: '领取投流补贴' })
answerFamily(api.presidentDeposit, { holding: 'presidentDeposit', base: 1000, title: '释放总裁押金' })
answerFamily(api.lecturerDeposit, { holding: 'lecturerDeposit', base: 400, title: '释放讲师押金' })

const DEPOSIT: Instalments = { holding: 'earningsDeposit', base: 200, title: '每日领取押金' }
forMembers(api.earningsDeposit.collect, (_, member) => collect(member, DEPOSIT))
forMembers(api.earningsDeposit.summary, (_, member) => {
  const { left, today, claimed, collected, tipss } = standing(member, DEPOSIT)
  return {
    data: {
      claim: formatPrice(claimed ? 0 : today),
      rate: formatPrice(today),
      is: Number(!claimed),
      radix: formatPrice(DEPOSIT.base),
      multiple: `${MULTIPLE}倍`,
      deposit: formatPrice(left + collected),
      poor: formatPrice(left),
      tipss,
    },
  }
})

forMembers(api.rewardVideo, () => ({
  data: { url: video(0), miao: '6', width: 50, height: 28, link: '/pages/home/MeditationZone/MeditationZone' },
}))

forMembers(api.subsidyQuota, (fields, member) => {
  const grants = movementsOf(member, 'subsidy').filter(({ fen }) => fen > 0)
  return paged(
    grants.map(({ title, fen, at }) => ({ content: title, price: formatPrice(fen), adtime: formatTime(at) })),
    fields,
  )
})

examples({
  '/pages/min/my/scholarship/scholarship': { query: { istype: 1 }, as: '13800000003' },
  '/pages/min/my/scholarship/deposit': { query: { istype: 3 }, as: '13800000002' },
  '/pages/min/my/scholarship/witem': { as: '13800000002' },
})
