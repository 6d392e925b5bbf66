import { memberById, memberByMobile, PIN, tokenOf } from '@server/world/account/members'
import { bills, holdingsOf } from '@server/world/money/wallet'
import { createOrder, nobody, type Order } from '@server/world/orders/orders'
import { type App, CLIENT, NEWCOMER, showPart, type Start } from '@test/app'
import { sentTwice, unheard as loseReply } from '@test/network'
import { typePin } from '@test/paying'
import { describe, expect, test, vi } from 'vitest'
import { type Component, defineComponent, h, ref } from 'vue'
import { main } from '@/core/endpoints'
import { refreshMember } from '@/core/memberRecord'
import { setTokenStorage } from '@/core/session'
import { withdrawQuestion } from '@/platform/feedback'
import { md5 } from '@/platform/md5'
import { hasToken, storage } from '@/platform/storage'
import { COINS, WECHAT } from './channels'
import { payWithoutPin } from './doubts'
import { usePayment } from './hosting'
import PasswordBox from './PasswordBox.vue'
import { judge } from './payCall'
import PayPasswordPopup from './PayPasswordPopup.vue'
import PayTypeBox from './PayTypeBox.vue'
import PayTypeNew from './PayTypeNew.vue'
import { pinFor } from './pin'
import PointsExchange from './PointsExchange.vue'

const PAY = '/Project/project_pay'
const client = () => memberById(1)!

interface Host extends Start {
  box?: Component
  fen?: number
  mode?: number
  props?: object
  terms?: object
}

/** A page that makes an order with each "下单"; the first is made already. */
async function host({ box = PayTypeBox, fen = 1990, mode, props, terms, as = CLIENT, ...start }: Host = {}) {
  const heard: string[] = []
  const made: Order[] = []
  const page = defineComponent(() => {
    const payment = usePayment()
    const buy = () =>
      payment.buy({
        async order() {
          made.push(
            createOrder({ paid: () => ({ integral: 5 }), concerns: nobody }, memberByMobile(as)!, {
              title: '测试订单',
              fen,
              detail: {},
            }),
          )
          return { code: 1, sn: made.at(-1)!.sn }
        },
        toPay: ({ sn }) => ({ sn, fen, mode }),
        paid: ({ reply }) => heard.push(reply?.integral ? 'paid5' : 'paid'),
        failed: () => heard.push('unpaid'),
        ...terms,
      })
    return () => [
      h('button', { onClick: buy }, '下单'),
      h('button', { onClick: () => payment.pay({ ...payment.order!, mode: 0 }) }, '再付'),
      h(box, { payment, ...props }),
    ]
  })
  const app = await showPart(page, { as, ...start })
  await app.tap('下单')
  return { app, heard, made, order: made[0]! }
}

async function taps(app: App, ...texts: string[]) {
  for (const text of texts) await app.tap(text)
}

/** Holds the answers of a path back until they are let go. */
function holdBack(app: App, path: string) {
  let letGo: (body: object) => void
  const held = new Promise<object>(done => (letGo = done))
  app.reply(path, () => held)
  return async (body: object) => {
    letGo(body)
    await app.wait()
  }
}

test.for([
  [200, { code: 1 }, 'accepted', 'accepted'],
  [200, { code: 200 }, 'unclear', 'accepted'],
  [200, { code: '0', msg: 'no' }, 'refused', 'refused'],
  [200, { code: -1 }, 'refused', 'refused'],
  [200, { code: -9 }, 'refused', 'refused'],
  [200, { error_code: 113602, error_msg: '未登录' }, 'refused', 'refused'],
  [200, { prepayid: 'x' }, 'unclear', 'accepted'],
  [200, '<html>portal</html>', 'unclear', 'accepted'],
  [200, '', 'unclear', 'unclear'],
  [502, { code: 1 }, 'unclear', 'unclear'],
] as const)('a reply %i %j is %s for a balance and %s for a payment app', ([status, body, balance, app]) => {
  expect([COINS, WECHAT].map(channel => judge({ status, body }, channel).is)).toEqual([balance, app])
})

