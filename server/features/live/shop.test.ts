import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { orderPackage, orderService } from '@/features/counselling/ordering/api'
import { ownOrder } from '@/features/courses/purchase/api'
import * as api from '@/features/live/commerce/api'
import { enterPushedRoom } from '@/features/live/entry/api'
import { enrolInClass } from '@/features/courses/enrolment/api'
import { claimRoomCoupon, issueVoucher, orderRoomCoupon } from '@/features/live/vouchers/api'
import { PayType } from '@/features/money/payment/payTypes'
import { Refusal } from '@server/frame'
import { memberById } from '@server/world/account/members'
import { isEnrolled } from '@server/world/courses/enrolments'
import { offlineCourseById } from '@server/world/courses/offlineCourses'
import { beginShow, roomOf } from '@server/world/live/lives'
import { shelfOf } from '@server/world/live/shelves'
import { voucherById } from '@server/world/live/vouchers'
import { Def, grantCoupon } from '@server/world/money/coupons'
import { orders, settle } from '@server/world/orders/orders'
import { resetWorld } from '@server/world/state'
import { ask } from '@test/asking'

const [CLIENT, COUNSELLOR, ANCHOR, NEWCOMER] = [1, 2, 3, 4]
const ROOM = 'LiveRoom10000003'
const COURSE = { type: 3, item_id: 2 }
const FROM_CART = { is_live: 2, small_shop_id: ANCHOR }

beforeEach(() => {
  resetWorld()
  beginShow(roomOf(ANCHOR)!, 'pushed')
})

function pay(sn = '') {
  const outcome = settle(orders().get(sn)!, PayType.wechat)
  return outcome instanceof Refusal ? outcome.text : outcome.msg
}

describe('a shelf', () => {
  const listed = async (memberId: number, master: 1 | 2, type = 0) =>
    (await ask(memberId, api.roomGoods, { type, master, page: 1, limit: 100, member_id: ANCHOR, group_id: ROOM })).data?.length

  test('is changed by its anchor alone, who alone sees what is off it', async () => {
    for (const stranger of [CLIENT, 102]) expect((await ask(stranger, api.takeOffShelf, { ...COURSE, ins: 0 })).code).toBe(0)
    expect(await listed(CLIENT, 2)).toBe(10)
    await ask(ANCHOR, api.takeOffShelf, { ...COURSE, ins: 0 })
    expect([await listed(CLIENT, 2), await listed(CLIENT, 1), await listed(ANCHOR, 1), await listed(ANCHOR, 1, 3)]).toEqual([
      9, 9, 10, 1,
    ])
  })
})

