/** What decides a member's discounts. Rates are in tenths. */
import { formatTime } from '@/core/time'
import { friendsOf } from '../account/follows'
import { type Member, memberById } from '../account/members'
import { accountsOf } from '../account/persons'
import { orders } from '../orders/orders'
import { daysAgo, state } from '../state'
import { bills } from './wallet'

const FIRST_ORDER_RATE = 7
export const BIRTHDAY_RATE = 8

/** Member id to grade: 1 gold, 2 diamond, 5 the one that is only given. */
export const vipGrades = state(
  () =>
    new Map([
      [2, 1],
      [3, 2],
    ]),
)
const GRADE_RATES: Record<number, number> = { 1: 9, 2: 8 }
export const rateOfGrade = (gradeId = 0) => GRADE_RATES[gradeId] ?? 10
export const memberRate = (member: Member) => rateOfGrade(vipGrades().get(member.id))

export const sponsors = state(() => new Set([3]))

/** The `kind` of its bill. */
export const CONSULTATION_BILL = 1
/** How many consultations a member has paid for. One that was refunded in part counts, one refunded in full doesn't. */
export function paidConsultations(member: Member) {
  const accounts = accountsOf(member)
  const own = bills().filter(bill => bill.kind === CONSULTATION_BILL && accounts.includes(bill.member))
  return own.filter(({ sn = '' }) => orders().get(sn)?.status !== 'refunded').length
}

export function vipStateOf(member: Member) {
  const grade_id = vipGrades().get(member.id) ?? 0
  const rate = { rebate_bili: memberRate(member) }
  const isfirst = paidConsultations(member)
  return { isvip: Number(grade_id > 0), grade_id, isfirst, firstzk: FIRST_ORDER_RATE, rebate: [rate, rate, rate] }
}

/** These members have their birthday every day, so that there is always somebody to give a present to. */
const BORN_TODAY = [201, 203, 209]
export const hasBirthday = ({ id, birthday, gone }: Member) =>
  !gone && (BORN_TODAY.includes(id) || birthday.endsWith(formatTime(daysAgo(0), 'MM-DD')))

export const friendsWithBirthday = (member: Member) =>
  friendsOf(member.id)
    .flatMap(id => memberById(id) ?? [])
    .filter(hasBirthday)

export const birthdayOf = (member: Member) => ({
  is_birthday: Number(hasBirthday(member)),
  is_birthday_friend: Number(friendsWithBirthday(member).length > 0),
  rebate: [{ value: BIRTHDAY_RATE }],
})