describe('a payment app', () => {
  test.for([
    ['微信支付', '1', '确认支付', '支付成功', ['paid'], 'paid'],
    ['支付宝支付', '2', '确认支付', '支付成功', ['paid'], 'paid'],
    ['微信支付', '1', '放弃支付', '订单尚未支付，可以再试一次', ['unpaid'], 'unpaid'],
    ['支付宝支付', '2', '模拟失败', '支付失败', ['unpaid'], 'unpaid'],
  ] as const)('%s, pay_type %s, %s: %s', async ([channel, pay_type, answer, told, events, status]) => {
    const { app, heard, order } = await host()
    expect(app.text()).toContain('19.90')
    await taps(app, channel, '立即付款', answer)
    expect(app.requests(PAY)).toEqual([
      { method: 'GET', path: `/admin/api${PAY}`, fields: { access_token: expect.any(String), sn: order.sn, pay_type } },
    ])
    expect(app.toast() ?? app.text()).toContain(told)
    expect([heard, order.status, client().coins]).toEqual([events, status, 50_000])
  })

  test('it stays open where the page takes back its questions, as when a live ends', async () => {
    const { app, heard } = await host()
    await app.tap('立即付款')
    withdrawQuestion()
    await app.tap('确认支付')
    expect(heard).toEqual(['paid'])
  })

  test('two taps in one moment make one request', async () => {
    const { app } = await host({ box: PayTypeNew })
    const button = app.find('立即支付')
    button.click()
    button.click()
    await app.wait()
    expect(app.requests(PAY)).toHaveLength(1)
  })

  test('"pay" is no success where the server does not take it', async () => {
    const { app, heard, order } = await host()
    await app.tap('立即付款')
    order.lapsed = () => '已售罄'
    await app.tap('确认支付')
    expect([heard, app.text()]).toEqual([['unpaid'], expect.stringContaining('支付失败已售罄')])
  })

  test('it does not open over another page when the order text comes late', async () => {
    const { app } = await host()
    const answer = holdBack(app, PAY)
    await app.tap('立即付款')
    await app.open('/pages/min/bankcard/index')
    await answer({ prepayid: 'x' })
    expect(app.text()).not.toContain('确认支付')
  })

  test('with isPayNew the order text comes from the mirror API', async () => {
    const { app, order } = await host({ props: { isPayNew: 1 } })
    await taps(app, '立即付款', '确认支付')
    expect(app.requests('/push/api/getWxPay')[0]?.fields).toMatchObject({ sn: order.sn, attach: '1', device: 'android' })
    expect(order.status).toBe('paid')
  })
})

