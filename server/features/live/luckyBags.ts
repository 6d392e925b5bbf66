import type { Endpoint, Numeric } from '@/core/endpoints'
import * as api from '@/features/live/bags/api'
import { drawLuckyBag, luckyBagWinners } from '@/features/live/commerce/api'
import { same } from '@/platform/basics'
import { beforeAnswering, forMembers, refuse, type Result } from '@server/frame'
import { isShown } from '@server/world/account/blocks'
import type { Member } from '@server/world/account/members'
import { type Bag, deedsOf, drawBag, drawDueBags, luckyBags, publishBag, runningBag } from '@server/world/live/luckyBags'
import { forAnchor } from '@server/world/live/talk'

const isCount = (text: string) => /^\d{1,3}$/.test(text) && Number(text) > 0

beforeAnswering(drawDueBags)

function chosenMethods(json: string) {
  try {
    const rows = (JSON.parse(json) as api.ParticipationMethod[]).filter(({ check }) => same(check, 1))
    return new Map(rows.map(({ t, txt }) => [t, txt.trim()]))
  } catch {
    return undefined
  }
}

forAnchor(api.offerLuckyBag, 'roomnumber', (sent, room) => {
  const minutes = api.COUNTDOWN_MINUTES[Number(sent.countdown)]
  const methods = chosenMethods(sent.participant_data)
  const keyword = methods?.get(api.METHODS.comment)
  if (!room.show) return refuse('直播未开始')
  if (!isCount(sent.per_price) || !isCount(sent.win_count) || !minutes || !methods) return refuse('福袋设置不正确')
  if (keyword === '') return refuse('请输入评论内容')
  if (keyword && keyword.length > api.LONGEST_COMMENT) return refuse('评论内容过长')
  if (runningBag(room)) return refuse('当前福袋还未开奖')
  return publishBag(room, {
    coins: Number(sent.per_price),
    places: Number(sent.win_count),
    seconds: minutes * 60,
    fansOnly: same(sent.participant_type, api.Participants.fans),
    follow: methods.has(api.METHODS.follow),
    share: methods.has(api.METHODS.share),
    keyword,
  })
})

/** Answers only those who were let into the bag's show: its winners' names tell who was there. */
const aboutBag = <Fields extends { lucky_id: Numeric }, Payload>(
  to: Endpoint<Fields, Payload>,
  run: (bag: Bag, member: Member) => Result<NoInfer<Payload>>,
) =>
  forMembers(to, (fields, member) => {
    const bag = luckyBags().find(({ id }) => same(id, (fields as { lucky_id: string }).lucky_id))
    if (!bag) return refuse('福袋不存在')
    return member === bag.anchor || bag.show.visits.get(member.id)?.letIn ? run(bag, member) : refuse('请先进入直播间')
  })

aboutBag(api.luckyBagDetail, (bag, member) => {
  const { follows, shared, commented } = deedsOf(bag, member)
  return {
    data: {
      join_count: bag.joined.size,
      win_count: bag.places,
      total_price: bag.coins * bag.places,
      share_required: Number(!!bag.share),
      is_shared: Number(shared),
      follow_required: Number(!!bag.follow),
      is_follow: Number(follows),
      comment_required: Number(!!bag.keyword),
      is_commented: Number(commented),
      comment_keyword: bag.keyword ?? '',
      is_host: Number(member === bag.anchor),
      is_joined: Number(bag.joined.has(member)),
    },
  }
})

aboutBag(api.joinLuckyBag, (bag, member) => {
  if (bag.winners) return refuse('福袋已开奖', api.BAG_IS_OVER)
  if (member === bag.anchor) return refuse('主播不能参与自己的福袋')
  if (bag.joined.has(member)) return { msg: '您已参与，请等待开奖' }
  if (bag.show.endedAt) return refuse('直播已结束', api.BAG_IS_OVER)
  const { follows, shared, commented } = deedsOf(bag, member)
  if (bag.fansOnly && !follows) return refuse('该福袋仅限粉丝参与')
  if ((bag.follow && !follows) || (bag.share && !shared) || (bag.keyword && !commented)) return refuse('未达成参与条件')
  bag.joined.add(member)
  return { msg: '参与成功' }
})

aboutBag(drawLuckyBag, (bag, member) => {
  if (!bag.winners && member !== bag.anchor) return refuse('还未到开奖时间')
  drawBag(bag)
})

aboutBag(luckyBagWinners, bag => {
  const winners = (bag.winners ?? [])
    .filter(({ id }) => isShown(id))
    .map(({ id, nickname, head_img }) => ({ member_id: id, nickname, head_img, win_price: bag.coins }))
  return { data: { winners, total_win_count: winners.length } }
})
