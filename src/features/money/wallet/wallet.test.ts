import { memberById } from '@server/world/account/members'
import { addBill } from '@server/world/money/wallet'
import { orders, settle } from '@server/world/orders/orders'
import { ANCHOR, CLIENT, type Start, startApp } from '@test/app'
import { describe, expect, test, vi } from 'vitest'
import { storage } from '@/platform/storage'
import type { BillRecord } from './api'
import { billRows } from './billRows'
import { bonusFor } from './recharge'

const WALLET = '/pages/min/my/myWallet'
const RECHARGE = '/pages/min/my/toRecharge'
const ORDER = '/amount/add_amount'
const coins = () => memberById(1)!.coins

describe('recharge', () => {
  const open = (o?: Start) => startApp(RECHARGE, {}, { as: CLIENT, ...o })

  test.for([
    [65, 0],
    [66, 9],
    [100, 15],
  ] as const)('%i CNY at 10 %% and a benefit of 0.05 bring %i coins', ([amount, bonus]) => {
    expect(bonusFor(amount, 10, 0.05)).toBe(bonus)
  })

  test('where no payment app can open, a saved card is chosen', async () => {
    const app = await open({ world: () => vi.stubGlobal('localServer', undefined) })
    expect(app.all('.channel[aria-pressed=true]').map(row => row.textContent)).toEqual([expect.stringContaining('招商银行')])
  })

  test('a typed amount is paid with its bonus, and the wallet takes the place of the page', async () => {
    const app = await open()
    await app.type('自定义金额', '65')
    expect(app.text()).toMatch(/合计：65\s*确认充值/)
    await app.type('自定义金额', '66')
    expect(app.text()).toMatch(/合计：66\s*送9币/)
    await app.tap('确认充值')
    await app.tap('确认支付')
    expect(app.toast()).toBe('支付成功!')
    await app.wait(1000)
    expect(app.routes()).toEqual([WALLET])
    expect(app.text()).toMatch(/Quarni币¥575\.00.*Quarni币充值.*?\+75\.00/)
  })

  test.for([
    ['', '金额不能小于1元'],
    ['0.5', '金额不能小于1元'],
    ['5.', '金额输入错误'],
  ] as const)('"%s" makes no order', async ([typed, told]) => {
    const app = await open()
    await app.tap('自定义金额')
    await app.type('自定义金额', typed)
    await app.tap('确认充值')
    expect([app.toast(), app.requests(ORDER)]).toEqual([told, []])
  })

  test('a package shows both bonuses, and sends whole fen and its own bonus only', async () => {
    const offer = { id: 1, recharge_coin: 19.99, give_coin: '2', vip_coin: '1' }
    const app = await open({ replies: { getRechargeListV1: { code: 1, data: [offer] } } })
    expect(app.text()).toContain('送3币')
    await app.tap('确认充值')
    expect(app.requests(ORDER)[0]?.fields).toMatchObject({ amount: '1999', amount_giving: '200' })
    expect(app.toast()).toBe('错误：赠送金额不正确')
  })

  test('a saved card pays with its SMS code', async () => {
    const app = await open()
    for (const text of ['招商银行', '确认充值', '获取验证码']) await app.tap(text)
    await app.type('6位短信验证码', '888888')
    await app.tap('确认')
    await app.wait(1800)
    expect([app.route(), coins()]).toEqual([WALLET, 50_600])
  })

  test('a recharge that was paid unheard is not ordered a second time', async () => {
    const app = await open()
    for (const text of ['确认充值', '放弃支付', '确定']) await app.tap(text)
    settle([...orders().values()].at(-1)!, 1)
    for (const text of ['确认充值', '知道了']) await app.tap(text)
    expect([app.toast(), app.requests('add_amount').length]).toEqual(['支付成功', 1])
  })

  test('on iOS the store sells, and a receipt that did not arrive is handed in the next time', async () => {
    const app = await open({ search: { device: 'ios' }, replies: { apple_pay: 'offline' } })
    expect(app.text()).not.toContain('选择充值方式')
    for (const text of ['68', '确认充值', '确认支付']) await app.tap(text)
    expect(app.text()).toContain('已付款，尚未到账')
    for (const text of ['确定', '确认充值', '确定']) await app.tap(text)
    expect([app.requests('add_amount').length, coins()]).toEqual([1, 50_000])

    app.reply('apple_pay', 'normal')
    await app.open(RECHARGE)
    expect([coins(), storage.get('unsent_receipts_1')]).toEqual([57_800, []])
  })
})

