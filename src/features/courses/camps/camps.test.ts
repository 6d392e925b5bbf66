import { enrolmentsOf, places } from '@server/world/courses/enrolments'
import { memberById } from '@server/world/account/members'
import { CLIENT, startApp } from '@test/app'
import { checkOut } from '@test/paying'
import { expect, test } from 'vitest'

const CAMP = '/pages/min/Du/online_healing_camp/online_healing_camp'
const ENROL = 'addOrderDataV1'

test('a camp is found, and a place pays for it; its sharer is named', async () => {
  const app = await startApp('/pages/min/Du/healingCamp/healingCamp', {}, { as: CLIENT })
  expect(app.text()).not.toContain('情绪急救营')
  await app.tap('查看详情')
  expect([app.route(), app.query()]).toEqual([CAMP, { open_id: '1' }])

  await app.open(CAMP, { open_id: 1, from_member_id: 2 })
  await app.tap('立即报课')
  expect(app.text()).toMatch(/使用名额\s*X1 初阶名额/)
  expect(app.text()).not.toContain('共计')
  await checkOut(app)
  expect(app.requests(ENROL)).toMatchObject([{ fields: { id: '7140', from_id: '2', type: '0', minge_222: '1' } }])
  await app.wait(300)
  expect(app.text()).toContain('恭喜你，报课成功！')
  await app.tap('确定')
  await app.wait(400)
  expect(app.route()).toBe('/pages/min/Organizer/order_m/order_m')
  expect(enrolmentsOf(memberById(1)!)[0]!.detail.course.title).toBe('21天疗愈成长营')
  expect(places().find(({ owner }) => owner === 1)!.left).toBe(0)
  // A camp isn't a class: its row offers to cancel the seat, but not to rebook it.
  expect(app.text()).toMatch(/21天疗愈成长营\s*¥199.00免费\s*[-\d]+ 20:00\s*取消报课报课时间/)
  await app.open(CAMP, { open_id: 1 })
  expect(app.text()).toContain('已报课')
  expect(app.text()).not.toContain('立即报课')
})

test('an order of 0 that waits for its payment asks for the PIN alone, and blank lines are no paragraphs', async () => {
  const info = { project_id: 7142, title: '亲子和解营', time: '3月9日', about: '第一段\n\n  \r\n第二段', minge: 0 }
  const replies = { liaoyuyingInfo: { code: 1, info }, [ENROL]: { code: 1, orderno: 'X', quarni_price: '0' } }
  const app = await startApp(CAMP, { open_id: 3 }, { as: CLIENT, replies })
  expect(app.all('section p').map(line => line.textContent)).toEqual(['开课时间：3月9日', '第一段', '第二段'])
  await app.tap('立即报课')
  await checkOut(app)
  expect(app.text()).toContain('输入支付密码')
  expect(app.text()).not.toMatch(/微信支付|报课成功/)
})
