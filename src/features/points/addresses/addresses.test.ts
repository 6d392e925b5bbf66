import { addresses } from '@server/world/points/addresses'
import { GOODS } from '@server/world/points/exchanges'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { deleteAddress, editAddress, makeDefault } from './api'

const LIST = '/pages/PointsMall/addressList'
const [home, mothers] = addresses().map(({ id }) => id)
const of = (member: number) => addresses().filter(one => one.member === member)

test('a new address is checked, saved with its region, and the first becomes the default', async () => {
  const app = await startApp(LIST, {}, { as: COUNSELLOR })
  expect(app.text()).toContain('暂无地址')
  await app.tap('新增地址')
  await app.type('请输入用户姓名', '苏静宜')
  await app.type('请填写收货人手机号', '12012345678')
  await app.type('街道，楼牌号', '文一路1号')
  await app.tap('确定')
  expect(app.toast()).toBe('请完整填写信息')
  await app.tap('所在地区')
  for (const step of ['浙江', '宁波市', '确定']) await app.tap(step)
  expect(app.text()).toContain('浙江 宁波市 海曙区')
  await app.tap('确定')
  expect([app.toast(), app.requests('addMyAddress').length]).toEqual(['手机号格式不正确', 0])

  await app.type('请填写收货人手机号', '13912345678')
  await app.tap('确定')
  await app.wait(1000)
  expect([app.route(), app.text()]).toEqual([
    LIST,
    expect.stringContaining('浙江-宁波市-海曙区-文一路1号苏静宜 13912345678默认配送地址'),
  ])
})

test('an edit keeps the region that wasn’t chosen again, and nothing private stands in the address bar', async () => {
  const app = await startApp(LIST, {}, { as: CLIENT })
  await app.tap('修改', 1)
  expect([app.query(), app.text()]).toEqual([{ type: '2' }, expect.stringContaining('浙江杭州市西湖区')])
  await app.type('街道，楼牌号', '文二路2号')
  await app.tap('确定')
  await app.wait(1000)
  expect(app.text()).toContain('浙江-杭州市-西湖区-文二路2号')
  expect(of(1)[0]?.detail).toBe('望京西路8号院3号楼1202')
})

test('another default replaces the old one and stands on the order right away', async () => {
  const app = await startApp('/pages/PointsMall/Immediate', { goods_id: GOODS[1]?.id }, { as: CLIENT })
  await app.tap('林晓')
  await app.tap('设置为配送地址')
  await app.tap('取消')
  expect(app.requests('setDefault')).toEqual([])
  await app.tap('设置为配送地址')
  await app.tap('确定')
  await app.wait(1000)
  expect([app.route(), app.text()]).toEqual(['/pages/PointsMall/Immediate', expect.stringContaining('林妈妈')])
  expect(of(1).map(({ isDefault }) => isDefault)).toEqual([false, true])
})

test('an address is deleted after a yes, and only by its owner', async () => {
  const app = await startApp(LIST, {}, { as: CLIENT })
  await app.tap('删除')
  await app.tap('确定')
  expect([app.toast(), of(1).map(({ id }) => id)]).toEqual(['删除成功', [mothers]])

  await startApp(LIST, {}, { as: COUNSELLOR })
  const fields = { name: '某人', mobile: '13912345678', province_id: 1, city_id: 2, area_id: 3, address_detail: '1号' }
  const codes = [
    (await deleteAddress({ address_id: home! })).code,
    (await makeDefault({ address_id: home! })).code,
    (await editAddress({ ...fields, address_id: home! })).code,
  ]
  expect([codes, of(1)[0]?.name]).toEqual([[0, 0, 0], '林晓'])
})
