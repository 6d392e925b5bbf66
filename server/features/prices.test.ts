/** Where something is found, on its page, in the checkout and in the payment box stands what its order costs. */
import { heldCoupons } from '@server/world/money/coupons'
import { orders } from '@server/world/orders/orders'
import { type App, CLIENT, startApp } from '@test/app'
import { checkOut } from '@test/paying'
import { expect, test } from 'vitest'
import { toFen } from '@/core/money'
import { PROFILE } from '@/features/kit/routes/openProfile'
import type { Route } from '@/platform/pageTable'

const BELOW = '/pages/min/shield/shield'

/** A course's page names its price without a sign. */
const PRICE = /¥\s*(\d+(?:\.\d\d?)?)|(\d+(?:\.\d\d?)?)(?:元购|(?:Quarni)?币)|(\d+\.\d\d)|免费/g
const pricesOf = (text = '') => [...text.matchAll(PRICE)].map(([, cny, other, bare]) => toFen(cny ?? other ?? bare ?? 0))
/** In fen, without those that are struck. */
function pricesIn(element: Element) {
  const copy = element.cloneNode(true) as Element
  for (const former of copy.querySelectorAll('s, del')) former.remove()
  return pricesOf(copy.textContent)
}

/** That which stands closest to the text. */
function priceBeside(app: App, text: string) {
  let element: Element | null = app.find(text)
  while (element && !pricesIn(element).length) element = element.parentElement
  return element ? pricesIn(element)[0] : undefined
}

type Step = string | [text: string, nth: number]
type List = [Route, query?: object, tab?: string]
/** Taps the name, which opens its page. */
const PAGE = 'the page'
/** Confirms the checkout sheet. */
const SHEET = 'the sheet'

const COURSES = '/pages/new_class/other/allClass'
const ZONE = '/pages/min/poster/DiscountZone/DiscountZone'
const CLASSES: List = ['/pages/GroundCourse/GroundCourse']
const CAMPS: List = ['/pages/min/Du/healingCamp/healingCamp']
const MATERIALS: List = ['/pages/min/poster/database/database']
const OFFERS = '/pages/min/ConsultationDiscounts/ConsultationDiscounts'
const SHOP: List = ['/pages/min/make/make', { small_shop_id: 2, from_member_id: 2 }]
const LIVES: List = ['/pages/live/index']
const GRADES: List = ['/pages/vipinfo/index/index']
const TESTS: List = ['/pages/NewEvaluation/index', {}, '情感']

