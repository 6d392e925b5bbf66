import { memberById } from '@server/world/account/members'
import { couponsOf } from '@server/world/money/coupons'
import { CLIENT, showPart, startApp } from '@test/app'
import { phone } from '@test/phone'
import { expect, test, vi } from 'vitest'
import { h, ref } from 'vue'
import { routeText } from '@/platform/routes'
import { storage } from '@/platform/storage'
import type { CouponRecord } from './api'
import Coupon from './Coupon.vue'
import CouponOffer from './CouponOffer.vue'
import HeldCoupon from './HeldCoupon.vue'
import { choiceValue } from './kinds'
import { placeOf, WALLET } from './spending'

const PICKER = '/pages/new_counsel/consult/c-page'
const coupon = (own: Partial<CouponRecord>): CouponRecord => ({ id: 1, type: 1, title: '券', price: '20', use_price: 50, ...own })

test.for([
  [{ type: 10 }, -1],
  [{ type: 9, coupon_id: 106 }, -2],
  [{ type: '13', coupon_id: '107' }, -1],
  [{ type: 13, coupon_id: 75 }, 20],
  [{ type: 1, coupon_id: 75 }, -1],
  [{ type: 1, coupon_id: 4 }, 20],
] as const)('choosing %o leaves %i', ([own, value]) => {
  expect(choiceValue(coupon(own))).toBe(value)
})

test.for([
  [{ type: 4, xian: 1 }, 'ConsultationDiscounts?istype=98'],
  [{ type: 4, xian: '2' }, 'istype=7'],
  [{ type: 5 }, 'min_price=50'],
  [{ type: 10, from_id: 2 }, 'member_id=2&tab_index=3'],
  [{ type: 14, coupon_id: 108 }, 'NewEvaluation/index'],
  [{ type: 14 }, 'Tarotconsultant'],
] as const)('%o is spent at %s', ([own, address]) => {
  expect(routeText(...placeOf(coupon(own))!)).toContain(address)
})

test('the wallet pages on, and reads each tab anew', async () => {
  const app = await startApp(WALLET, {}, { as: CLIENT })
  await app.scrollToEnd()
  expect(app.all('article')).toHaveLength(12)
  app.reply('/my_coupons_list', { code: 1, response_data: { count: 0, lists: '' } })
  for (const tab of ['连麦券', '全部', '连麦券']) await app.tap(tab)
  expect(app.text()).toContain('看优惠券')
  const asked = app.requests('/my_coupons_list').map(({ fields }) => `${fields.type}/${fields.page}/${fields.num}`)
  expect(asked).toEqual(['0/1/10', '0/2/10', '14/1/10', '0/1/10', '14/1/10'])
})

test('a coupon can be spent until the end of the day that it names', async () => {
  const app = await startApp(WALLET, {}, { as: CLIENT })
  const shown = /新人见面礼\s*(\d+)-(\d+)-(\d+) 到期/
  const [year, month, day] = shown.exec(app.text())!.slice(1).map(Number)
  const held = () => couponsOf(memberById(1)!).some(({ definition }) => definition.title === '新人见面礼')
  vi.setSystemTime(new Date(year!, month! - 1, day, 23, 59))
  expect(held()).toBe(true)
  vi.setSystemTime(new Date(year!, month! - 1, day! + 1))
  expect(held()).toBe(false)
})

test('a voucher opens no page: its code is copied, and its rule leads to the referrer', async () => {
  const app = await startApp(WALLET, {}, { as: CLIENT })
  await app.tap('代金券')
  await app.tap('线下工作坊代金券')
  await app.tap('去使用')
  await app.tap('确定')
  expect(app.toast()).toBe('编码复制成功')
  expect(String(phone.copied)).toMatch(/DJ\d+/)

  await app.tap('说明')
  expect(app.text()).toContain('由推荐人为您登记')
  await app.tap('确定')
  expect([app.routes(), app.text()]).toEqual([
    [WALLET, '/pages/min/yisuse/lianxiren'],
    expect.stringMatching(/^我的推荐人苏静宜/),
  ])
})