describe('a balance', () => {
  test('a wrong PIN may be typed again; the right one pays once and leaves a bill', async () => {
    const { app, heard, order } = await host()
    await taps(app, 'Quarni币支付', '立即付款')
    await typePin(app, '654321')
    expect(app.requests(PAY)[0]?.fields).toMatchObject({ pay_type: '4', pay_password: md5('654321') })
    expect(app.toast()).toBe('输入的支付密码不正确！')

    await app.tap('1')
    app.find('已输入0位，共6位')
    await app.wait(800)
    await taps(app, '9', '删除')
    await typePin(app)
    expect([app.toast(), heard, client().coins]).toEqual(['支付成功', ['paid5'], 48_010])
    expect(bills()[0]).toMatchObject({ sn: order.sn, fen: 1990, direction: 'out' })
  })

  test('no second PIN is asked for what can’t be paid any more', async () => {
    const { app, order } = await host({ mode: 2 })
    order.lapsed = () => '价格已变动，请重新购买'
    await typePin(app)
    await app.wait(500)
    expect([app.toast(), app.text()]).toEqual(['价格已变动，请重新购买', expect.not.stringContaining('输入支付密码')])
  })

  test('the earnings list has no cards and no balance check', async () => {
    const { app } = await host({ props: { givemoney: 1 } })
    expect(app.text()).not.toMatch(/招商银行|Quarni币支付/)
    await taps(app, '收益支付', '立即付款')
    await typePin(app)
    expect([client().amount, app.requests('/User/isPrice')]).toEqual([6010, []])
  })

  test('without a PIN nothing is sent, and the way to one is offered', async () => {
    const { app } = await host({ as: NEWCOMER, mode: 2 })
    expect(app.text()).toContain('您未设置密码请先设置后支付')
    await app.tap('确定')
    expect([app.text(), app.requests(PAY)]).toEqual([expect.stringMatching(/^添加支付密码/), []])
  })

  test.for([
    [{ mode: 2 }, '输入支付密码'],
    [{ fen: 0, replies: { orderLook: { code: 0 } } }, '输入支付密码'],
    [{ search: { device: 'ios' } }, '输入支付密码'],
    [{ mode: 2, search: { device: 'ios' }, props: { isnonezfb: 1 } }, '立即付款'],
  ] as const)('%j opens on %s', async ([how, face]) => {
    expect((await host(how)).app.text()).toContain(face)
  })

  test('what costs nothing is settled with its order, without a PIN', async () => {
    const { app, heard, order } = await host({ as: NEWCOMER, fen: 0 })
    expect([app.toast(), heard, order.status, app.requests(PAY)]).toEqual(['下单成功', ['paid'], 'paid', []])
  })

  test('digits that were typed before the way to a new PIN are none of it', async () => {
    const { app } = await host({ mode: 2 })
    await taps(app, '1', '2', '忘记密码?')
    await app.back()
    await typePin(app)
    expect(app.toast()).toBe('支付成功')
  })

  test('too few coins at the PIN lead to the recharge page', async () => {
    const { app, heard } = await host({ fen: 60_000, mode: 2 })
    await typePin(app)
    expect(app.toast()).toBe('您的钱包Quarni币不足！')
    await app.wait(1000)
    expect([app.route(), heard]).toEqual(['/pages/min/my/toRecharge', []])
  })

  test.for([
    ['offline', '获得订单信息失败', true],
    ['garbage', '获得订单信息失败', true],
    ['loggedOut', '未登录', false],
    [{ code: -9, msg: '账号已停用' }, '账号已停用', false],
  ] as const)('a reply that is %j says %s and reports nothing', async ([reply, told, stillSignedIn]) => {
    const { app, heard } = await host({ mode: 2, replies: { [PAY]: reply } })
    await typePin(app)
    expect(`${app.toast()} ${app.text()}`).toContain(told)
    expect([heard, hasToken(), app.busy()]).toEqual([[], stillSignedIn, false])
  })

  test('a payment whose answer was lost is looked up and told as paid', async () => {
    const { app, heard, order } = await host({ mode: 2, replies: { [PAY]: 'offline' } })
    order.status = 'paid'
    await typePin(app)
    expect([app.toast(), heard]).toEqual(['支付成功', ['paid']])
  })

  test.for([
    [{ code: 500, msg: '系统异常' }, [], '系统异常', []],
    [{ code: 2, msg: '请稍后' }, [], '请稍后', []],
    [{ code: 200, msg: '好' }, [200], '支付成功', ['paid']],
  ] as const)('%j with the success codes %j says %s', async ([reply, paidCodes, told, events]) => {
    const { app, heard } = await host({ mode: 2, terms: { paidCodes }, replies: { [PAY]: reply } })
    await typePin(app)
    expect(`${app.toast()} ${app.text()}`).toContain(told)
    expect(heard).toEqual(events)
  })

  test('a payment that the browser sends twice takes the coins once and ends as paid', async () => {
    const { app, heard } = await host({ mode: 2, replies: { [PAY]: sentTwice({ road: 'main', path: PAY }) } })
    await typePin(app)
    expect([app.toast(), heard, client().coins]).toEqual(['支付成功', ['paid'], 48_010])
  })

  test('no order is made while a payment is under way, and its ending runs though the box has closed', async () => {
    const { app, heard, made } = await host({ mode: 2 })
    const answer = holdBack(app, PAY)
    await typePin(app)
    await app.back()
    app.find('下单').click()
    await answer({ code: 1 })
    expect([heard, made.length]).toEqual([['paid'], 1])
  })
})

