import { memberById } from '@server/world/account/members'
import { couponsOf } from '@server/world/money/coupons'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { ask } from '@test/asking'
import { expect, test } from 'vitest'
import { bindCodes, claimByCode } from './api'

const PAGE = '/pages/Scan/claim'
const WALLET = '/pages/min/roll_package/index'
const TITLE = '线下心理沙龙代金券'

test('a code brings one voucher into the wallet, once', async () => {
  const app = await startApp(PAGE, { id: 1 }, { as: CLIENT })
  await app.type('请输入兑换码', '            ')
  await app.tap('领取到账户(0/50)')
  expect(app.toast()).toBe('请输入兑换码')
  expect(app.requests('claimCoupons')).toEqual([])

  await app.type('请输入兑换码', ' QN0001')
  await app.tap('领取到账户(0/50)')
  expect(app.toast()).toBe('领取成功')
  expect(app.text()).toContain('领取到账户(1/50)')
  expect(app.requests('claimCoupons')[0]?.fields.bianhao).toBe(' QN0001')
  expect(app.requests('couponsInfo').map(({ fields }) => fields.bianhao)).toEqual(['', ' QN0001'])
  await app.wait(1000)
  expect(app.route()).toBe(WALLET)
  expect(app.text()).toContain(TITLE)

  expect((await ask(2, claimByCode, { id: 1, bianhao: 'QN0001' })).msg).toBe('该兑换码已被领取')
  expect((await ask(2, claimByCode, { id: 2, bianhao: 'QN0002' })).msg).toContain('不存在')
  expect(couponsOf(memberById(2)!).some(({ definition }) => definition.title === TITLE)).toBe(false)
})

test('a refused code stays in its field', async () => {
  const app = await startApp(PAGE, { istype: 1 }, { as: CLIENT })
  expect(app.text()).toContain('绑定兑换码')
  await app.type('请输入兑换码', 'QN9999')
  await app.tap('领取到账户(0/50)')
  expect([app.toast(), (app.find('请输入兑换码') as HTMLInputElement).value]).toEqual([
    '兑换码不存在，请核对后重新输入',
    'QN9999',
  ])

  await ask(2, claimByCode, { id: 1, bianhao: 'QN0001' })
  await app.type('请输入兑换码', 'QN0001')
  await app.tap('领取到账户(0/50)')
  expect([app.toast(), app.text()]).toEqual(['该兑换码已被领取', expect.stringContaining('领取到账户(1/50)')])
})

test('a range of codes is tied to one shop', async () => {
  const app = await startApp(PAGE, { istype: 2 }, { as: COUNSELLOR })
  await app.tap('绑定兑换码')
  expect(app.toast()).toBe('请输入兑换码')
  await app.type('请输入开始兑换码', 'QN0003')
  await app.type('请输入结束兑换码', 'QN0005')
  await app.tap('绑定兑换码')
  expect(app.toast()).toBe('绑定成功')
  expect((app.find('请输入开始兑换码') as HTMLInputElement).value).toBe('')

  const bind = async (member: number, snum: string, end = '') => (await ask(member, bindCodes, { snum, enum: end })).msg
  expect(await bind(3, 'QN0005')).toBe('兑换码QN0005已绑定其他商城')
  expect(await bind(3, 'QN0007', 'QN0006')).toBe('结束兑换码不能小于开始兑换码')
  expect(await bind(1, 'QN0006')).toBe('请先开通高级会员')
})

test('on iOS there is no form', async () => {
  const app = await startApp(PAGE, { istype: 2 }, { as: COUNSELLOR, search: { device: 'ios' } })
  expect(app.all('input, form')).toEqual([])
})
