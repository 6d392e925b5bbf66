import { memberById } from '@server/world/account/members'
import { type Affiliation, affiliations, applyTo } from '@server/world/stores/affiliations'
import { daysAgo } from '@server/world/state'
import { storeById } from '@server/world/stores/stores'
import { expect, test } from 'vitest'
import { AffiliationState, askAffiliation, decideAffiliation, decideInGroup } from '@/features/stores/affiliation/api'
import { DepositKind } from '@/features/money/deposits/api'
import { ANCHOR, COUNSELLOR, startApp } from '@test/app'
import { ask } from '@test/asking'
import { payInCoins } from '@test/booking'
import { typePin } from '@test/paying'

const STORES = '/pages/min/newPage/guakaomendian'
const STORE = '小橡树家庭中心'

test('a store leaves the list only when its fee is paid, and then waits for review', async () => {
  const app = await startApp(STORES, {}, { as: ANCHOR })
  const apply = async () => {
    await app.tap('挂靠', 1)
    await app.tap('确定')
  }
  await apply()
  await app.tap('立即付款')
  await app.tap('模拟失败')
  await app.wait(1000)
  expect(app.text()).toContain(STORE)

  await apply()
  await payInCoins(app)
  await app.wait(1000)
  expect([app.text().includes(STORE), memberById(3)!.coins]).toEqual([false, 36_000])
  await app.tap('审核中')
  await app.tap('审核中', 1)
  expect([app.text().includes(STORE), app.toast()]).toEqual([true, '审核中不可操作'])
})

test('a store asks for no second yearly fee where one was paid among the deposits', async () => {
  const app = await startApp('/pages/min/setting/securityManage', { type: DepositKind.affiliation }, { as: ANCHOR })
  await app.tap('交纳保证金')
  await payInCoins(app)
  await app.open(STORES)
  await app.tap('挂靠', 1)
  await app.tap('确定')
  expect([app.text().includes(STORE), affiliations()[0], memberById(3)!.coins]).toMatchObject([
    false,
    { counsellorId: 3 },
    36_000,
  ])
})

test('cancelling ends the affiliation', async () => {
  const world = () => Object.assign(affiliations().at(-1)!, { counsellorId: 2, storeId: 3 })
  const app = await startApp(STORES, {}, { as: COUNSELLOR, world })
  await app.tap('已挂靠')
  await app.tap('取消挂靠')
  await app.tap('确定')
  expect([app.text().includes('暂无门店'), affiliations().some(one => one.counsellorId === 2)]).toEqual([true, false])
})

test("a commission goes from the owner's earnings to the chosen counsellor", async () => {
  const app = await startApp('/pages/min/newPage/fafangticheng', { store_id: 1 }, { as: ANCHOR })
  const payee = memberById(affiliations()[4]!.counsellorId)!
  const before = payee.amount
  await app.tap(payee.nickname)
  await app.tap('去发放')
  expect(app.query()).toEqual({ store_id: '1' })
  await app.type('请输入发放金额', '12')
  for (const text of ['立即发放', '确定', '收益支付', '立即付款']) await app.tap(text)
  await typePin(app)
  await app.wait(1500)
  expect([memberById(3)!.amount, payee.amount - before]).toEqual([1_520_000 - 1200, 1200])
  expect(app.route()).toBe('/pages/min/newPage/fafangticheng')
})

test('the payee is named by the server, not by the address', async () => {
  const infos = { id: 4, member_id: 111, nickname: '苏静宜' }
  const app = await startApp('/pages/min/newPage/givemoney', { store_id: 1, infos }, { as: ANCHOR })
  await app.tap('立即发放')
  expect(app.text()).toContain(`您确定要给${memberById(111)!.nickname}发放提成吗`)
})

test.for([
  [COUNSELLOR, 111, '12', '门店不存在'],
  [ANCHOR, 1, '12', '该咨询师未挂靠本门店'],
  [ANCHOR, 111, '', '请输入发放金额'],
] as const)('%s cannot pay %s "%s"', async ([as, member_id, amount, told]) => {
  const app = await startApp('/pages/min/newPage/givemoney', { store_id: 1, infos: { id: 4, member_id } }, { as })
  await app.type('请输入发放金额', amount)
  await app.tap('立即发放')
  await app.tap('确定')
  expect([app.toast(), app.text().includes('立即付款')]).toEqual([told, false])
})

test('a listening group is joined without a fee, once its owner has agreed', async () => {
  const GROUP = 3600
  const app = await startApp('/pages/min/subordinate/subordinate', {}, { as: ANCHOR })
  await app.tap('未挂靠')
  await app.tap('挂靠')
  expect([app.toast(), app.text().includes('静听小组')]).toEqual(['申请成功', false])
  await app.tap('审核中')
  expect(app.text()).toContain('静听小组')

  const aff_id = affiliations()[0]!.id
  const decided = { aff_id, status: AffiliationState.affiliated }
  expect((await ask(1, decideInGroup, decided)).error_msg).toBe('申请不存在')
  expect(await ask(2, decideInGroup, decided)).toMatchObject({ status: 1 })
  expect((await ask(2, decideInGroup, decided)).error_msg).toBe('该申请已处理')
  await app.open('/pages/www_md/items', { member_id: GROUP })
  expect(app.text()).toMatch(/小组成员.*陈知远/)
})