describe('an order in doubt', () => {
  const DOUBT = { orders_in_doubt_1: [{ sn: 'Q1' }] }

  async function unheard() {
    const hosted = await host({ mode: 2 })
    hosted.app.mood('offline')
    await typePin(hosted.app)
    expect(hosted.app.text()).toContain('如已扣款请勿重复支付')
    await hosted.app.tap('确定')
    await hosted.app.wait(800)
    return hosted
  }

  test.for(['下单', '再付'])('that was paid is told at "%s", and ends as it would have', async button => {
    const { app, heard, order, made } = await unheard()
    order.status = 'paid'
    app.mood('normal')
    await taps(app, '关闭', button)
    expect(app.text()).toContain('上一笔订单已支付成功')
    await app.tap('知道了')
    expect([heard, made.length, app.requests(PAY).length]).toEqual([['paid'], 1, 1])
    await app.tap('下单')
    expect(made).toHaveLength(2)
  })

  test('ends as it would have once the line is back', async () => {
    const { app, heard, order } = await unheard()
    order.status = 'paid'
    app.mood('normal')
    dispatchEvent(new Event('online'))
    await app.wait()
    expect([app.toast(), heard, app.text().includes('输入支付密码')]).toEqual(['支付成功', ['paid'], false])
  })

  test('is looked up before the PIN pays it again', async () => {
    const { app, heard, order } = await unheard()
    order.status = 'paid'
    app.mood('normal')
    await typePin(app)
    expect([app.toast(), heard, app.requests(PAY).length]).toEqual(['支付成功', ['paid'], 1])
  })

  test('a price that was read for a purchase that never began is no other’s', async () => {
    const page = defineComponent(() => {
      const payment = usePayment()
      const { sn } = createOrder({ paid: () => {}, concerns: nobody }, client(), { title: '测试订单', fen: 1990, detail: {} })
      const buy = () =>
        payment.buy({ order: () => Promise.resolve({ code: 1 }), toPay: () => ({ sn, fen: 1990 }), paid: () => {} })
      return () => [
        h('button', { onClick: () => (payment.quote(100), buy()) }, '特价'),
        h('button', { onClick: buy }, '原价'),
        h(PayTypeBox, { payment }),
      ]
    })
    const app = await showPart(page, { as: CLIENT, replies: { orderLook: { code: 1 } } })
    storage.set('orders_in_doubt_1', [{ sn: 'Q1' }])
    await taps(app, '特价', '知道了', '原价')
    expect(app.text()).toMatch(/^(?!.*价格有变动).*立即付款/)
  })

  test('is stored before the pay call leaves, and gone with its answer', async () => {
    const { app, order } = await host({ mode: 2 })
    const answer = holdBack(app, PAY)
    await typePin(app)
    expect(storage.get('orders_in_doubt_1')).toEqual([{ sn: order.sn }])
    await answer({ code: 0, msg: '不行' })
    expect(storage.get('orders_in_doubt_1')).toBeUndefined()
  })

  test.for([
    [CLIENT, { code: 1 }, '上一笔订单已支付成功', 0],
    [CLIENT, { code: 0 }, '立即付款', 1],
    [CLIENT, { code: 500 }, '上一笔支付结果未确认', 0],
    [NEWCOMER, { code: 1 }, '立即付款', 1],
  ] as const)('from before a reload: %s, whose look-up says %j, sees %s', async ([as, orderLook, told, orders]) => {
    const { app, made } = await host({ as, stored: DOUBT, replies: { orderLook } })
    expect(app.text()).toContain(told)
    expect(made).toHaveLength(orders)
  })

  test('that cannot be settled warns once, bars nothing, and is still told when it turns out paid', async () => {
    const { app, made } = await host({ stored: DOUBT, replies: { orderLook: 'garbage' } })
    await taps(app, '继续购买', '关闭', '下单', '关闭')
    app.reply('orderLook', { code: 1 })
    await taps(app, '下单', '知道了')
    expect(made).toHaveLength(2)
  })

  test('is warned of again where the question went unanswered, as with a live that ended', async () => {
    const { app, made } = await host({ stored: DOUBT, replies: { orderLook: 'garbage' } })
    withdrawQuestion()
    await app.wait()
    await taps(app, '下单', '继续购买')
    expect(made).toHaveLength(1)
  })
})

describe('when another member signs in meanwhile', () => {
  async function switchMember(app: App) {
    setTokenStorage(tokenOf(memberByMobile(NEWCOMER)!))
    void refreshMember()
    await app.wait()
  }

  test('the ending of a payment does not run for them', async () => {
    const { app, heard } = await host({ mode: 2 })
    const answer = holdBack(app, PAY)
    await typePin(app)
    await switchMember(app)
    await answer({ code: 1 })
    expect(heard).toEqual([])
  })

  test.for([0, 1])(
    'the order that waited for a look-up (%i) is not made for them, nor do they hear of the earlier one',
    async code => {
      const { app, made } = await host()
      await app.tap('关闭')
      storage.set('orders_in_doubt_1', [{ sn: 'Q1' }])
      const answer = holdBack(app, 'orderLook')
      await app.tap('下单')
      await switchMember(app)
      await answer({ code })
      expect([made.length, app.text()]).toEqual([1, expect.not.stringContaining('上一笔')])
    },
  )
})

