import { memberById } from '@server/world/account/members'
import { shelfOf, SOLD_OUTSIDE } from '@server/world/live/shelves'
import { type App, CLIENT, showPart } from '@test/app'
import { groupOf } from '@test/live'
import { inOwnRoom, inSellingRoom } from '@test/shopping'
import { describe, expect, test, vi } from 'vitest'
import { h } from 'vue'
import { currentMember } from '@/core/session'
import { PLAYER } from '@/features/live/room/hosts'
import { useViewerRoom, type ViewerRoom } from '@/features/live/room/viewerRoom'
import Carts from './Carts.vue'
import RoomPurchase from './RoomPurchase.vue'

const sent = (app: App, path: string) => app.requests(path).map(request => request.fields)
const rows = (app: App) => app.all('.popup li').map(row => row.textContent.replace(/\s+/g, ''))

describe("a viewer's cart", () => {
  const data = [
    { type: '1', item_id: 1, title: '倾听', price: 9900, ready_second: '1小时', ffs: '1', classtitle: '情绪', classArray: [] },
    {
      type: '6',
      item_id: SOLD_OUTSIDE.id,
      title: '香薰',
      price: 50,
      is_seckill: 1,
      classArray: [...'甲乙丙丁戊'].map(title => ({ title })),
    },
    { type: '8', item_id: 3, title: '未知', price: 100, classtitle: '其他' },
  ]

  async function cart(name: 'shoppingCart_Modal' | 'shoppingCart_newModal', webView = false) {
    let room!: ViewerRoom
    function setup() {
      room = useViewerRoom({ ...PLAYER, webView }, { roomId: 'LiveRoom10000102', shareId: 3 })
      return () => [h(Carts), room.popups.payload('order_Modal') && h(RoomPurchase)]
    }
    const replies = { '/getShopCarList': { code: 1, data, shopname: '小店' }, '/getShopCarLists': { code: 1, data } }
    const app = await showPart({ setup }, { as: CLIENT, replies })
    room.popups.open(name)
    await app.wait()
    return { app, room }
  }

  test.for([
    ['shoppingCart_Modal', '所有商品', '/getShopCarLists', '1讲解中咨询倾听情绪¥99.00/1小时购买', '2香薰甲乙丙丁¥0.50购买'],
    ['shoppingCart_newModal', '小店', '/getShopCarList', '1咨询倾听¥99.001小时购买', '2秒杀中香薰甲乙丙丁¥0.50购买'],
  ] as const)('%s is headed %s', async ([name, title, path, ...shown]) => {
    const { app } = await cart(name)
    expect([app.all('.popup h2')[0]!.textContent, rows(app)]).toEqual([title, [...shown, '3未知其他¥1.00购买']])
    expect(sent(app, path)).toMatchObject([
      { type: '0', master: '2', limit: '100', member_id: '102', group_id: 'LiveRoom10000102' },
    ])
  })

  test('in the web view nothing is shared from it', async () => {
    const { app } = await cart('shoppingCart_Modal', true)
    expect([rows(app).length, app.all('[aria-label=分享到微信]')]).toEqual([3, []])
  })

  test("a sharer's goods are shared, and settled on their own page", async () => {
    const { app, room } = await cart('shoppingCart_Modal')
    const shared = vi.fn()
    room.shelf.on('shareProduct', shared)
    await app.tap('分享到微信')
    expect(shared.mock.calls).toEqual([[data[1]]])

    await app.tap('购买', 1)
    expect([app.query(), room.popups.names]).toEqual([
      { share_id: '3', type: '6', id: String(SOLD_OUTSIDE.id) },
      ['shoppingCart_Modal'],
    ])
    expect(app.text()).toMatch(/^订单结算助眠香薰礼盒\s*¥168\.00/)
    await app.back()
    await app.tap('购买', 2)
    expect(room.popups.names).toEqual([])
  })

  test('that could not be read says so, and an empty one that it is empty', async () => {
    const app = await inSellingRoom({ replies: { '/getShopCarList': { code: 0, msg: '小店维护中，请稍后' } } })
    await app.tap('商品')
    expect(app.text()).toContain('小店维护中，请稍后重试')
    app.reply('/getShopCarList', { code: 1, data: [] })
    await app.tap('重试')
    expect(app.text()).toContain('暂无商品')
  })
})

