/** What one screen changes, every other one reads: each of these facts has a single record. */
import { beforeEach, expect, test } from 'vitest'
import { saveProfileTexts } from '@/features/account/profileTexts/api'
import { counsellorProfile } from '@/features/counselling/counsellors/api'
import { onlineService } from '@/features/counselling/services/api'
import { mySalons } from '@/features/courses/enrolled/api'
import { enrolInClass } from '@/features/courses/enrolment/api'
import { createActivityOrder } from '@/features/home/banners/api'
import { membershipCoupons } from '@/features/home/homeTab/api'
import { PayType } from '@/features/money/payment/payTypes'
import { finishConsultation } from '@/features/orders/records/api'
import { hotActivities } from '@/features/points/activities/api'
import { students } from '@/features/promotion/referrals/api'
import { storeDetail } from '@/features/stores/directory/api'
import { memberById } from '@server/world/account/members'
import { consultations, useUp } from '@server/world/counselling/consultations'
import { courseById, Sample } from '@server/world/courses/courses'
import { grantCourse } from '@server/world/courses/studies'
import { Def, grantCoupon } from '@server/world/money/coupons'
import { orders, settle } from '@server/world/orders/orders'
import { Seeded } from '@server/world/orders/seeds'
import { resetWorld } from '@server/world/state'
import { ask } from '@test/asking'

const [CLIENT, COUNSELLOR, NEWCOMER] = [1, 2, 4]
beforeEach(resetWorld)

test('a finished consultation counts for its counsellor and for its store', async () => {
  const figures = async () => {
    const { data } = await ask(CLIENT, counsellorProfile, { member_id: COUNSELLOR })
    const store = await ask(CLIENT, storeDetail, { store_id: 1 })
    return [Number(data?.help_count), parseInt(String(data?.sale_time)), Number(store.response_data?.help_count)]
  }
  const before = await figures()
  useUp(
    consultations().find(({ id }) => id === Seeded.inPerson)!,
    60,
  )
  await ask(CLIENT, finishConsultation, { id: Seeded.inPerson })
  expect(await figures()).toEqual(before.map(figure => figure + 1))
})

test("a service shows its counsellor's texts as they are now", async () => {
  const texts = { t_content: '陪你慢慢说', course: '先听，再问。', goodgroup: '20', hyyu: '' }
  await ask(COUNSELLOR, saveProfileTexts, texts)
  const { response_data } = await ask(CLIENT, onlineService, { id: '1002' })
  expect(response_data?.member).toMatchObject({ goodgroupinfo: ['恋爱中的伴侣'], course: '先听，再问。' })
})

test('whoever enrols in a salon finds it among their salons', async () => {
  await ask(NEWCOMER, enrolInClass, { id: 303 })
  const { response_data } = await ask(NEWCOMER, mySalons, {})
  expect(response_data?.list).toMatchObject([{ title: '父母成长沙龙', status: 1, address: expect.stringMatching(/^广州/) }])
})

test("whoever has a course is among its teacher's students", async () => {
  grantCourse(NEWCOMER, courseById(Sample.grouped)!)
  expect((await ask(COUNSELLOR, students, {})).data?.[0]).toMatchObject({ member_id: NEWCOMER })
})

test('the home tab announces a membership coupon that is in the wallet, once', async () => {
  const told = async () => (await ask(NEWCOMER, membershipCoupons, undefined)).data?.count
  expect(await told()).toBe(0)
  grantCoupon(memberById(NEWCOMER)!, Def.membership)
  expect([await told(), await told()]).toEqual([1, 0])
})

test('a paid registration counts for its activity', async () => {
  const registered = async () =>
    (await ask(CLIENT, hotActivities, undefined)).response_data?.find(({ title }) => title === '正念周末营')?.signup as number
  const before = await registered()
  const sent = { active_id: '2', my_name: '林晓', my_mobile: '13800000001', province_id: 1, city_id: 2, area_id: 3 }
  const { response_data } = await ask(CLIENT, createActivityOrder, sent)
  settle(orders().get(response_data!.lists)!, PayType.wechat)
  expect(await registered()).toBe(before + 1)
})