test('both sides see on their open page what the other has done', async () => {
  const counsellor = await startApp('/pages/min/subordinate/subordinate', {}, { as: ANCHOR })
  await ask(3, askAffiliation, { store_id: 3600, status: AffiliationState.waiting })
  await counsellor.tap('审核中')
  expect(counsellor.text()).toContain('静听小组')
  await counsellor.tap('已挂靠')
  await ask(2, decideInGroup, { aff_id: affiliations()[0]!.id, status: AffiliationState.affiliated })
  await counsellor.wait()
  expect(counsellor.text()).toContain('静听小组')

  const owner = await startApp('/pages/min/studio/guakao/guakao', { id: 3600 }, { as: COUNSELLOR })
  await owner.tap('待处理')
  await ask(3, askAffiliation, { store_id: 3600, status: AffiliationState.waiting })
  await owner.wait()
  expect(owner.text()).toContain('陈知远')
})

test('another province forgets the city and the districts of the one before', async () => {
  const app = await startApp('/pages/min/Store-management/sxcity', {}, { as: COUNSELLOR })
  const taps = async (...texts: string[]) => {
    for (const text of texts) await app.tap(text)
  }
  await taps('请选择要挂靠门店所在的地区', '北京', '北京市', '东城区', '四川', '确定')
  expect(app.requests('/getStore').at(-2)?.fields).toMatchObject({ city_id: '', area_id: '' })
  expect(app.all('article .name').map(name => name.textContent)).toEqual(['慢时光催眠馆'])
  await taps('四川-', '河北', '确定')
  expect([app.toast(), app.text().includes('慢时光催眠馆')]).toEqual(['当前地区暂无门店', true])
})

test('a centre is applied to and left from its card', async () => {
  const app = await startApp('/pages/min/Store-management/sxcity', {}, { as: ANCHOR })
  const standing = () => affiliations().find(one => one.counsellorId === 3 && one.storeId === 5)
  const card = () => app.all('article').find(one => one.textContent?.includes('慢时光催眠馆'))!
  await app.tap('申请挂靠')
  await app.tap('确定')
  await payInCoins(app)
  await app.wait(1000)
  expect([standing()?.status, card().textContent]).toEqual([AffiliationState.waiting, expect.stringContaining('审核中')])
  Object.assign(standing()!, { status: AffiliationState.affiliated, decided: daysAgo(0) })
  await app.open('/pages/min/Store-management/sxcity')
  await app.tap('取消挂靠')
  await app.tap('确定')
  expect([standing(), app.route()]).toEqual([undefined, '/pages/min/Store-management/sxcity'])
})

test('an application that is refused gives its fee back', async () => {
  const app = await startApp('/pages/min/Store-management/sxcity', {}, { as: ANCHOR })
  const before = memberById(3)!.coins
  await app.tap('申请挂靠')
  await app.tap('确定')
  await payInCoins(app)
  await app.wait(1000)
  const [{ id, storeId }] = affiliations() as [Affiliation]
  expect(memberById(3)!.coins).toBe(before - 50_000)
  await ask(storeById(storeId)!.ownerId, decideAffiliation, { aff_id: id, status: AffiliationState.refused })
  await app.wait()
  expect([memberById(3)!.coins, app.text().includes('未通过')]).toEqual([before, true])

  // An affiliation that was accepted and has ended doesn't show as refused.
  applyTo(storeById(storeId)!, { id: 3 })
  const { affiliated, ended } = AffiliationState
  const { id: second } = affiliations()[0]!
  for (const status of [affiliated, ended]) await ask(storeById(storeId)!.ownerId, decideAffiliation, { aff_id: second, status })
  await app.wait()
  expect(app.text()).not.toContain('未通过')
})

test('the own centres are listed with their state and term; each can be left there, and another joined', async () => {
  const app = await startApp('/pages/min/Store-management/goMain', {}, { as: '13800000111' })
  expect(app.text()).toMatch(/知远催眠中心.*挂靠时间：\d{4}-\d\d-\d\d-\d{4}/)
  for (const text of ['取消挂靠', '确定']) await app.tap(text)
  expect(app.text()).not.toContain('知远催眠中心')
  await app.tap('选择门店')
  expect(app.route()).toBe('/pages/min/Store-management/sxcity')
  const waiting = await startApp('/pages/min/Store-management/goMain', {}, { as: '13800000108' })
  expect(waiting.text()).toMatch(/知远催眠中心.*审核中/)
})
