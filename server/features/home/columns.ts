import { type Column, columnList, ColumnType } from '@/features/kit/columns/api'
import type { Route } from '@/platform/pageTable'
import { isTab, routeText } from '@/platform/routes'
import { answer } from '@server/frame'
import { banner, icon, pdf } from '@server/samples/addresses'
import { concernTitle } from '@server/world/counselling/counsellors'
import { state } from '@server/world/state'

const CATALOGUE = '/pages/home/zixun/index'

const column = (column_title: string, column_img: string, route: Route, query?: object): Column => ({
  column_title,
  column_img,
  column_url: routeText(route, query),
  column_introduce: Number(isTab(route)),
})

const entry = (title: string, picture: string, route: Route, query?: object) => column(title, icon(picture), route, query)

const concern = (id: number, picture: string) =>
  column(concernTitle(id), icon(picture), CATALOGUE, { open_name: concernTitle(id), open_type: id })

const tile = (n: number, title: string, route: Route, query?: object) => column(title, banner(n, title), route, query)

export const columnsByType = state<Record<string, Column[]>>(() => ({
  [ColumnType.strip]: [
    entry('找咨询师', 'user-heart', CATALOGUE, { open_name: '全部', open_type: 0 }),
    entry('即时倾诉', 'phone-call', CATALOGUE, { open_name: '全部', open_type: 0, istype: 9 }),
    entry('发布需求', 'hand-heart', '/pages/Questionnaire/ReleaseRequirements/ReleaseRequirements'),
    entry('我的需求', 'task-2', '/pages/Questionnaire/TaskCenter/TaskCenter'),
    entry('冥想专区', 'moon-stars', '/pages/home/MeditationZone/MeditationZone'),
    entry('看直播', 'video', '/pages/live_broadcast/index/index'),
    entry('公益倾听', 'ear', '/pages/home/item_y'),
    entry('按需查找', 'compass', '/pages/home/search/search-new'),
    entry('AI助手', 'robot', '/pages/ChatGPT/ChatGPT'),
    entry('图书商城', 'book-3', '/website/library/library'),
    entry('图书订单', 'book-5', '/website/library/order'),
    entry('催眠师', 'sparkles', '/pages/home/home_item', { type: 3 }),
    entry('咨询师榜', 'trophy', '/pages/home/components/listeninggroup/listening', { istype: 5, ind: 0 }),
    entry('中心热榜', 'fire', '/pages/home/components/hypnotic/hypnotic'),
    entry('催眠中心', 'building-2', '/pages/min/newPage/somnarazhongxin'),
    entry('倾听小组', 'headphone', '/pages/www_md/index'),
    entry('线下门店', 'store-2', '/pages/xxx_md/index'),
    entry('学历提升', 'mortarboard', '/pages/home/school_list'),
    entry('好友生日', 'cake', '/pages/home/components/birthday/frendlist'),
    entry('自助手册', 'book-2', '/pages/home/pdf', { url: pdf(2), title: '情绪自助手册' }),
    entry('案例库', 'notebook', '/pages/CreatorCenter/index'),
    entry('分享课程', 'share-forward', '/pages/MyDistribution/index'),
    entry('分享收益', 'coin-2', '/pages/MyDistribution/record'),
    entry('需求中心', 'inbox', '/pages/Questionnaire/DemandCenter/DemandCenter'),
    entry('全部分类', 'grid', '/pages/home/zixun/consulting'),
    entry('卡牌解读', 'magic-2', '/pages/NewEvaluation/Tarotconsultant'),
    entry('趣味测试', 'bulb', '/pages/home/components/appraisal/appraisal'),
    entry('测评分类', 'list-check', '/pages/NewEvaluation/New_other/allClass_new'),
    entry('认识自己', 'flower-2', '/pages/NewEvaluation/activity-it/activity-it', { istype: 2 }),
    entry('代金券', 'coupon', '/pages/min/voucher/voucher', { type: 2 }),
    entry('电子门票', 'ticket', '/pages/min/Electronicticket/Electronicticket'),
    entry('线下课程', 'location', '/pages/GroundCourse/GroundCourse'),
    entry('疗愈营', 'leaf', '/pages/min/Du/healingCamp/healingCamp'),
    entry('个案督导', 'group-2', '/pages/min/Du/dlist/dlist', { istype: 15 }),
    entry('直播回放', 'video', '/pages/min/Du/Du'),
    entry('我的积分', 'coin', '/pages/PointsMall/myIntegral'),
    entry('我的称号', 'medal', '/pages/PointsMall/medal'),
    entry('好物兑换', 'gift', '/pages/PointsMall/consult', { type: 1, index: 0 }),
    entry('倾听使者', 'hand-heart', '/pages/min/authentication/my_messenger', { state: 0 }),
    entry('测评报告', 'file-check', '/website/library/webView', { url: pdf(3) }),
  ],
  [ColumnType.row]: [
    concern(11, 'cloud-windy'),
    concern(13, 'sleep'),
    concern(21, 'love'),
    concern(31, 'baby'),
    concern(41, 'briefcase'),
    concern(51, 'group-2'),
    concern(61, 'leaf'),
    { ...column('更多', icon('more-1'), CATALOGUE), column_url: `${CATALOGUE}?open_name=更多&open_type=0` },
  ],
  [ColumnType.selfHelp]: [
    column('冥想放松', icon('moon-stars'), '/pages/home/MeditationZone/MeditationZone'),
    column('自助手册', icon('book-2'), '/pages/home/pdf', { url: pdf(2), title: '情绪自助手册' }),
    column('公益倾听', icon('ear'), '/pages/home/item_y'),
    column('好好睡觉', icon('sleep'), '/pages/home/miravelList', { type: 5, title: '放松冥想' }),
  ],
  [ColumnType.quickSearch]: [
    column('即时倾诉', icon('phone-call'), CATALOGUE, { open_name: '全部', open_type: 0, istype: 9 }),
    column('线上咨询', icon('chat-3'), '/pages/counsel/onlineCounsel/index', { open_name: '线上咨询' }),
    column('线下咨询', icon('sofa'), '/pages/counsel/offlineCounsel/index'),
    column('优惠专区', icon('sale'), '/pages/min/ConsultationDiscounts/ConsultationDiscounts'),
    column('找咨询师', icon('user-heart'), '/pages/counsel/index'),
    column('优惠套餐', icon('gift'), '/pages/min/ConsultationDiscounts/ConsultationDiscounts', { istype: 1000 }),
    column('心理关怀月', icon('love'), '/pages/new_class/activity-co/activity-co', { istype: 7 }),
    column('按需查找', icon('compass'), '/pages/home/search/search-new'),
  ],
  [ColumnType.courses]: [
    column('全部课程', icon('book-2'), '/pages/new_class/other/allClass', { ids: 1 }),
    column('新课上架', icon('sparkles'), '/pages/course/index'),
    column('课程专题', icon('compass'), '/pages/course/specialTopic/specialTopic'),
    column('线下课程', icon('location'), '/pages/min/Organizer/index/index', { type: 1 }),
    column('冥想专区', icon('moon-stars'), '/pages/home/MeditationZone/MeditationZone'),
    ...Object.entries({
      折扣专区: 'sale',
      特价专区: 'tag-2',
      超值专区: 'gift',
      限时秒杀: 'time',
      会员免费: 'vip-2',
      砍价专区: 'scissors',
      拼团专区: 'group-2',
    }).map(([title, picture], index) =>
      column(title, icon(picture), '/pages/min/poster/DiscountZone/DiscountZone', { istype: index + 1 }),
    ),
  ],
  [ColumnType.offlineBanners]: [
    column('', banner(6, '面对面，更安心', '线下课程 · 小班带练'), '/pages/min/Organizer/item', { id: 302 }),
    column('', banner(8, '21天疗愈成长营', '每晚一小时，线上同行'), '/pages/min/Du/healingCamp/healingCamp'),
  ],
  [ColumnType.offlineRow]: [
    column('疗愈营', icon('leaf'), '/pages/min/Du/healingCamp/healingCamp'),
    column('个案督导', icon('group-2'), '/pages/min/Du/dlist/dlist', { istype: 15 }),
    column('师资力量', icon('user-heart'), '/pages/min/a-sz/a-sz'),
    column('直播回放', icon('video'), '/pages/min/Du/Du'),
    column('亲属服务', icon('love'), '/pages/min/Belv_style_relatives/belv_list'),
    column('我的督导', icon('calendar-2'), '/pages/min/Du/dlist/dlist'),
  ],
  [ColumnType.offlineStrip]: [
    column('上课列表', icon('calendar-2'), '/pages/GroundCourse/wo-k'),
    column('网络直播课', icon('live'), '/pages/min/Organizer/order_m/order_m', { istype: 5 }),
    column('我的沙龙', icon('sofa'), '/pages/min/Organizer/order_m/order_m2'),
    column('录播课程', icon('book-2'), '/pages/min/Organizer/order_m/order_m2', { istype: 2 }),
  ],
  [ColumnType.offlineCategories]: [
    column('全部课程', '', '/pages/min/Organizer/index/index', { type: 1 }),
    column('线上疗愈营', '', '/pages/min/Du/healingCamp/healingCamp'),
    column('个案督导', '', '/pages/min/Du/dlist/dlist', { istype: 15 }),
    column('师资力量', '', '/pages/min/a-sz/a-sz'),
  ],
  [ColumnType.categorySearch]: [
    tile(2, '冥想专区', '/pages/home/MeditationZone/MeditationZone'),
    tile(3, '公益倾听', '/pages/home/item_y'),
    tile(4, '心理阅读', '/pages/home/index'),
    tile(5, '中心热榜', '/pages/home/components/hypnotic/hypnotic'),
    tile(8, '此刻在线', CATALOGUE, { open_name: '全部', open_type: 0, istype: 9 }),
    tile(6, '全部服务', '/pages/home/more-mony/more'),
  ],
}))

answer(columnList, ({ column_type }) => ({ response_data: columnsByType()[column_type] ?? [] }))
