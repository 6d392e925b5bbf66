import { articles } from '@server/world/content/articles'
import { packageById, readingOffers, serviceById } from '@server/world/counselling/counsellors'
import { Sample } from '@server/world/courses/courses'
import { ANCHOR, type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { peer } from '@test/peers'
import { expect, test, vi } from 'vitest'
import { searchServices } from '@/features/counselling/counsellorSearch/api'
import { orderService } from '@/features/counselling/ordering/api'
import { courseDetail } from '@/features/courses/coursePage/api'
import { SERVICE } from '@/features/kit/routes/openProfile'
import { social } from '@/platform/social'
import { changeShelf, OfferKind, type ReleaseRecord, setSharePrice, ShelfStep } from './api'
import { steps, stepsFor } from './offers'

const OFFERS = '/pages/CreatorCenter/MyConsultation/MyConsultation'
const RELEASES = '/pages/min/release/index'
const STATUS = '/Mysend/my_send_status'
const sent = (app: App, path: string) => app.requests(path).map(one => one.fields)

test.for<[Partial<ReleaseRecord>, own: string, mixed: string]>([
  [{ is_type: 1, is_self: '1' }, '购买名单 改价 编辑 下架', '购买名单 编辑 下架'],
  [{ is_type: '3', is_self: 2 }, '购买名单 删除 编辑 上架', '购买名单 删除 编辑 上架'],
  [{ is_type: 2, is_self: 1, status: 3 }, '编辑课时 编辑 下架', '编辑 下架'],
  [{ is_type: 2, is_self: 2 }, '编辑课时 删除 编辑 上架', '编辑课时 删除 上架'],
  [{ is_type: 5, is_self: 2 }, '删除 编辑', '删除 编辑'],
  [{ is_type: 5, is_self: 1 }, '编辑', '编辑'],
])('the buttons of %o', ([row, own, mixed]) => {
  const named = (all: boolean) => stepsFor({ id: 1, is_type: 0, ...row }, all).map(step => steps[step])
  expect([named(false), named(true)]).toEqual([own.split(' '), mixed.split(' ')])
})

test('what is taken off the shelf leaves the search, and can’t be opened or bought', async () => {
  const app = await startApp(OFFERS, {}, { as: COUNSELLOR })
  const listed = async () => {
    const { response_data } = await searchServices({ is_type: 2, num: 200 })
    return response_data!.lists.some(({ id }) => Number(id) === 1001)
  }
  expect(await listed()).toBe(true)
  await app.tap('下架')
  expect(sent(app, STATUS)).toMatchObject([{ mode: '1', types: '1', object_id: '1001' }])
  expect(app.text()).toContain('已下架')
  expect(await listed()).toBe(false)

  const client = await startApp(SERVICE, { id: 1001 }, { as: '13800000004', world: () => void (serviceById(1001)!.shelf = 2) })
  expect(client.text()).toContain('该咨询不存在或已下架')
  expect(await orderService({ subscribe_id: 1001, advisory_type: 1, ready_second: 2100 })).toMatchObject({ code: 0 })
})

test('only an own offer that is off the shelf is deleted, after a question', async () => {
  const app = await startApp(OFFERS, {}, { as: COUNSELLOR, world: () => void (serviceById(1001)!.shelf = 2) })
  await app.tap('删除')
  await app.tap('否')
  expect(sent(app, STATUS)).toEqual([])
  await app.wait(600)
  await app.tap('删除')
  await app.tap('是')
  expect(app.text()).not.toContain(serviceById(1001)!.title)
  const remove = (object_id: number) => changeShelf({ mode: OfferKind.service, types: ShelfStep.delete, object_id })
  expect([(await remove(1002)).msg, (await remove(1005)).code]).toEqual(['请先下架再删除', 0])
})

test('among all kinds the request names the kind beside the mode, and a refusal leaves the row', async () => {
  const app = await startApp(RELEASES, {}, { as: COUNSELLOR })
  await app.tap('下架')
  expect(sent(app, STATUS)).toMatchObject([{ mode: '0', status: '2', types: '1', object_id: String(Sample.grouped) }])
  expect((await courseDetail({ project_id: Sample.grouped })).code).toBe(1)
  await app.tap('课程')
  await app.wait(600)
  expect(app.text()).toContain('已下架')
  app.reply(STATUS, { code: 0, msg: '课程审核中' })
  await app.tap('上架')
  expect([sent(app, STATUS)[1]!.mode, app.toast()]).toEqual(['2', '错误：课程审核中'])
  expect(app.text()).toContain('已下架')
})

test('a share price is what its link charges, and nobody else pays it', async () => {
  const app = await startApp(OFFERS, {}, { as: COUNSELLOR })
  const share = vi.spyOn(social, 'share').mockResolvedValue(true)
  await app.tap('改价')
  await app.tap('分享')
  expect([app.toast(), serviceById(1001)!.sharePrice]).toEqual(['请输入正确的价格', undefined])
  await app.type('请输新订单价格', '19.99')
  await app.tap('分享')
  await app.tap('微信好友')
  const link = share.mock.calls[0]![0].link!
  share.mockRestore()
  expect(link).toContain('id=1001&from_member_id=2&open_type=2&is_share=1')

  const world = () => void (serviceById(1001)!.sharePrice = 1999)
  const buyer = await startApp(SERVICE, { id: 1001, is_share: 1 }, { as: CLIENT, world })
  expect(buyer.text()).toContain('19.99')
  await peer('2')
  for (const text of ['发起订单', '已阅', '立即下单']) await buyer.tap(text)
  expect(sent(buyer, '/Subscribe/create_order')).toMatchObject([{ is_share: '1' }])
  expect(buyer.all('.popup').at(0)!.textContent).toContain('19.99')
  expect((await setSharePrice({ id: 1001, share_price: '1' })).code).toBe(0)
  expect((await startApp(SERVICE, { id: 1001 }, { world })).text()).not.toContain('19.99')
})

test('a package with a discount in CNY comes through its form unchanged', async () => {
  const discount = { kind: 2, scale: 5000, from: '', until: '' }
  const app = await startApp(OFFERS, { type: 3 }, { as: COUNSELLOR, world: () => void (packageById(2001)!.discount = discount) })
  const before = structuredClone(packageById(2001)!)
  await app.tap('编辑')
  expect(app.query()).toEqual({ types: '2', open_id: '2' })
  await app.tap('已阅')
  await app.tap('发布')
  expect([app.toast(), packageById(2001)]).toEqual(['发布成功', before])
})

test('a reading is listed with its price for a minute, changed and deleted', async () => {
  const app = await startApp(OFFERS, { type: 5 }, { as: ANCHOR })
  expect(app.text()).toContain('3.00/1分钟')
  await app.tap('删除')
  await app.tap('是')
  expect([app.text(), readingOffers().map(({ shelf }) => shelf)]).toEqual([expect.stringContaining('暂无内容'), [undefined, 0]])
})

test('a short note is listed, and opens as one', async () => {
  const note = () =>
    void Object.assign(
      articles().find(one => one.id === 1)!,
      { authorId: 2, classId: 0, title: '雨停了' },
    )
  const app = await startApp(OFFERS, { type: 4 }, { as: COUNSELLOR, world: note })
  await app.tap('编辑')
  expect([app.route(), app.query()]).toEqual(['/pages/min/yisuse/writeArticle', {}])
  expect(app.all('textarea, input').map(field => (field as HTMLInputElement).value)).toContain('雨停了')
})

test('the timetable shows all appointments, or those of the order that was chosen', async () => {
  const app = await startApp('/pages/min/index', {}, { as: COUNSELLOR })
  await app.tap('课程表')
  expect(app.all('.slot').length).toBeGreaterThan(0)
  const time_range = JSON.stringify([
    { day: '周一', time: ['09:00-10:00'] },
    { day: '周二', time: [] },
  ])
  const stored = { data_counsel_detail: { time_range } }
  const one = await startApp('/pages/min/release/selectCounselTime', { set_range_time: 60 }, { as: COUNSELLOR, stored })
  expect(one.text()).toContain('09:00-10:00已预约')
  await one.tap('周二')
  expect(one.all('.slot')).toEqual([])
})
