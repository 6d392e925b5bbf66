import { ANCHOR, type App, CLIENT, NEWCOMER, showPart, type Start, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { chosenFriendId } from '@/features/account/friends/choice'
import { useCouponChoice } from '@/features/money/coupons/choice'
import CPopupCheckout from './CPopupCheckout.vue'
import { type CheckoutChoice, type CheckoutItem, CheckoutKind, type CheckoutProps, CourseMode } from './purchase'

type Host = Omit<CheckoutProps, 'active_nav' | 'ByConsulting'> & { mode?: number }

/** A page that places the popup as the ordering pages do. */
async function open(active_nav: CheckoutKind, item: CheckoutItem, { mode, ...props }: Host = {}, start: Start = {}) {
  const popup = ref<InstanceType<typeof CPopupCheckout>>()
  const choices: CheckoutChoice[] = []
  const phones: string[] = []
  const page = defineComponent(() => {
    const coupon = useCouponChoice()
    const ByConsulting = { id: 1, title: '情绪压力疏导', price: 5000, ...item }
    return () =>
      h(CPopupCheckout, {
        ref: popup,
        active_nav,
        ByConsulting,
        coupon_num: coupon.coupon_num,
        coupon_frendId: chosenFriendId(),
        onOnPopupButton: choice => choices.push(choice),
        onHuodelkec: phone => phones.push(phone),
        ...props,
      })
  })
  const app = await showPart(page, { as: CLIENT, ...start })
  void popup.value!.onShowBox(mode)
  await app.wait()
  await app.tap('已阅')
  return { app, choices, phones, popup: popup.value! }
}

const total = (app: App) => /共计:\s*¥?([\d.]+|免费)/.exec(app.text())?.[1]

test.for([
  [undefined, undefined],
  [0, '免费'],
])('a price of %s makes the total %s', async ([price, shown]) => {
  const { app } = await open(CheckoutKind.liveClass, { price })
  expect(total(app)).toBe(shown)
})

const HOURLY = { initBuyNumberValue: 60 }
const SERVICE = { hover_type: 1, iscoupons: 1, member_id: 2 }
const STORES = { md_affiliation_list: [{ id: 7, name: '国贸店' }] }
const plain = { num: 1, zixun_type: 1, coupon_num: 0, discount: 0, first_order: 0, store_id: 0 }
const noPhones = { tj_phone: '', seek_mobile: '' }

test.for<[CheckoutKind, CheckoutItem, string, CheckoutChoice]>([
  [1, { type: 2 }, '预约时间', { type: 3, ...plain }],
  [9, { type: 2 }, '立即下单', { type: 4, ...plain }],
  [
    11,
    {},
    '立即下单',
    { type: 11, coupon_num: 0, discount: 0, first_order: 0, istype: 0, number: 1, tj_phone: '', to_member_id: 0 },
  ],
  [15, {}, '立即下单', { type: 15, coupon_num: 0, nums: 1 }],
  [16, {}, '立即下单', { type: 16, coupon_num: 0 }],
  [21, { type: 2 }, '预约时间', { type: 3, store_id: 0, tj_name: '', tj_phone: '', zixun_333: 1 }],
  [22, {}, '立即下单', { type: 22, ...plain }],
  [24, {}, '立即下单', { type: 24, coupon_num: 0, tj_phone: '' }],
  [25, {}, '立即下单', { type: 25, coupon_num: 0, tj_phone: '' }],
  [31, {}, '立即下单', { type: 31, coupon_num: 0, ...noPhones, zixun_222: 1 }],
  [45, { is_coupon: 4 }, '立即下单', { type: 45, coupon_num: 0, month: 1, nums: 1 }],
  [49, {}, '立即下单', { type: 49, coupon_num: 0, ...noPhones, store_id: 0 }],
  [50, {}, '立即下单', { type: 50, ...noPhones, store_id: 0 }],
  [55, {}, '立即下单', { type: 2, ...plain }],
])('kind %i with %o hands over its own fields', async ([kind, item, button, choice]) => {
  const { app, choices } = await open(kind, item)
  await app.tap(button)
  expect(choices).toEqual([choice])
})

test.for<[string, CheckoutKind, CheckoutItem, Host, string[], string[]]>([
  ['a free rebooking', 22, { change_price: 0, iscoupons: 1 }, {}, ['免费', '改签券', '《改签协议》'], ['优惠券']],
  ['a rebooking coupon', 22, { change_price: 900 }, { coupon_num: -2 }, ['¥9.00', '共计:免费'], []],
  ['a camp paid by quota', 50, { minge: 2 }, {}, ['X1 初阶名额'], ['共计']],
  ['an enrolment for oneself only', 21, { is_belv: 1 }, { tt_tt: 2 }, ['自用'], ['给学员报名', '学员姓名']],
  ['a special price', 45, { is_coupon: 4, iscoupons: 1 }, {}, [], ['购买个数', '优惠券']],
  [
    'a group buy',
    11,
    { iscoupons: 1, groups: { price: 3000, txt2: '2人团', new_price: 2700, vipyuouhui: 300 } },
    { mode: 8 },
    ['2人团', '共计:¥27.00', '已优惠¥3.00'],
    ['优惠券'],
  ],
  ['a group buy at one price for all', 11, { groups: { price: 3000 } }, { mode: 8 }, ['共计:¥30.00'], []],
  [
    'the discount zone',
    11,
    { is_coupon: 2, price_now: 5000, price_yuan: 9900, typech: '特惠' },
    { zone: 1 },
    ['¥99.00', '特惠'],
    [],
  ],
  ['the relatives programme', 1, {}, { ...STORES, relatives: 1 }, [], ['选择门店']],
])('the rows of %s', async ([, kind, item, host, shown, hidden]) => {
  const { app } = await open(kind, item, host)
  expect([...shown, ...hidden].filter(text => app.text().includes(text))).toEqual(shown)
})

test('a live takes the coupons for talks, but no trial of one', async () => {
  const { app } = await open(CheckoutKind.live, { iscoupons: 1, member_id: 2, price: 30_000 })
  await app.tap('优惠券')
  expect(app.query()).toEqual({ type: '1', price: '30000', member_id: '2' })
  expect(app.text()).toMatch(/^(?!.*体验券.*可使用券).*可使用券.*咨询券/)
})

test('iOS is offered no coupon', async () => {
  const { app } = await open(CheckoutKind.service, SERVICE, HOURLY, { search: { device: 'ios' } })
  expect(app.text()).not.toContain('优惠券')
})

test('on a birthday, coupons have to fit the birthday price', async () => {
  const course = { price: 9900, is_vip: 1, iscoupons: 1 }
  const { app } = await open(CheckoutKind.course, course, { mode: CourseMode.own }, { as: '13800000201' })
  expect(total(app)).toBe('79.20')
  await app.tap('优惠券')
  expect(app.query()).toEqual({ type: '4', price: '7920' })
})

test('a first order follows the minutes and the coupon from the picker', async () => {
  const coupons = [
    { id: 8, type: 8, title: '二十元券', price: 20 },
    { id: 9, type: 10, title: '体验一次', price: 0 },
  ]
  const replies = { '/my_use_coupons_list': { code: 1, response_data: { count: 2, keyong: coupons } } }
  const { app, choices } = await open(CheckoutKind.service, SERVICE, HOURLY, { as: NEWCOMER, replies })
  expect(total(app)).toBe('35.00')
  await app.tap('增加时长')
  expect(total(app)).toBe('70.00')

  await app.tap('优惠券')
  expect(app.query()).toEqual({ type: '1', price: '7000', member_id: '2', ready_second: '1' })
  await app.tap('二十元券')
  expect(total(app)).toBe('50.00')
  await app.tap('预约倾诉')
  await app.tap('预约时间')

  await app.tap('优惠券')
  expect(app.query()?.price).toBe('7000')
  await app.tap('体验一次')
  expect(total(app)).toBe('免费')
  expect(app.text()).not.toMatch(/咨询方式|咨询时长/)
  await app.tap('立即下单')
  expect(choices).toMatchObject([
    { type: 2, num: 120, zixun_type: 2, coupon_num: 20, first_order: 3000 },
    { type: 2, num: 60, zixun_type: 1, coupon_num: -1 },
  ])
})

test('a coupon leaves an order that has become too small for it', async () => {
  const keyong = [{ id: 8, type: 8, title: '满五十减二十', price: 20, use_price: 50 }]
  const replies = { '/my_use_coupons_list': { code: 1, response_data: { count: 1, keyong } } }
  const { app } = await open(CheckoutKind.service, SERVICE, HOURLY, { as: NEWCOMER, replies })
  await app.tap('增加时长')
  await app.tap('优惠券')
  await app.tap('满五十减二十')
  expect(total(app)).toBe('50.00')
  await app.tap('减少时长')
  expect([total(app), app.toast()]).toEqual(['35.00', '订单金额未达到优惠券的使用条件，请重新选择'])
})

test('a coupon that was chosen elsewhere is not judged by a page on which nothing is ordered', async () => {
  const stored = { coupon_num: 20, bargain_id: 1, coupon_least: 500 }
  const app = await startApp('/pages/Populardetails/index', { id: 6 }, { as: CLIENT, stored })
  expect([app.text(), app.toast()]).toEqual([expect.stringContaining('¥'), undefined])
})

test('a late member reply applies to the minutes that are shown', async () => {
  const vip = { code: 1, data: { isvip: 1, isfirst: 2, rebate: [{ rebate_bili: 8 }] } }
  const replies = { '/vip/isVip': () => new Promise(done => setTimeout(done, 1000, vip)) }
  const { app, choices } = await open(CheckoutKind.service, SERVICE, HOURLY, { replies })
  await app.tap('增加时长')
  expect(total(app)).toBe('100.00')
  await app.tap('立即下单')
  await app.wait(1000)
  expect(choices).toMatchObject([{ num: 120, discount: 2000 }])
  expect(total(app)).toBe('80.00')
  expect(app.text()).toContain('会员8折优惠节省20.00')
})

test('the agreement and the store come before the order', async () => {
  const md_affiliation_list = [...STORES.md_affiliation_list, { id: 8, name: '听松心理工作室' }]
  const { app, choices } = await open(CheckoutKind.service, SERVICE, { ...HOURLY, md_affiliation_list })
  await app.tap('已阅')
  await app.tap('立即下单')
  expect(app.toast()).toBe('请先同意协议')
  await app.tap('已阅')
  await app.tap('立即下单')
  expect(app.toast()).toBe('请选择门店')
  await app.tap('选择门店')
  await app.tap('确定')
  await app.tap('立即下单')
  expect(choices).toMatchObject([{ store_id: 7 }])
})

test('a single store is chosen already', async () => {
  const { app, choices } = await open(CheckoutKind.service, SERVICE, { ...HOURLY, ...STORES })
  await app.tap('立即下单')
  expect(choices).toMatchObject([{ store_id: 7 }])
})

test('a hypnosis centre’s counsellor takes neither coupon nor store', async () => {
  const { app, choices } = await open(CheckoutKind.service, SERVICE, { ...HOURLY, ...STORES, is_on_type: 3 })
  await app.tap('优惠券')
  expect(app.toast()).toBe('暂未开放')
  await app.tap('立即下单')
  expect(choices[0]).not.toHaveProperty('store_id')
})

test('a service that is blocked says why', async () => {
  const { app, choices } = await open(CheckoutKind.service, { is_free: 2, freetxt: '今日名额已满' })
  await app.tap('立即下单')
  expect([app.toast(), choices]).toEqual(['今日名额已满', []])
})

test('label slots cost by count and month', async () => {
  const { app, choices } = await open(CheckoutKind.labelSlots, { price: 1000 })
  for (const what of ['个数', '个数', '月数', '月数', '月数', '月数', '月数']) await app.tap(`增加${what}`)
  expect(total(app)).toBe('180.00')
  await app.tap('立即下单')
  expect(choices).toMatchObject([{ nums: 3, month: 6 }])
})

test('copies of a course are priced by the server, and the coupon comes off once', async () => {
  const replies = {
    '/getGiveProjectPrice': ({ number }: { number?: string }) => ({ code: 1, price: 4000 * Number(number), info: '批量价' }),
  }
  const { app, choices } = await open(
    CheckoutKind.course,
    { is_vip: 1 },
    { mode: CourseMode.copies, coupon_num: 10 },
    { as: ANCHOR, replies },
  )
  await app.tap('增加数量')
  expect([total(app), app.requests('/getGiveProjectPrice').length]).toEqual(['70.00', 2])
  app.reply('/getGiveProjectPrice', 'offline')
  await app.tap('增加数量')
  await app.tap('立即下单')
  expect(choices).toMatchObject([{ istype: 9, number: 2, discount: 0 }])
})

test('a birthday gift goes to the friend from the picker', async () => {
  const { app, choices } = await open(CheckoutKind.course, { is_vip: 1 }, { mode: CourseMode.birthdayGift })
  expect(total(app)).toBe('40.00')
  await app.tap('选择好友')
  await app.tap('可选')
  await app.tap('已选择一位好友')
  expect(app.text().match(/[可已]选/g)).toEqual(['已选', '可选', '可选'])
  await app.back()
  await app.tap('立即下单')
  expect(choices).toMatchObject([{ istype: 12, to_member_id: 201 }])
})

test('a sponsor enrols a student on a quota', async () => {
  const quotas = { md_affiliation_list: [{ label: '初阶名额', value: 4 }] }
  const { app, choices } = await open(CheckoutKind.enrolment, { is_belv: 1, is_minge: 1 }, quotas, { as: ANCHOR })
  await app.tap('选择名额')
  await app.tap('确定')
  expect(total(app)).toBe('免费')
  await app.tap('立即下单')
  expect(app.toast()).toBe('请输入学员姓名')
  await app.type('学员姓名', '许诺')
  await app.type('学员手机号码', '1390000000')
  await app.tap('立即下单')
  expect(app.toast()).toBe('请输入正确的手机号')
  await app.type('学员手机号码', '13900000000')
  await app.tap('立即下单')
  expect(choices).toEqual([{ type: 2, store_id: 4, tj_name: '许诺', tj_phone: '13900000000', zixun_333: 2 }])
})

test('a supervision gift offers the courses found for its phone, and forgets the phone', async () => {
  const { app, choices, phones, popup } = await open(CheckoutKind.supervisionGift, {}, STORES)
  for (const typed of ['13900000000', '1390000000', '13900000001']) await app.type('赠送人手机号', typed)
  expect(phones).toEqual(['13900000000', '13900000001'])
  popup.setaarray([{ label: '初阶督导', value: 3 }])
  await app.tap('选择课程')
  await app.tap('确定')
  await app.tap('立即下单')
  await app.tap('立即下单')
  expect(choices).toEqual([{ type: 47, coupon_num: 0, tj_phone: '', seek_mobile: '13900000001', store_id: 3 }])
  expect(app.toast()).toBe('请输入正确的手机号')
})
