import { decide } from '@server/reviews'
import { SMS_CODE } from '@server/world/account/members'
import { publicStores, stores } from '@server/world/stores/stores'
import { type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { sentTwice } from '@test/network'
import { phone, picture } from '@test/phone'
import { expect, test } from 'vitest'
import { applyForStore } from './api'

const OPEN_SHOP = '/pages/min/open-shop/open-shop'
const SUCCESS = '/pages/min/authentication/success'

async function upload(app: App, box: string, count = 1) {
  phone.willChoose(...Array.from({ length: count }, () => picture()))
  await app.tap(box)
  await app.wait(300)
}
async function taps(app: App, ...texts: string[]) {
  for (const text of texts) await app.tap(text)
}

/** Each complaint, then what mends it; the last is the success. */
async function walk(app: App, button: string, steps: [string, () => Promise<unknown>][]) {
  for (const [complaint, mend] of steps) {
    await app.tap(button)
    expect(app.toast()).toBe(complaint)
    await mend()
  }
}

async function addTags(app: App, ...tags: string[]) {
  for (const [index, tag] of tags.entries()) {
    await app.tap('添加标签')
    await app.type(`标签${index + 1}`, tag)
  }
}

test.for([
  ['请输入手机号', '手机号不能为空'],
  ['请输入验证码', '验证码不能为空'],
] as const)('%s, left empty: %s', async ([field, told]) => {
  const app = await startApp('/pages/min/authentication/certification', {}, { as: CLIENT })
  app.find(field).focus()
  app.find(field).blur()
  expect(app.toast()).toBe(told)
})

test('a hypnosis centre is applied for, and found once it has passed', async () => {
  const app = await startApp(OPEN_SHOP, {}, { as: CLIENT })
  await app.tap('催眠中心认证')
  await walk(app, '提交', [
    ['店铺名称不能为空', () => app.type('请输入门店名称', '晓梦催眠中心')],
    ['请选择省市区', () => taps(app, '省市区', '确定')],
    ['请输入具体位置', () => app.type('请输入具体位置', '青禾路 1 号')],
    ['请输入门店服务电话', () => app.type('请输入门店服务电话', '075512345678')],
    ['请输入开始的营业时间', () => taps(app, '开始营业时间', '确认')],
    ['请输入结束的营业时间', () => taps(app, '结束营业时间', '确认')],
    ['请输入正确的加盟码', () => app.type('请输入加盟码', 'BV-2026')],
    ['咨询室的数量不能为空', () => app.type('请输入咨询室个数', '3')],
    ['手机号不能为空', () => app.type('请输入手机号', CLIENT)],
    ['验证码不能为空', () => app.type('请输入验证码', SMS_CODE)],
    ['请上传营业执照', () => upload(app, '营业执照')],
    ['请上传完整的门店照片', () => upload(app, '添加图片', 2)],
    ['请上传完整的门店照片', () => upload(app, '添加图片')],
    ['认证留言不能为空', () => app.type('门店介绍', '安静的小院')],
    ['请勾选已阅按钮', () => app.tap('已阅')],
  ])
  await addTags(app, '茶点', ' ', '停车')
  app.reply('store_quality', sentTwice(applyForStore))
  await app.tap('提交')
  expect([app.routes(), app.text()]).toEqual([[OPEN_SHOP, SUCCESS], expect.stringContaining('您的门店认证正在审核中…')])
  const { fields } = app.requests('store_quality')[0]!
  expect(fields).toMatchObject({
    store_type: '1',
    franchise_code: 'BV-2026',
    phone: '075512345678',
    tag_ids: '茶点,停车',
    area_id: '3',
  })

  const store = stores().at(-1)!
  expect([store.name, store.pictures.length, publicStores().includes(store)]).toEqual(['晓梦催眠中心', 3, false])
  decide('store', store.id)
  expect(publicStores()).toContain(store)
})

test('a wrong number is told as soon as its field is left', async () => {
  const app = await startApp('/pages/min/authentication/certification', {}, { as: CLIENT })
  await app.type('请输入手机号', '1380000')
  app.find('请输入手机号').dispatchEvent(new Event('blur'))
  expect(app.toast()).toBe('手机号输入错误')
})

test('a ninth tag is not taken; an offline store needs one that says something', async () => {
  const app = await startApp('/pages/min/authentication/store', {}, { as: CLIENT })
  await addTags(app, ...'        ')
  await app.tap('添加标签')
  expect([app.toast(), app.all('input[placeholder=免费茶点]').length]).toEqual(['标签最多8个，请慎重填写', 8])
  await walk(app, '提交认证', [
    ['请先同意协议', () => app.tap('已阅')],
    ['门店名称不能为空', () => app.type('请输入门店名称', '晓梦心理')],
    ['请选择省市区', () => taps(app, '省市区', '确定')],
    ['请输入具体位置', () => app.type('请输入具体位置', '青禾路 1 号')],
    ['请选择开始营业时间', () => taps(app, '开始营业时间', '确认')],
    ['请选择结束营业时间', () => taps(app, '结束营业时间', '确认')],
    ['请输入门店服务电话', () => app.type('请输入门店服务电话', '4001234567')],
    ['验证码不能为空', () => app.type('请输验证码', '000000')],
    ['请添加服务标签', () => app.type('标签3', '茶点')],
    ['营业执照未上传', () => upload(app, '营业执照')],
    ['请上传门店相关照片', () => upload(app, '添加图片')],
    ['请填写简介', () => app.type('门店介绍', '安静的小院')],
    ['认证失败：验证码错误', () => app.type('请输验证码', SMS_CODE)],
  ])
  await app.tap('提交认证')
  expect(app.route()).toBe(SUCCESS)
})

test('a listening group goes back to where it was applied for; a yes without a record is none', async () => {
  const app = await startApp(OPEN_SHOP, {}, { as: COUNSELLOR })
  await app.tap('倾听小组认证')
  await walk(app, '提交认证', [
    ['请先同意协议', () => app.tap('已阅')],
    ['倾听小组名称不能为空', () => app.type('请输入倾听小组名称', '夜航')],
    ['验证码不能为空', () => app.type('请输验证码', SMS_CODE)],
    ['请上传倾听小组头像', () => upload(app, '倾听小组头像')],
    ['请填写倾听小组简介', () => app.type('倾听小组简介', '夜里也有人在')],
  ])
  app.reply('store_quality', { status: 1 })
  await app.tap('提交认证')
  expect(app.toast()).toMatch(/^认证失败：/)
  app.reply('store_quality', 'normal')
  await app.tap('提交认证')
  expect(app.toast()).toBe('已成功,待审核')
  await app.wait(2000)
  expect([app.route(), stores().at(-1)!.place.city_name]).toEqual([OPEN_SHOP, '北京市'])
})
