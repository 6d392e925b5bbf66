import { expect, test } from 'vitest'
import { type Estimated, estimateOf } from './estimate'

const rebate = [{ rebate_bili: 9 }, { rebate_bili: 8 }, { rebate_bili: 5 }]
const buyer = (isvip: number, isfirst: number) => ({ isvip, isfirst, firstzk: 5, rebate })
const [member, newMember, newcomer] = [buyer(1, 3), buyer(1, 0), buyer(0, 0)]

test.for<[string, Partial<Estimated>, discount: number, first: number, total: number]>([
  ["a member's consultation", { group: 'consultation', vip: member }, 3000, 0, 27_000],
  ["a member's course", { group: 'course', vip: member }, 6000, 0, 24_000],
  ["a member's first package", { group: 'package', vip: newMember }, 15_000, 0, 15_000],
  ["a member's first course", { group: 'course', vip: newMember }, 6000, 15_000, 9000],
  ["a member's first platform course", { group: 'platformCourse', vip: newMember }, 6000, 0, 24_000],
  ["a newcomer's platform course", { group: 'platformCourse', vip: newcomer }, 0, 15_000, 15_000],
  ['a first consultation of 90 minutes', { group: 'consultation', vip: newMember, minutes: 90 }, 3000, 10_000, 17_000],
  ['a first course of 90 minutes', { group: 'course', vip: newcomer, minutes: 90 }, 0, 15_000, 15_000],
  ['two units with a coupon', { group: 'consultation', vip: newMember, units: 2, coupon_num: 5 }, 6000, 30_000, 23_500],
  ['goods without rates', { vip: newMember }, 0, 0, 30_000],
  ['a coupon that is no amount', { coupon_num: -1 }, 0, 0, 30_000],
  ['a coupon above the price', { coupon_num: 500 }, 0, 0, 0],
])('%s at 300.00', ([, purchase, discount, first_order, total]) => {
  expect(estimateOf({ price: 30_000, ...purchase })).toMatchObject({ discount, first_order, total })
})