test.for([
  [{ code: 0, msg: '币不足' }, { code: 0 }, false, '币不足'],
  [{ code: 0, msg: '订单已支付' }, { code: 1 }, true, ''],
  [{ code: 500, msg: '内部错误' }, { code: 1 }, true, ''],
  [{ code: 500, msg: '内部错误' }, { code: 0 }, false, '内部错误'],
  [{ code: 500, msg: '内部错误' }, { code: 500 }, false, '如已扣款请勿重复支付'],
] as const)('coins paid without a PIN: the reply %j and the look-up %j', async ([reply, orderLook, isPaid, told]) => {
  const { app } = await host({ replies: { [PAY]: reply, orderLook } })
  const paying = payWithoutPin('Q1', main<{ sn: string }>(PAY))
  await app.wait()
  expect([!!(await paying), document.body.textContent]).toEqual([isPaid, expect.stringContaining(told)])
})

test.for([
  [{}, 'Quarni币支付'],
  [{ givemoney: 1 }, '收益支付'],
] as const)('where no payment app can open, the box %j starts with %s', async ([props, balance]) => {
  const { app } = await host({ props, world: () => vi.stubGlobal('localServer', undefined) })
  expect(app.all('[aria-pressed=true]').map(row => row.textContent?.trim())).toEqual([balance])
})

test('a reply without an amount opens no box', async () => {
  const { app } = await host({ terms: { toPay: () => ({ sn: 'Q1' }) } })
  expect([app.toast(), app.text().includes('立即付款')]).toEqual(['服务繁忙，请稍后再试', false])
})

describe('too few coins', () => {
  test('the shortage is topped up, and the PIN then pays the order', async () => {
    const { app, heard, order } = await host({ fen: 60_000 })
    await app.tap('Quarni币支付')
    expect(app.text()).not.toMatch(/Quarni币支付|招商银行/)
    await taps(app, '支付宝支付', '充值并支付', '放弃支付')
    expect(app.text()).toContain('未能成功支付')

    await taps(app, '确定', '充值并支付', '确认支付')
    expect(app.requests('/amount/add_amount')[1]?.fields).toMatchObject({ amount: '10000', amount_giving: '0' })
    expect([client().coins, heard]).toEqual([60_000, []])
    await typePin(app)
    expect([client().coins, order.status]).toEqual([0, 'paid'])
  })

  test('the arrow brings the coins back, with WeChat Pay chosen', async () => {
    const { app } = await host({ fen: 60_000 })
    await taps(app, 'Quarni币支付', '返回其他支付方式')
    expect(app.text()).toMatch(/Quarni币支付.*立即付款/)
    expect(app.all('[aria-pressed=true]').map(row => row.textContent?.trim())).toEqual(['微信支付'])
  })

  test('a late check changes no later choice', async () => {
    const { app } = await host()
    const answer = holdBack(app, '/User/isPrice')
    await taps(app, 'Quarni币支付', '支付宝支付')
    await answer({ code: 0, cha: 100, msg: '不足' })
    expect(app.text()).toContain('立即付款')
  })
})

describe('a saved card', () => {
  async function withCode(o?: Host) {
    const hosted = await host(o)
    await taps(hosted.app, '招商银行', '立即付款', '获取验证码')
    await hosted.app.type('6位短信验证码', '888888')
    return hosted
  }

  test('pays with the code and looks the order up', async () => {
    const { app, heard, order } = await withCode({ props: { istypes: 2 } })
    await app.wait(1000)
    await taps(app, '59', '确认')
    expect(heard).toEqual([])
    await app.wait(800)
    expect(app.requests(PAY)).toMatchObject([
      { path: `/admin${PAY}`, fields: { bank_id: '1', sms_code: '888888', pay_type: '7' } },
    ])
    expect([app.requests('/Bspay/smssend').length, heard, order.status]).toEqual([2, ['paid'], 'paid'])
  })

  test('after an unconfirmed look-up the same code only looks again; a new one posts', async () => {
    const { app, heard } = await withCode({ replies: { [PAY]: { code: 1 } } })
    for (const [code, posts, looks] of [
      ['888888', 1, 1],
      ['888888', 1, 2],
      ['123123', 2, 4],
    ] as const) {
      await app.type('6位短信验证码', code)
      await app.tap('确认')
      await app.wait(800)
      expect([app.requests(PAY).length, app.requests('/Bspay/orderLook').length]).toEqual([posts, looks])
    }
    expect([app.toast(), heard]).toEqual(['订单尚未支付', []])
  })

  test('after a lost answer it first looks whether the bank took the money', async () => {
    const { app, heard, order } = await withCode({ replies: { [PAY]: 'offline' } })
    await app.tap('确认')
    order.status = 'paid'
    await app.tap('确认')
    expect([app.requests(PAY).length, heard]).toEqual([1, ['paid']])
  })
})