describe('the wallet', () => {
  test('only "确定" changes the filter', async () => {
    const app = await startApp(WALLET, {}, { as: CLIENT })
    const filters = () => app.requests('getMyWalletList').map(({ fields }) => fields.pay_type)
    for (const text of ['明细', '支付宝']) await app.tap(text)
    await app.tapMask()
    await app.hide()
    await app.hide(false)
    expect(app.text()).toMatch(/明细\s*全部/)

    for (const text of ['明细', '余额', '确定']) await app.tap(text)
    expect(app.text()).toMatch(/明细\s*钱包\s*邀请好友奖励[^购]*$/)
    for (const text of ['明细', '全部支付']) await app.tap(text)
    expect(filters()).toEqual(['0', '0', '3', '0'])
  })

  test('the ledger pages by 20, and each row opens its own kind of detail', async () => {
    const title = '课程 A&B #1 100%'
    const world = () => Array.from({ length: 20 }, () => addBill(memberById(1)!, 'out', 100, { title, kind: 2, payType: 1 }))
    const app = await startApp(WALLET, {}, { as: CLIENT, world })
    await app.tap(title)
    expect(app.text()).toContain(`购买课程${title}`)
    expect(app.query()).toEqual({ selectType: '1' })
    await app.back()
    await app.scrollToEnd()
    await app.wait(900)
    await app.tap('购买测评')
    expect(app.text()).toMatch(/-9\.90.*支付方式Quarni币.*备注/)
  })

  test('"余额" opens the earnings, not the coins, and keeps them out of the address', async () => {
    const app = await startApp(WALLET, {}, { as: CLIENT })
    await app.tap('余额')
    expect(app.query()).toEqual({ istype: '1' })
    expect(app.text()).toContain('可提现金额¥80.00')
  })

  test('the cards are those that the member has; the cart deposit comes back', async () => {
    const app = await startApp(WALLET, {}, { as: ANCHOR })
    expect(app.text()).toMatch(/总资产¥23624\.00.*小黄车押金.*收益押金1000\.00.*业绩提成1864\.00.*总裁押金3000.*讲师押金1200/)
    app.reply('AwardDeposit/isHave', 'refused')
    app.reply('AwardDepositTwo/isHave', 'refused')
    await app.tap('退款')
    expect(app.text()).not.toMatch(/小黄车押金\s*¥|总裁押金3000/)
    expect(app.text()).toMatch(/余额¥15700\.00.*讲师押金1200/)
  })
})

describe('a bill', () => {
  const shown = (bill: BillRecord, fromWallet = true) =>
    billRows(bill, fromWallet).map(({ label, value }) => `${label} ${value}`.trim())
  const base = { sn: 'S1', title: 'T', created_time: 'now', amount: 1990, total_price: 2500, pay_type: 7 }

  test.for<[BillRecord, string[]]>([
    [
      { do_type: '1', nickname: 'N', description: { ready_second: 90, bargain_price: '0.00', vip_price: '0' } },
      [
        '订单号 S1',
        '咨询师 N',
        '购买咨询 T',
        '咨询方式',
        '支付时间 now',
        '支付方式',
        '订单时长 1.5分钟',
        '订单金额 25.00币',
        '支付金额 19.90元',
        '收支类型 T',
        '会员折扣 0.00元',
      ],
    ],
    [
      { do_type: 10, description: { order_sn: 'S2' } },
      ['订单号 S2', '充值时间 now', '充值方式 银行卡', '到账Quarni币 19.90Quarni币', '收支类型 T'],
    ],
    [{ do_type: 26, violation_money: 500 }, ['违约金额 5.00元']],
    [
      { do_type: 27, pay_type: 2, description: { pay_type: 1, price: '25' } },
      ['退款金额 25.00币', '订单金额 25币', '支付方式 支付宝'],
    ],
    [
      { do_type: 53, description: { money: 800, rex: '收入' } },
      ['订单号', '直播房间', '收益时间 now', '收益金额 8.00元', '收支类型 收入'],
    ],
    [{ do_type: 54 }, ['收支类型 T', '支付时间 now', '支付金额 25.00元']],
    [{ do_type: 8 }, []],
  ])('%j', ([bill, lines]) => {
    expect(shown({ ...base, ...bill })).toEqual(lines)
  })

  test('buyer and list price show only from the wallet', () => {
    const bill = { ...base, do_type: 5, description: { member_name: 'M', project_price: 9900 } }
    expect(shown(bill).filter(line => !shown(bill, false).includes(line))).toEqual(['下单用户 M', '课程价格 99.00元'])
  })
})