describe("the anchor's cart", () => {
  async function fillSale(app: App, ...values: string[]) {
    const fields = ['请输入秒杀价格', '请输入秒杀数量', '请输入秒杀时间（分钟）']
    for (const [index, value] of values.entries()) await app.type(fields[index]!, value)
  }

  /** Starts the show; gives the flash-sale messages that a viewer hears. */
  async function goLive(app: App) {
    await app.tap('开始视频直播')
    await app.wait(1100)
    const viewer = await groupOf(1, 3, PLAYER)
    const heard: unknown[] = []
    viewer.hear('seckill', ({ type, id, shelves }) => heard.push([type, id, shelves].join()))
    viewer.listen()
    await viewer.join()
    await app.wait(3000)
    return heard
  }

  test('shelves one item in 800 ms, and only sells what is the platform’s', async () => {
    const app = await inOwnRoom()
    await app.tap('商品')
    await app.tap('下架', 1)
    await app.tap('上架')
    expect([app.toast(), sent(app, 'Shop')]).toMatchObject(['下架成功', [{ type: '1', live_status: '0', ins: '1' }]])
    expect(rows(app).map(row => /\d(?:分钟)?(\D+)$/.exec(row)![1])).toEqual([
      '下架秒杀设置',
      '上架秒杀设置',
      '下架秒杀设置',
      '下架',
      '购买',
      '下架',
      '下架',
      '下架',
      '下架',
      '下架',
    ])
  })

  test('a sale that was saved before the show is announced when it has begun', async () => {
    const app = await inOwnRoom()
    await app.tap('商品')
    await app.tap('秒杀设置')
    for (const [values, missing] of [
      [['0'], '金额'],
      [['9.9', ''], '数量'],
      [['9.9', '5', '0'], '时间'],
    ] as const) {
      await fillSale(app, ...values)
      await app.tap('保存')
      expect(app.toast()).toBe(`请添加秒杀${missing}`)
    }
    await fillSale(app, '9.9', '5', '2')
    await app.tap('保存')
    expect([app.toast(), sent(app, '/addQnLiveSecKillGoods')]).toMatchObject([
      '保存成功',
      [{ type: '3', item_id: '2', live_status: '0', roomnumber: 'LiveRoom10000003', price: '9.9', num: '5', time: '2' }],
    ])
    await app.wait(1000)
    await app.tap('秒杀设置')
    expect((app.find('请输入秒杀价格') as HTMLInputElement).value).toBe('9.9')
    await app.back()
    await app.back()
    expect(await goLive(app)).toEqual(['3,2,1'])
  })

  test('on air the room hears of the very item, wherever it has moved, and the list follows the sale’s end', async () => {
    const app = await inOwnRoom()
    const heard = await goLive(app)
    await app.tap('商品')
    await app.tap('秒杀设置')
    await fillSale(app, '9.9', '5', '2')
    const [course, consultation] = shelfOf(3)
    const swapped = { ...course! }
    Object.assign(course!, consultation)
    Object.assign(consultation!, swapped)
    await app.tap('发布')
    expect([app.toast(), heard, rows(app)[1]]).toEqual(['发布成功', ['3,2,1'], expect.stringMatching(/秒杀中.*¥9\.90/)])

    for (const button of ['下架', '上架']) {
      await app.wait(1000)
      await app.tap(button, button === '下架' ? 1 : 0)
    }
    expect(heard).toEqual(['3,2,1', '3,2,2', '3,2,1'])
    await app.wait(124_000)
    expect(rows(app)[1]).toContain('秒杀中')
    await app.wait(1000)
    expect(rows(app)[1]).toMatch(/^2课程.*¥199\.00/)
  })
})

describe('the top-up', () => {
  async function topUp(o = {}) {
    const app = await inSellingRoom(o)
    await app.tap('礼物')
    await app.tap('充值')
    return app
  }

  test('a free amount has no bonus; the popup stays, and the balance is read anew', async () => {
    const app = await topUp()
    await app.type('自定义', '0.5')
    await app.tap('立即充值')
    expect([app.toast(), sent(app, '/add_amount')]).toEqual(['金额不能小于1元', []])
    await app.type('自定义', '99.99')
    for (const control of ['支付宝支付', '立即充值', '确认支付']) await app.tap(control)
    expect([sent(app, '/add_amount'), sent(app, '/amount_pay')]).toMatchObject([
      [{ zbj: '9', amount: '9999', amount_giving: '0' }],
      [{ pay_type: '2' }],
    ])
    expect([app.toast(), app.text().includes('立即充值'), Number(currentMember()?.currency)]).toEqual([
      '支付成功!',
      true,
      1_009_999,
    ])
  })

  test('a package orders its bonus unseen, and a payment that fails says so', async () => {
    const app = await topUp()
    expect(app.text()).toMatch(/68Quarni币68元128Quarni币.*充值方式微信支付\s*支付宝支付\s*立即充值/)
    for (const control of ['68元', '立即充值', '模拟失败']) await app.tap(control)
    expect([sent(app, '/add_amount'), app.text(), memberById(1)!.coins]).toMatchObject([
      [{ amount: '6800', amount_giving: '1000' }],
      expect.stringMatching(/^支付失败/),
      1_000_000,
    ])
  })

  test('without its packages it closes, and asks again the next time', async () => {
    const app = await topUp({ replies: { '/getRechargeListV1': { code: 0, msg: '暂停充值' } } })
    expect([app.toast(), app.text().includes('立即充值')]).toEqual(['暂停充值', false])
    app.reply('/getRechargeListV1', { code: 1, data: [{ recharge_coin: 6 }] })
    for (const control of ['充值', '关闭', '充值']) await app.tap(control)
    expect([sent(app, '/getRechargeListV1').map(({ zbj }) => zbj), app.text().includes('6元')]).toEqual([['9', '9'], true])
  })
})
