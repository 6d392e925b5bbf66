import { HOME, type Route } from '@/platform/pageTable'

/** The words of a button, and where it leads. */
type Step = readonly [text: string, route: Route, query?: object]

const counsellors: Step = ['去找咨询师', '/pages/home/MyConsultingRoom/MyConsultingRoom']
const someoneNow: Step = ['即时倾诉', '/pages/home/zixun/index', { open_name: '全部', open_type: 0, istype: 9 }]
const courses: Step = ['看课程', '/pages/new_class/index']
const classes: Step = ['看线下课程', '/pages/GroundCourse/GroundCourse']
const tests: Step = ['去做测评', '/pages/NewEvaluation/index']
const lives: Step = ['看直播', '/pages/live_broadcast/index/index']
const activities: Step = ['看活动', '/pages/vote/index']
const strolling: Step = ['去逛逛', HOME]
const posting: Step = ['发布动态', '/pages/min/yisuse/Twitter/Twitter']
const inviting: Step = ['去邀请好友', '/pages/min/invited']
const opening: Step = ['去开店', '/pages/min/open-shop/open-shop']
const pointsMall: Step = ['去兑换好礼', '/pages/PointsMall/point']
const library: Step = ['去资料库', '/pages/min/poster/database/database']
const memberships: Step = ['看会员服务', '/pages/vipinfo/index/index']
const creating: Step = ['去创作中心', '/pages/CreatorCenter/CreatorCenter']

/** What a page offers where it is empty. */
export const nextSteps: Partial<Record<Route, Step>> = {
  '/pages/home/search/searchResult': someoneNow,
  '/pages/home/search/sea-it': someoneNow,
  '/pages/min/order/index': counsellors,
  '/pages/min/order/seach/index': counsellors,
  '/pages/min/release/selectCounselTime': ['设置可约时间', '/pages/min/q-k/q-k'],
  '/pages/min/order/saleOrder': creating,
  '/pages/min/make/order': creating,
  '/pages/min/release/index': creating,
  '/pages/Interviewer/index': creating,
  '/pages/trtcMeeting/chatList': counsellors,
  '/pages/Questionnaire/TaskCenter/TaskCenter': counsellors,
  '/pages/min/Order_center/Graborders': ['去接单', '/pages/min/Order_center/Order_center'],

  '/pages/min/my/newAttention': ['看看咨询师', counsellors[1]],
  '/pages/min/my/attention': ['看看咨询师', counsellors[1]],
  '/pages/home/follow/follow-list': ['看看咨询师', counsellors[1]],
  '/pages/home/components/birthday/frendlist': ['看看咨询师', counsellors[1]],
  '/pages/new_counsel/consult/c-frend': ['看看咨询师', counsellors[1]],
  '/pages/min/my/honor': posting,
  '/pages/min/yisuse/myactive': posting,
  '/pages/min/yisuse/condition': posting,
  '/pages/min/yisuse/publishingarea': posting,
  '/pages/min/yisuse/amend': posting,
  '/pages/min/yisuse/cond/cond': posting,
  '/pages/min/yisuse/components/writeArticlelist': ['写文章', '/pages/min/yisuse/writeArticle', { istype: 2 }],
  '/pages/min/my/enshrine': strolling,
  '/pages/min/my/enshrine-new': strolling,
  '/pages/min/my/footprint': strolling,
  '/pages/min/my/history': strolling,
  '/pages/min/message/index': strolling,
  '/TUIKit/TUI-Conversation/conversation/conversation': counsellors,
  '/TUIKit/TUI-Conversation/search/search': counsellors,

  '/pages/Myevaluation/index': tests,
  '/pages/home/components/appraisal/questions': tests,
  '/pages/home/components/appraisal/testingteport': tests,

  '/pages/min/writeWork/certificatelist': courses,
  '/pages/min/writeWork/zuoyejilu': courses,
  '/pages/new_class/shopping_cart/shopping_cart': courses,
  '/pages/home/course/course_spell_order': courses,
  '/pages/min/poster/DiscountZone/it-hd': courses,
  '/pages/min/poster/courseGifts/courseGifts': courses,
  '/pages/min/Organizer/order_m/order_m': classes,
  '/pages/min/Organizer/order_m/order_m2': classes,
  '/pages/GroundCourse/wo-k': classes,
  '/pages/min/Organizer/index/index': classes,

  '/pages/min/chenh/chenh': lives,
  '/pages/min/chenh/listche': lives,
  '/pages/live_broadcast/trtcLiveRoom/H5trtcLiveRoom': lives,
  '/pages/vote/my/Activity-management/Activity-management': activities,
  '/pages/vote/my/My-vote/My-vote': activities,

  '/pages/min/invoice/Invoicehistory': ['去开票', '/pages/min/invoice/invoice'],
  '/pages/min/invoice/development': strolling,
  '/pages/min/bankcard/index': ['添加银行卡', '/pages/min/bankcard/addbank'],
  '/pages/min/my/cashWidthdraw1': inviting,
  '/pages/min/my/details': inviting,
  '/pages/min/roll_package/index': ['看优惠券', '/pages/min/roll_package/hud'],
  '/pages/min/qy/index/index': counsellors,
  '/pages/vipinfo/w-vip': memberships,
  '/pages/vipinfo/w-vip-item': memberships,
  '/pages/vipinfo/vipinfo': memberships,
  '/pages/vipinfo/index/order': memberships,

  '/pages/min/poster/giftRecord/giftRecord': ['去送礼', '/pages/min/wo-gift/wo-gift'],
  '/pages/min/poster/database/my_database': library,
  '/pages/min/invitedDetail/index': inviting,
  '/pages/min/generalization/generalization': inviting,
  '/pages/min/user/user': inviting,
  '/pages/MyDistribution/index': inviting,
  '/pages/MyDistribution/record': inviting,
  '/pages/home/miravelMember/infoList': inviting,
  '/pages/home/miravelMember/commission': inviting,

  '/pages/PointsMall/conversion': pointsMall,
  '/pages/PointsMall/point-Details/point-Details': ['去赚Davoder', '/pages/PointsMall/point'],
  '/pages/PointsMall/medal': pointsMall,
  '/pages/Lotterydrawrecord/Lotterydrawrecord': ['去抽奖', '/pages/PointsMall/lotteryDraw'],

  '/pages/min/userDetail/historicalWorders': ['提交工单', '/pages/min/userDetail/submitWorder'],
  '/pages/min/studio/listengroupmerging': opening,
  '/pages/min/studio/guakao/index': opening,
  '/pages/min/studio/order/index': opening,
  '/pages/min/studio/wo/index': opening,
  '/pages/min/order-management/store': opening,
  '/pages/min/Store-management/store-depend': opening,
  '/pages/min/Store-management/store-mdlist': opening,
  '/pages/min/Store-management/store-mystore': opening,
}
