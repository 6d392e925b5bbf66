import { memberById } from '@server/world/account/members'
import { servicesOf } from '@server/world/counselling/counsellors'
import { depositsOf } from '@server/world/money/deposits'
import { ANCHOR, type App, COUNSELLOR, startApp } from '@test/app'
import { fillAsTold, pick } from '@test/forms'
import { phone, picture } from '@test/phone'
import { expect, test } from 'vitest'
import { storedPicks } from '@/features/counselling/slots/storedGrid'
import { DEPOSIT_PAGE } from './gate'

const FORM = '/pages/counsel/releaseCounsel/index'
const RELEASE = '/subscribe/subscribe/add_subscribe'

async function upload(app: App) {
  phone.willChoose(picture())
  await app.tap('上传展示图片')
}

async function pickSlot(app: App) {
  await app.tap('预约时间')
  await app.wait(500)
  await app.tap('20:00-21:00')
  await app.tap('确定')
  await app.wait(500)
}

const fillInPerson = (app: App) =>
  fillAsTold(app, '提交', [
    ['标题不能为空', () => app.type('请输入标题', '小院面谈')],
    ['咨询分类不能为空', () => pick(app, '咨询分类')],
    ['咨询分类标签不能为空', () => pick(app, '分类标签')],
    ['咨询时间不能为空', () => pickSlot(app)],
    ['价格不能为空或小于0', () => app.type('最低(500元/小时)', '12.5')],
    ['咨询简介不能少于5字', () => app.type('请输入咨询介绍', '四个字啊')],
    ['咨询简介不能少于5字', () => app.type('请输入咨询介绍', '正好五个字')],
    ['展示图不能为空', () => upload(app)],
    ['电话不能为空', () => app.type('未填写', '23900001111')],
    ['电话有误', () => app.type('未填写', '13900001111')],
    ['地区不能为空', () => pick(app, '工作室所在地')],
    ['地址不能为空', () => app.type('您现在的详细地址', '青禾路 1 号')],
  ])

test('an in-person service is checked in order, and published with its studio and times', async () => {
  const app = await startApp(FORM, { project_type: 4 }, { as: ANCHOR })
  expect(app.text()).toMatch(/^线下发布(?!.*咨询类型)/)
  await fillInPerson(app)
  expect(servicesOf(3).at(-1)).toMatchObject({
    price: 1250,
    concernIds: [11],
    studio: { mobile: '13900001111', city: '北京市', address: '青禾路 1 号' },
    ownTimes: [{ day: '2026-03-07', time: ['20:00-21:00'] }],
  })
  await app.wait(500)
  expect([app.route(), storedPicks()]).toEqual(['/pages/home/index', []])
})

test("a refusal for want of a deposit leads to the deposit of the service's own kind", async () => {
  const replies = { [RELEASE]: { error_code: 113014, error_msg: '保证金不足' } }
  const app = await startApp(FORM, { project_type: 4 }, { as: ANCHOR, replies })
  await fillInPerson(app)
  expect(app.toast()).toBe('保证金不足')
  await app.wait(1100)
  expect([app.route(), app.query()]).toEqual([DEPOSIT_PAGE, { type: '2' }])
})

test('with a fixed class its tags are offered at once, and an instant service needs no times', async () => {
  const app = await startApp(FORM, { project_type: 5, class_id: 2, open_name: '婚恋咨询' }, { as: COUNSELLOR })
  expect(app.find('咨询分类').closest('button')).toBeNull()
  await pick(app, '分类标签')
  await app.type('请输入标题', '聊聊关系')
  await app.type('最低(500元/小时)', '88')
  await app.type('请输入咨询介绍', '慢慢说就好')
  await upload(app)
  await fillAsTold(app, '提交', [['未选择咨询类型', () => app.tap('即刻咨询')]])
  expect(app.requests(RELEASE).map(one => one.fields)).toMatchObject([
    { type: '1', class_id: '2', c_class_id: '21', advisory_type: '1', time_range: '', project_type: '5' },
  ])
})

test('an unpaid deposit is asked for at every show; who declines leaves the form', async () => {
  const world = () => void (depositsOf(memberById(2)!)[1] = 0)
  const app = await startApp('/pages/home/search/search', {}, { as: COUNSELLOR, world })
  await app.open(FORM, { project_type: 1 })
  await app.wait(500)
  expect(app.text()).toContain('为了用户的权益发布前需要交纳咨询保证金￥500元')
  await app.tap('确定')
  expect([app.route(), app.query()]).toEqual([DEPOSIT_PAGE, { type: '1' }])
  await app.wait(500)
  await app.back()
  await app.type('请输入咨询介绍', '写了很久的一段介绍。'.repeat(5))
  await app.tap('取消')
  expect([app.route(), app.text()]).toEqual([FORM, expect.stringContaining('还没有保存')])
  await app.tap('离开')
  expect(app.route()).toBe('/pages/home/search/search')
})
