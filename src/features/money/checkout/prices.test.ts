import { expect, test } from 'vitest'
import { amountsOf, amountToPay, type Buyer, type Purchase } from './prices'
import { CheckoutKind, CourseMode, Entry } from './purchase'

function buyer(o: { rates?: number[]; first?: number; birthday?: 'own' | 'friend' }): Buyer {
  const rebate = (o.rates ?? [5, 5, 5]).map(rebate_bili => ({ rebate_bili }))
  return {
    vip: { isvip: o.rates ? '1' : '0', isfirst: o.first ? '0' : '3', firstzk: o.first ?? 7, rebate },
    birthday: {
      is_birthday: Number(o.birthday === 'own'),
      is_birthday_friend: Number(o.birthday === 'friend'),
      rebate: [{ value: 9 }],
    },
  }
}

const service = (price: number) => ({ kind: CheckoutKind.service, item: { price } })
const setMeal = (price: number, ready_second: number) => ({ kind: CheckoutKind.setMeal, item: { price, ready_second } })
const course = (mode: number, is_vip = 1) => ({ kind: CheckoutKind.course, item: { price: 19900, is_vip }, mode })
const member = { rates: [9.5, 8, 9] }
const firstOrder = buyer({ first: 7 })

/** The total, then the member, birthday and first-order savings. */
const cases: [string, Purchase, number[]][] = [
  ['a member’s set meal', { ...setMeal(29900, 60), buyer: buyer({ rates: [10, 10, 8] }) }, [23920, 5980, 0, 0]],
  [
    'a member’s first set meal: one hour at the first rate',
    { ...setMeal(30000, 120), buyer: buyer({ ...member, first: 8 }) },
    [24000, 3000, 0, 3000],
  ],
  ['a first set meal of 90 minutes', { ...setMeal(29900, 90), buyer: buyer({ first: 8 }) }, [25914, 0, 0, 3986]],
  [
    'a hypnosis centre gives no first rate',
    { ...setMeal(30000, 120), entry: Entry.hypnosisCentre, buyer: buyer({ ...member, first: 8 }) },
    [27000, 3000, 0, 0],
  ],
  ['a first consultation', { ...service(5000), buyer: firstOrder }, [3500, 0, 0, 1500]],
  ['two units of it', { ...service(5000), units: 2, buyer: firstOrder }, [7000, 0, 0, 3000]],
  ['and a coupon', { ...service(5000), units: 2, coupon_num: 20, buyer: firstOrder }, [5000, 0, 0, 3000]],
  ['a coupon above the price', { ...service(5000), coupon_num: 60 }, [0, 0, 0, 0]],
  ['a marker is no amount', { ...service(5000), coupon_num: -2 }, [5000, 0, 0, 0]],
  ['a member’s consultation', { ...service(6800), buyer: buyer(member) }, [6460, 340, 0, 0]],
  ['the member price is rounded up', { ...service(999), buyer: buyer(member) }, [950, 49, 0, 0]],
  [
    'a member’s course on the birthday',
    { ...course(CourseMode.own), buyer: buyer({ ...member, birthday: 'own' }) },
    [14328, 3980, 1592, 0],
  ],
  [
    'the same as a first order',
    { ...course(CourseMode.own), buyer: buyer({ ...member, first: 7, birthday: 'own' }) },
    [15920, 3980, 0, 0],
  ],
  [
    'a first course on the birthday',
    { ...course(CourseMode.own), buyer: buyer({ first: 7, birthday: 'own' }) },
    [17910, 0, 1990, 0],
  ],
  [
    'a member’s birthday gift',
    { ...course(CourseMode.birthdayGift), buyer: buyer({ ...member, birthday: 'friend' }) },
    [17910, 0, 1990, 0],
  ],
  ['anyone’s birthday gift', { ...course(CourseMode.birthdayGift), buyer: buyer({ birthday: 'friend' }) }, [17910, 0, 1990, 0]],
  [
    'a friend’s birthday is no discount for oneself',
    { ...course(CourseMode.own), buyer: buyer({ birthday: 'friend' }) },
    [19900, 0, 0, 0],
  ],
  [
    'a course outside the rates',
    { ...course(CourseMode.own, 0), buyer: buyer({ ...member, birthday: 'own' }) },
    [19900, 0, 0, 0],
  ],
]

test.for(cases)('%s', ([, purchase, expected]) => {
  const { total, discount, birthday, first_order } = amountsOf(purchase)
  expect([total, discount, birthday, first_order]).toEqual(expected)
})

test.for([
  [{ coupon_num: 20, discount: 500, first_order: 3000 }, {}, 4500],
  [{ coupon_num: -1 }, {}, 10000],
  [{ coupon_num: -2 }, { price: '' }, 10000],
  [{ coupon_num: 19.99 }, { price: null }, 8001],
  [{ coupon_num: 200 }, {}, 0],
  [{}, { isprice: '1', price: 700 }, 0],
  [{ coupon_num: 20 }, { price: '700' }, 700],
  [{}, { price: 0 }, 0],
] as const)('of 100.00 with %o and the order %o, %i fen are to pay', ([choice, order, fen]) => {
  expect(amountToPay(10000, choice, order)).toBe(fen)
})
