import { storeById } from '@server/world/stores/stores'
import { expect, test } from 'vitest'
import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'

const STATES = '/pages/min/Store-management/store-depend'
const DATA = '/pages/min/Store-management/store_datum'
const HOURS = '/pages/min/Store-management/openhours'
const PUBLIC = '/pages/min/Store-management/store_details'

test('a centre that its owner closes reads closed for everybody, and a refused switch stays where it was', async () => {
  const app = await startApp(STATES, { type: 1 }, { as: ANCHOR })
  app.reply('/revise_store_quality', { error_code: 1, error_msg: '服务繁忙' })
  await app.tap('知远催眠中心营业')
  expect([app.toast(), app.text().includes('(开)')]).toEqual(['修改失败', true])
  app.reply('/revise_store_quality', 'normal')
  await app.wait(600)
  await app.tap('知远催眠中心营业')
  expect([app.toast(), app.text().includes('(关)')]).toEqual(['暂不营业', true])
  await app.open(PUBLIC, { store_id: 1 })
  expect(app.text()).toContain('未营业')
})

test('only a group that has passed is edited; the others say how they stand', async () => {
  const app = await startApp(STATES, {}, { as: COUNSELLOR })
  await app.tap('周末倾听小组')
  expect([app.toast(), app.route()]).toEqual(['审核中', STATES])
  await app.wait(1000)
  await app.tap('解忧杂货小组')
  expect(app.toast()).toMatch(/^小组简介过于简单/)
  await app.wait(1000)
  await app.tap('静听小组')
  expect([app.route(), app.query()]).toEqual([DATA, { store_id: '3600' }])
})

test('a store keeps what is typed into its data, and needs a name', async () => {
  const app = await startApp(STATES, { type: 1 }, { as: ANCHOR })
  await app.open(DATA, { store_id: 1 })
  for (let left = 3; left > 0; left--) await app.tap('删除图片')
  await app.type('门店名称', '')
  await app.tap('保存')
  expect(app.toast()).toBe('门店名称不能为空')
  await app.type('门店名称', '知远安睡馆')
  for (const text of ['省市区', '上海', '确定', '保存']) await app.tap(text)
  expect(app.toast()).toBe('修改成功')
  expect(storeById(1)).toMatchObject({ name: '知远安睡馆', pictures: [], place: { city_name: '上海市', area_name: '黄浦区' } })
  await app.wait(1000)
  expect([app.route(), app.text().includes('知远安睡馆')]).toEqual([STATES, true])
})

test('hours that the server refuses go back, and are not called a success', async () => {
  const app = await startApp(HOURS, { store_id: 1 }, { as: ANCHOR })
  const choose = async (hour: string) => {
    for (const text of ['结束营业时间', hour, '确认']) await app.tap(text)
  }
  app.reply('/revise_store_quality', { error_code: 1, error_msg: '营业时间不合规' })
  await choose('20时')
  expect([app.toast(), app.text().includes('09:00--21:00')]).toEqual(['营业时间不合规', true])
  await app.tap('保存')
  expect(app.toast()).toBe('修改失败')
  app.reply('/revise_store_quality', 'normal')
  await choose('19时')
  expect(app.requests('/revise_store_quality').at(-1)?.fields).not.toHaveProperty('start_time')
  await app.tap('保存')
  expect([app.toast(), storeById(1)!.closes]).toEqual(['成功', '19:00'])
  await app.wait(1000)
  expect(app.route()).toBe(STATES)
})

test('a new region is stored at once, and without one nothing is saved', async () => {
  const app = await startApp('/pages/min/Store-management/checkCity', { store_id: 1 }, { as: ANCHOR })
  await app.tap('保存')
  expect(app.text()).toContain('请选择地址')
  for (const text of ['确定', '城市', '天津', '确定']) await app.tap(text)
  expect(storeById(1)!.place.city_name).toBe('天津市')
  await app.tap('保存')
  expect(app.toast()).toBe('修改地址成功')
})

test('nobody edits the store of somebody else', async () => {
  const app = await startApp(HOURS, { store_id: 1 }, { as: CLIENT })
  expect(app.text()).toContain('门店不存在')
})

test.for([
  [{ mddd: 1, mdzj: 1 }, '/pages/min/order/index', '韩立言未支付'],
  [{ mdzj: 1 }, '/pages/min/store-money/store-money', '4244.90'],
  [{ mdtc: 1 }, '/pages/min/newPage/fafangticheng', '发放提成韩立言'],
  [{}, '/pages/min/Store-management/attached', '2027-02-08韩立言'],
] as const)('with %o a chosen store opens %s', async ([flags, route, shown]) => {
  const app = await startApp('/pages/min/Store-management/store-mdlist', { type: 1, ...flags }, { as: ANCHOR })
  await app.tap('知远催眠中心')
  expect([app.route(), app.text()]).toEqual([route, expect.stringContaining(shown)])
})

test('a listening group is founded only by whom the server allows, a centre by everybody', async () => {
  const CENTRE = '/pages/min/authentication/certification'
  const app = await startApp('/pages/min/open-shop/open-shop', {}, { as: CLIENT })
  await app.tap('倾听小组认证')
  expect([app.toast(), app.routes().length]).toEqual(['成为咨询师满三个月后，才可以认证倾听小组', 1])
  await app.wait(1000)
  await app.tap('催眠中心认证')
  expect([app.route(), app.text()]).toEqual([CENTRE, expect.stringMatching(/^催眠中心认证/)])
})