describe('a flash sale', () => {
  const publish = (change: object = {}, memberId = ANCHOR) =>
    ask(memberId, api.setFlashSale, {
      ...COURSE,
      live_status: 1,
      roomnumber: ROOM,
      seckill_id: '',
      price: 9.9,
      num: 1,
      time: 2,
      ...change,
    })
  const order = async (memberId: number, fields: object = {}) =>
    (await ask(memberId, ownOrder, { project_id: 2, ...FROM_CART, ...fields })).response_data

  test.for([
    [{}, 102],
    [{ price: 199 }, ANCHOR],
    [{ price: -1 }, ANCHOR],
    [{ num: 1.5 }, ANCHOR],
    [{ time: 1441 }, ANCHOR],
    [{ type: 7, item_id: 13 }, ANCHOR],
  ] as const)('with %j from member %i is refused', async ([change, memberId]) => {
    expect([(await publish(change, memberId)).code, shelfOf(ANCHOR).some(entry => entry.sale)]).toEqual([0, false])
  })

  test('gives its price in its room only, whatever the order says, for as many pieces as it has', async () => {
    expect((await order(CLIENT, { is_seckill: 1 }))?.price).toBe(19_900)
    await publish()
    const [first, second, elsewhere] = [await order(CLIENT), await order(NEWCOMER), await order(CLIENT, { small_shop_id: 102 })]
    expect([first?.price, second?.price, elsewhere?.price]).toEqual([990, 990, 19_900])
    expect([pay(first?.sn), pay(second?.sn), (await order(NEWCOMER))?.price]).toEqual([
      '支付成功',
      '已售罄',
      // The newcomer's first order, as the room shows it.
      13_930,
    ])
  })

  test('ends with its time', async () => {
    vi.useFakeTimers({ toFake: ['Date'] })
    onTestFinished(() => void vi.useRealTimers())
    await publish()
    const placed = await order(CLIENT)
    vi.advanceTimersByTime(120_000)
    expect([pay(placed?.sn), (await order(CLIENT, { is_seckill: 1 }))?.price]).toEqual(['秒杀已结束，请重新下单', 19_900])
  })

  test('takes no coupon', async () => {
    await publish({ price: 150 })
    const { id } = grantCoupon(memberById(CLIENT)!, Def.course, true)
    expect((await order(CLIENT, { bargain_id: id }))?.price).toBe(15_000)
  })

  test('gives a piece for each unit of a consultation', async () => {
    const { type, id } = shelfOf(ANCHOR)[1]!
    await publish({ type, item_id: id, num: 3 })
    const hours = (count: number) =>
      ask(CLIENT, orderService, { ...FROM_CART, subscribe_id: id, advisory_type: 1, ready_second: count * 3600 })
    const [tooMany, first, second] = [await hours(4), await hours(2), await hours(2)]
    expect([tooMany.msg, pay(first.response_data?.sn), pay(second.response_data?.sn)]).toEqual([
      '秒杀仅剩3份',
      '支付成功',
      '秒杀仅剩1份',
    ])
  })

  test('prices consultations by the unit, and packages, without a member’s rate', async () => {
    const [, service, bundle] = shelfOf(ANCHOR)
    for (const { type, id } of [service!, bundle!]) await publish({ type, item_id: id, num: 2 })
    const placed = [
      await ask(COUNSELLOR, orderService, { ...FROM_CART, subscribe_id: service!.id, advisory_type: 1, ready_second: 7200 }),
      await ask(COUNSELLOR, orderPackage, { ...FROM_CART, package_id: bundle!.id, num: 1 }),
    ]
    expect(placed.map(answer => answer.response_data?.price)).toEqual([1980, 990])
  })
})

describe('a voucher', () => {
  const LAST = 2
  const enter = async (memberId: number) => (await ask(memberId, enterPushedRoom, { GroupId: ROOM, cipher: '' })).coupon
  const claim = async (memberId: number) => (await ask(memberId, claimRoomCoupon, { id: LAST })).code

  test('is issued by its anchor, claimed once by who is in the room, and listed until it is known to be gone', async () => {
    await enter(CLIENT)
    expect([(await ask(CLIENT, issueVoucher, { coupo_id: LAST, num: 0 })).code, await claim(CLIENT)]).toEqual([0, 0])
    await ask(ANCHOR, issueVoucher, { coupo_id: LAST, num: 0 })
    expect([await claim(COUNSELLOR), await claim(CLIENT), await claim(CLIENT)]).toEqual([0, 1, 0])
    expect([await enter(CLIENT), await enter(COUNSELLOR)]).toMatchObject([[{ is_receive: 1 }], [{ is_receive: 0 }]])
    expect([await claim(COUNSELLOR), await enter(NEWCOMER)]).toEqual([5, []])
  })

  test('that is sold can’t be claimed, and its last piece goes to who pays first', async () => {
    Object.assign(voucherById(LAST)!, { fen: 500, opensShow: true })
    await ask(ANCHOR, api.giveOpeningVouchers, { GroupId: ROOM, flowNumber: '', record_id: 0 })
    await enter(CLIENT)
    const order = async () =>
      (await ask(CLIENT, orderRoomCoupon, { coupon_id: LAST, buy_type: 1, seek_mobile: '', from_id: 0 })).response_data
    const [first, second] = [await order(), await order()]
    expect([await claim(CLIENT), pay(first?.sn), pay(second?.sn)]).toEqual([0, '支付成功', '来晚了，这张券已经领完了'])
  })
})

test.for([
  [301, 0, true],
  [303, 3, true],
  [304, 1, false],
] as const)('enrolling in class %i, which is held, free, or begun and not yet paid, answers %i', async ([id, code, enrolled]) => {
  expect((await ask(CLIENT, enrolInClass, { id, from_id: 0, type: 0, minge_222: 0 })).code).toBe(code)
  expect(isEnrolled(memberById(CLIENT), offlineCourseById(id)!)).toBe(enrolled)
})
