import { type Banner, banners, tickerNotices } from '@/features/home/banners/api'
import { LAUNCH, type Route } from '@/platform/pageTable'
import { routeText } from '@/platform/routes'
import { answer, app } from '@server/frame'
import { examples } from '@server/routeList'
import { banner, flyer, poster } from '@server/samples/addresses'
import { isShown } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { announcements } from '@server/world/chat/notices'
import { Sample } from '@server/world/courses/courses'
import { state } from '@server/world/state'

const MEDITATION = '/pages/home/MeditationZone/MeditationZone'
const POPUP = { width: 630, heigth: 780 }

const link = (thumb: string, route: Route, query?: object): Banner => ({ thumb, url: routeText(route, query) })

export const bannersByType = state<Record<string, Banner[]>>(() => ({
  1: [
    link(banner(7, '今晚，好好睡一觉', '十分钟睡前冥想，陪你放下这一天'), MEDITATION),
    link(banner(4, '本周人气咨询师', '看看大家都愿意和谁聊聊'), '/pages/home/components/listeninggroup/listening', {
      istype: 5,
      ind: 0,
    }),
    link(banner(9, '把热爱变成专业', '心理学在职研修，正在招生'), '/pages/home/school_list'),
    link(banner(8, '签到有礼', '本期中奖名单已经公布'), '/pages/home/winning/winning'),
  ],
  2: [link(flyer(8, '公益倾听', '想说的话，有人愿意听'), '/pages/home/item_y')],
  4: [
    link(banner(6, '有些话，说出来就轻了', '找一位懂你的咨询师，慢慢聊'), '/pages/home/search/search-new'),
    link(banner(7, '睡不着的时候', '跟着声音，慢慢呼吸十分钟'), MEDITATION),
    link(banner(5, '心理关怀月', '这个月，多关照自己一点'), '/pages/home/bannerDetail/index', {
      url: poster(5, '心理关怀月', '这个月，多关照自己一点'),
      title: '心理关怀月',
    }),
    link(banner(2, '催眠入门班', '零基础，从一次深度放松开始'), '/pages/home/bannerDetail/bannerActive/low_course'),
    link(banner(3, '催眠高阶研修', '小班实操，导师全程督导'), '/pages/home/bannerDetail/bannerActive/high_course', { id: 1 }),
  ],
  7: [
    link(banner(6, '每周三晚，一起放松', '催眠放松课，直播间见'), '/pages/live_broadcast/LiveNews/LiveNews', {
      roomId: 'LiveRoom10000003',
      member_id: 3,
    }),
    link(banner(10, '失眠答疑专场', '把睡不着的夜晚，聊明白'), '/pages/live/liveDetail/index', { open_id: 2 }),
  ],
}))

/** Adverts that cover a page, and would be in the way: each shows only once, after a visit to its `/local/adverts/` address. */
const CALLED: Record<string, [over: Route, Banner]> = {
  3: [LAUNCH, link(poster(1, '今天，也辛苦了', '给自己十分钟，安静地呼吸'), MEDITATION)],
  5: [
    '/pages/new_class/index',
    link(flyer(3, '新课上线', '三人成团，学会好好沟通'), '/pages/course/courseDetail/index', { open_id: Sample.timedGroup }),
  ],
  8: [
    '/pages/home/MyConsultingRoom/MyConsultingRoom',
    link(flyer(2, '咨询优惠专区', '把第一步，走得轻一点'), '/pages/min/ConsultationDiscounts/ConsultationDiscounts'),
  ],
}
const called = state(() => new Set<string>())

app.get('/local/adverts/:type{[358]}', ({ req, redirect }) => {
  const type = req.param('type')
  called().add(type)
  return redirect(`/index.html#${CALLED[type]![0]}`)
})

answer(banners, ({ type, istttt }) => {
  const lists = called().delete(String(type)) ? [CALLED[type]![1]] : (bannersByType()[type] ?? [])
  return { response_data: { lists, count: lists.length, ...(istttt && POPUP) } }
})

const about = (uid: number, type: number, news: string) => ({ title: `${memberById(uid)?.nickname}${news}`, type, uid })

answer(tickerNotices, () => ({
  response_data: [
    { title: announcements()[0]!.title, type: 1 },
    ...[about(2, 2, '老师开放了本周的咨询时间'), about(3, 3, '老师的催眠工作坊正在报名')].filter(({ uid }) => isShown(uid)),
  ],
}))

examples({ '/pages/home/bannerDetail/index': { query: { url: '/sample/poster/1.svg', title: '活动' }, visitors: true } })