test.for<[name: string, cny: number, list: List, ...steps: Step[]]>([
  ['亲密关系沟通课', 129, [COURSES], PAGE, '立即购买', SHEET],
  ['五分钟减压小站', 0, [COURSES, { ids: 3 }], PAGE, '立即购买', SHEET],
  ['婚姻保鲜指南', 168, [COURSES], PAGE, '赠送好友', SHEET],
  ['告别职场内耗', 55.2, [ZONE, { istype: 1 }], PAGE, '立即购买', SHEET],
  ['告别职场内耗', 55.2, [PROFILE, { member_id: 104 }, '课程'], PAGE, '立即购买', SHEET],
  ['停止反刍思维', 39, [ZONE, { istype: 2 }], PAGE, '立即购买', SHEET],
  ['午间十分钟小憩', 13.9, [ZONE, { istype: 4 }], PAGE, '立即购买', SHEET],
  ['21 天情绪自愈课', 69, [ZONE, { istype: 7 }], PAGE, '去课程页拼团', '发起拼团', SHEET],
  ['课程进阶 ¥398.00', 398, ['/pages/course/courseDetail/index', { open_id: 20 }], '课程进阶 ¥398.00'],
  ['正念减压周末营', 1280, CLASSES, PAGE, '立即报课', SHEET],
  ['呼吸与放松一日课', 199, CLASSES, PAGE, '立即报课', '自用', SHEET],
  ['父母成长沙龙', 0, CLASSES, PAGE, '立即报课', SHEET],
  ['Belvane家庭疗愈师项目', 1980, CLASSES, PAGE, '立即报课', SHEET],
  ['好眠疗愈营', 99, CAMPS, PAGE, '立即报课', SHEET],
  ['亲子和解营', 0, CAMPS, PAGE, '立即报课', SHEET],
  ['催眠技术（第 3 期）', 319, ['/pages/min/Du/dlist/dlist', { istype: 15 }], PAGE, '立即报课', SHEET],
  ['亲子沟通工具卡', 19.9, MATERIALS, PAGE, '直接购买 ¥19.90'],
  ['七天安睡计划', 9.9, MATERIALS, PAGE, '直接购买 ¥9.90'],
  ['慢慢长出自信', 79.2, [OFFERS, { istype: 99 }], PAGE, '发起订单', '即刻倾诉', SHEET],
  ['读懂情绪，不再内耗', 850, [OFFERS, { istype: 99 }], PAGE, '发起订单', '即刻倾诉', SHEET],
  ['情绪减压 · 8 次陪伴计划', 1215, [OFFERS, { istype: 1000 }], PAGE, '立即下单', SHEET],
  ['和焦虑好好相处', 600, SHOP, PAGE, '发起订单', '即刻倾诉', SHEET],
  ['情绪减压 · 3 次陪伴计划', 2240, SHOP, PAGE, '立即下单', SHEET],
  ['21 天情绪自愈课', 99, SHOP, PAGE, '立即购买', SHEET],
  ['听懂孩子没说出口的话', 260, ['/pages/min/Belv_style_relatives/belv_list'], PAGE, '发起订单', '即刻倾诉', SHEET],
  ['自我催眠入门直播课', 29, LIVES, PAGE, '我已阅读并同意', '购买直播', SHEET],
  ['读懂青春期', 10, LIVES, PAGE, '立即支付'],
  [
    '和焦虑做朋友',
    9.9,
    ['/pages/live_broadcast/LiveNews/LiveNews', { roomId: 'LiveRoom10000003', member_id: 3 }],
    ['查看回放', 2],
  ],
  ['依恋类型测试', 9.9, TESTS, PAGE, '点击开始测试', SHEET],
  ['购买', 19.9, ['/pages/min/roll_package/hud'], '购买', '自用', SHEET],
  ['月会员', 39, ['/pages/home/miravelMember/miravelMember'], '开通会员', SHEET],
  ['开通会员', 398, GRADES, '开通会员', SHEET],
  ['开通会员', 398, GRADES, '赠送好友', SHEET],
  ['3个月', 282.15, ['/pages/min/qy/qy', { member_id: 3, istype: 2 }], '3个月', '确认协议并以 ¥282.15开通'],
])('%s costs %d', async ([name, cny, [route, query, tab], ...steps]) => {
  const fen = toFen(cny)
  // The checkout picks a coupon that fits a test by itself.
  const app = await startApp(BELOW, {}, { as: CLIENT, world: () => void heldCoupons().splice(0) })
  await app.open(route, query)
  if (tab) await app.tap(tab)
  const said: Record<string, number | undefined> = { list: priceBeside(app, name) }
  for (const step of steps) {
    if (step === PAGE) {
      await app.tap(name)
      said[step] = pricesIn([...document.querySelectorAll('.page')].at(-1)!).find(one => one === fen)
    } else if (step === SHEET) {
      said[step] = pricesOf(/共计:(.*?)立即/.exec(app.text())?.[1])[0]
      await checkOut(app)
    } else if (typeof step === 'string') await app.tap(step)
    else await app.tap(...step)
  }
  const order = [...orders().values()].at(-1)!
  if (fen) said.box = pricesOf(app.all('[data-order]')[0]?.textContent)[0]
  said.order = order.fen
  expect(said).toEqual(Object.fromEntries(Object.keys(said).map(place => [place, fen])))
  expect(order.status).toBe(fen ? 'unpaid' : 'paid')
})