test.for([
  ['the browser sends twice', sentTwice],
  ['loses its reply', loseReply],
] as const)('a card payment that %s ends as paid', async ([, happens]) => {
  const { app, heard } = await host({ replies: { [PAY]: happens({ road: 'main', path: PAY }) } })
  await taps(app, '招商银行', '立即付款', '获取验证码')
  await app.type('6位短信验证码', '888888')
  await app.tap('确认')
  expect([app.toast(), heard]).toEqual(['支付成功', ['paid']])
})

test('a card that has paid after all is not told as refused at the next code', async () => {
  const { app, heard, order } = await host({ replies: { [PAY]: { code: 1 } } })
  await taps(app, '招商银行', '立即付款', '确认')
  await app.wait(800)
  order.status = 'paid'
  app.reply(PAY, 'normal')
  await app.type('6位短信验证码', '888888')
  await app.tap('确认')
  expect([app.toast(), heard]).toEqual(['支付成功', ['paid']])
})

test('points are exchanged with the PIN', async () => {
  const getJifen = vi.fn<() => void>()
  const app = await showPart(() => h(PointsExchange, { modelValue: true, jifenNumber: 20, onGetJifen: getJifen }), { as: CLIENT })
  await typePin(app)
  expect([app.toast(), getJifen.mock.calls.length, holdingsOf(client()).sisterPoints]).toEqual(['兑换成功', 1, 40])
})

test('the live-room chooser pays at the live API, and stays until the payment app returns', async () => {
  const { app, heard } = await host({ box: PayTypeNew, terms: { payapi: '/lives/LiveOrder/live_pay' } })
  await app.tap('立即支付')
  expect(app.text()).toMatch(/¥19\.90/)
  await taps(app, '放弃支付', '确定')
  expect(app.text()).not.toContain('立即支付')

  await taps(app, '下单', 'Quarni币支付', '立即支付')
  await typePin(app)
  expect([heard, app.requests('/admin/lives/LiveOrder/live_pay').length]).toEqual([['unpaid', 'paid5'], 2])
  await app.tap('下单')
  expect(app.text()).toContain('立即支付')
})

describe('asking for the PIN alone', () => {
  async function ask(part: Component, open: string, event: string, props = {}) {
    const pins: string[] = []
    const box = ref<Record<string, () => void>>()
    const app = await showPart(() => [
      h('button', { onClick: () => box.value![open]!() }, '开始'),
      h(part, { ...props, ref: box, [event]: (pin: string) => pins.push(pin) }),
    ])
    await app.tap('开始')
    return { app, pins }
  }

  test('the sheet hands six digits on and closes', async () => {
    const { app, pins } = await ask(PasswordBox, 'masks', 'onSendPayPassword')
    await app.wait(300)
    await taps(app, '9', '9', '重置')
    await typePin(app)
    expect([pins, app.text().includes('请输入支付密码')]).toEqual([[PIN], false])
  })

  test('the live popup wants six digits, and opens empty again', async () => {
    const { app, pins } = await ask(PayPasswordPopup, 'onShowBox', 'onPaystatus', { sn: '', fen: 100 })
    await app.type('密码', PIN)
    await taps(app, '确定', '关闭', '开始', '确定')
    expect([pins, app.toast()]).toEqual([[PIN], '请输入支付密码'])
  })

  test('it travels as a digest, but for the paths that take it as typed', () => {
    expect(pinFor({ path: '/Amount/withdraw_alipay' }, PIN)).toBe('e10adc3949ba59abbe56e057f20f883e')
    expect(pinFor({ path: '/Margin/return_margin' }, PIN)).toBe(PIN)
  })
})
