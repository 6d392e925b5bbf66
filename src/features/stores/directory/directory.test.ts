import { expect, test } from 'vitest'
import { type App, CLIENT, startApp } from '@test/app'
import { phone } from '@test/phone'

const begin = () => startApp('/pages/min/newPage/somnarazhongxin', {}, { as: CLIENT })
const asked = (app: App) => app.requests('/store_list').at(-1)?.fields
const names = (app: App) => app.all('article .name').map(name => name.textContent)

async function taps(app: App, ...texts: string[]) {
  for (const text of texts) await app.tap(text)
}

test('the nearest centre comes first, and the position goes only with that order', async () => {
  const app = await begin()
  phone.position = { latitude: 30.66, longitude: 104.07 }
  await taps(app, '排序', '距离优先')
  expect(names(app)[0]).toBe('慢时光催眠馆')
  await taps(app, '距离优先', '销量优先')
  expect(asked(app)).toMatchObject({ order: '1', latitude: '', longitude: '' })
})

test('without a position the list does not claim to be sorted by distance', async () => {
  const app = await begin()
  phone.position = null
  await taps(app, '排序', '距离优先')
  expect([app.toast(), asked(app)?.order]).toEqual(['定位失败，无法按距离排序', ''])
  expect(app.text()).not.toContain('距离优先')
})

test('a region and a keyword narrow the list, and a pull forgets both', async () => {
  const app = await begin()
  await app.type('请输入要搜索的内容...', '若溪')
  await taps(app, '地区', '北京', '北京市')
  await app.tap('不限', 2)
  expect(asked(app)).toMatchObject({ store_type: '1', province_id: '1', city_id: '2', area_id: '0', keywords: '若溪' })
  expect(names(app)).toEqual(['若溪催眠工作室'])
  await app.pullDown()
  expect([names(app).length, app.text().includes('地区')]).toEqual([4, true])
})

test('where no centre fits, the whole list is one tap away', async () => {
  const app = await begin()
  await taps(app, '地区', '北京', '北京市')
  await app.tap('不限', 2)
  await app.type('请输入要搜索的内容...', '海边')
  await app.tap('搜索')
  expect(app.text()).toContain('没有找到“北京 北京市 海边”的结果')
  await app.tap('查看全部')
  expect(names(app)).toHaveLength(4)
})

test('a face opens its counsellor as one of that centre', async () => {
  const app = await begin()
  await app.tap('查看咨询师')
  expect(app.query()).toEqual({ member_id: '111', store_id: '1', sss_sss: '888' })
})
