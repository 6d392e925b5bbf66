import { formatTime } from '@/core/time'
import { bargainHelp, HelpCode } from '@/features/account/registration/api'
import { BargainStatus, bargainInfo } from '@/features/promotion/bargains/api'
import { answer, forMembers, notLoggedIn, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { refusalTo } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { accountsOf } from '@server/world/account/persons'
import { courseById, priceOf } from '@server/world/courses/courses'
import * as world from '@server/world/promotion/bargains'

const NO_BARGAIN = refuse('砍价活动不存在')
const RULES = ['邀请3位好友各砍一刀，课程免费归您', '每位好友可以砍一次，48小时内有效']

answer(bargainInfo, ({ project_id, from_id }, viewer) => {
  const owner = Number(from_id) ? memberById(from_id) : viewer
  if (!owner) return Number(from_id) ? NO_BARGAIN : notLoggedIn('main')
  const course = courseById(project_id)
  const bargain = world.bargainOf(owner.id, course)
  if (!course || !bargain) return NO_BARGAIN

  const share = world.sharesCut(bargain)
  const status = world.isWon(bargain) ? BargainStatus.won : world.isOver(bargain) ? BargainStatus.over : BargainStatus.running
  return {
    data: {
      status,
      expiration: bargain.expires,
      title: `${owner.nickname}的砍价`,
      desc: RULES.map(value => ({ value })),
      scale: Math.round(share * 100),
      project_id: course.id,
      project_title: course.title,
      project_info: { project_type: course.kind },
      finish_price: (Math.floor(priceOf(course) * share) / 100).toFixed(2),
      sign_list: bargain.cuts.map(({ by, at }) => {
        const { head_img, nickname } = memberById(by)!
        const type = Number(world.isNewcomer(bargain, memberById(by)!))
        return { head_img, nickname, type, created_time: formatTime(at, 'YYYY-MM-DD HH:MM') }
      }),
      share: { title: `《${course.title}》`, desc: '帮我砍一刀，免费得好课', img: course.picture },
    },
  }
})

forMembers(bargainHelp, ({ project_id, member_id }, helper) => {
  const bargain = world.bargainOf(member_id, courseById(project_id))
  if (!bargain) return NO_BARGAIN
  if (bargain.owner === helper.id) return refuse('不能为自己砍价，快去邀请好友吧')
  const refusal = refusalTo(helper.id, bargain.owner)
  if (refusal) return refusal
  if (world.isWon(bargain)) return refuse('好友已砍价成功', HelpCode.done)
  if (world.isOver(bargain)) return refuse('活动已结束', HelpCode.done)
  if (bargain.cuts.some(({ by }) => accountsOf(helper).includes(by))) return refuse('您已帮好友砍过一刀', HelpCode.done)
  world.cut(bargain, helper)
})

examples({
  '/pages/min/poster/Bargain-price/Bargain-price': { query: { open_id: 36, from_member_id: 1, hdf: 9 }, visitors: true },
})