test('the picker stores a usable coupon and goes back; an unusable one does nothing', async () => {
  const app = await startApp(WALLET, {}, { as: CLIENT })
  await app.open(PICKER, { type: 1, price: 10000, member_id: 2, is_coupon: 1 })
  expect(app.text()).toMatch(/体验券.*无门槛一对一咨询体验.*可使用券.*新人见面礼.*不可使用券.*安心咨询券/)
  await app.tap('安心咨询券')
  expect(storage.get('bargain_id')).toBeUndefined()
  await app.tap('一对一咨询体验')
  expect([app.route(), storage.get('coupon_num'), storage.get('bargain_id')]).toEqual([WALLET, -1, 3])
})

test.for([
  ['a class', { is_class: 1 }, /可使用券.*成长课程券.*代金券.*不可使用券.*安心咨询券/],
  ['an online course', {}, /可使用券.*成长课程券.*不可使用券.*代金券/],
] as const)('vouchers and course coupons for %s', async ([, kind, shown]) => {
  const app = await startApp(PICKER, { type: 4, price: 48_000, ...kind }, { as: CLIENT })
  expect(app.text()).toMatch(shown)
})

test('the picker takes no price without a type, and pages by the count', async () => {
  const page = { code: 1, response_data: { count: 25, keyong: [coupon({})] } }
  const app = await startApp(PICKER, { price: 900 }, { as: CLIENT, replies: { '/my_use_coupons_list': page } })
  for (let turn = 0; turn < 4; turn++) await app.scrollToEnd()
  const asked = app.requests('/my_use_coupons_list').map(({ fields }) => fields)
  expect(asked).toMatchObject(['1', '2', '3'].map(page => ({ page, type: '0', price: '0', from_id: '0' })))
  expect(asked[0]).not.toHaveProperty('appraisal_id')
  expect(app.text()).not.toMatch(/体验券|不可使用券/)
})

test.for([
  ['to give', { used_count: 2 }, '赠送', ['give']],
  ['to give', { type: 7 }, '赠送', ['give']],
  ['received', { status: 1 }, '使用', ['use']],
  ['received', { status: '3' }, '已过期', []],
] as const)('on the gift page, %s with %o has the button %s', async ([place, own, button, expected]) => {
  const heard: string[] = []
  const app = await showPart(() =>
    h(HeldCoupon, { coupon: coupon(own), place, onGive: () => heard.push('give'), onUse: () => heard.push('use') }),
  )
  await app.tap(button)
  expect([heard, app.text().includes('赠送记录')]).toEqual([expected, 'used_count' in own])
})

test('the award cuts long titles, labels by kind, and is sealed again at each opening', async () => {
  const popup = ref<InstanceType<typeof Coupon>>()
  const msg = [coupon({ title: '一二三四五六七八', mode: 8 }), coupon({ title: '一二三四五六七', type: 13 })]
  const app = await showPart(() => h(Coupon, { ref: popup, msg, price: 40 }))
  popup.value!.onShowBox()
  await app.wait()
  await app.tapMask()
  await app.tap('開，拆开')
  await app.wait(1000)
  expect(app.all('li').map(row => row.textContent)).toEqual([
    '一二三四五六七...双11膨胀优惠券¥20满50可用',
    '一二三四五六七¥20满50可用',
  ])
  popup.value!.onShowBox()
  await app.wait()
  expect(app.text()).toContain('40元优惠券')
})

test.for([
  [{ code: 1 }, undefined, true],
  [{ code: 0, msg: '已领取过' }, '已领取过', false],
] as const)('an offered coupon whose claim is answered %o', async ([reply, told, leadsOn]) => {
  const GIFTS = '/pages/min/poster/courseGifts/courseGifts'
  const popup = ref<InstanceType<typeof CouponOffer>>()
  const app = await showPart(() => h(CouponOffer, { ref: popup }), { as: CLIENT, replies: { '/receptionCoupon': reply } })
  popup.value!.couponShow({ text: '送你一张券', couponId: 10, from_id: 2 })
  await app.wait()
  await app.tap('立即领取')
  expect(app.requests('/receptionCoupon')[0]?.fields).toMatchObject({ id: '10', from_id: '2' })
  expect([app.toast(), app.route() === GIFTS && app.text().startsWith('代金券赠送')]).toEqual([told, leadsOn])
  expect(app.text()).not.toContain('送你一张券')
})
