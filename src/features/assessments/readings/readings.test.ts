import { dealtOhCard, dealtTarot } from '@server/samples/readings'
import { block } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { reading, readings } from '@server/world/assessments/readings'
import { couponOf } from '@server/world/money/coupons'
import { createOrder, orders, settle } from '@server/world/orders/orders'
import { type App, CLIENT, type Start, startApp } from '@test/app'
import { phone, picture } from '@test/phone'
import { describe, expect, test } from 'vitest'
import { PayType } from '@/features/money/payment/payTypes'
import { prase } from '@/platform/routes'
import { storage } from '@/platform/storage'
import { payFreeReading } from './api'

const DRAW = '/pages/home/tarot-cards/start'
const QUESTION = '/pages/home/tarot-cards/load'
const MINE = '/pages/Myevaluation/index'
const ORDER = '/Evaluation/creatAppraisalOrder'
const MATCH = '开始匹配咨询师'
const CARDS = [dealtTarot(17, 1), dealtTarot(18, 2), dealtTarot(19, 1)]
const PASS = 9

async function taps(app: App, ...texts: string[]) {
  for (const text of texts) await app.tap(text)
}
const materialSent = (app: App) => JSON.parse(app.requests(ORDER)[0]!.fields.tarot!) as Record<string, unknown>[]

test('no reading goes past a block, and without a reader nothing is paid', async () => {
  await startApp(MINE, {}, { as: CLIENT })
  const buyer = memberById(1)!
  const order = () =>
    createOrder(reading, buyer, { title: '塔罗解读', fen: 990, detail: { kind: 91, question: '', material: CARDS } })
  block(1, 2)
  settle(order(), PayType.coins)
  expect([readings()[0]!.detail.counsellorId, buyer.coins]).toEqual([3, 50_000 - 990])
  block(3, 1)
  expect([settle(order(), PayType.coins), buyer.coins]).toEqual([
    { text: '暂时没有可以解读的咨询师', code: undefined },
    50_000 - 990,
  ])
})

describe('the tarot draw', () => {
  const replies = { '/Tarot/getDrawTarotCard': { code: 1, data: CARDS } }

  test('any three different cards turn over those of the server, and lead on after three seconds', async () => {
    const app = await startApp(DRAW, { appraisal_id: 91 }, { as: CLIENT, replies })
    await taps(app, '卡牌79', '卡牌79', '卡牌2')
    expect(app.text()).toMatch(/过去星星（正位）现在月亮（逆位\) 未来\s*2 \/ 3/)
    await taps(app, '卡牌40', '卡牌41')
    expect(app.all('[aria-pressed=true]')).toHaveLength(3)
    await app.wait(2900)
    expect(app.route()).toBe(DRAW)
    await app.wait(100)
    expect([app.routes(), app.query()]).toEqual([[QUESTION], { appraisal_id: '91' }])
    expect(app.text()).toContain('星星（正位）')
  })

  test('a page that was opened meanwhile is not replaced', async () => {
    const app = await startApp(DRAW, { appraisal_id: 91 }, { as: CLIENT })
    await taps(app, '卡牌1', '卡牌2', '卡牌3')
    await app.open(MINE)
    await app.wait(3000)
    expect(app.routes()).toEqual([DRAW, MINE])
    await app.back()
    expect(app.routes()).toEqual([QUESTION])
  })

  test('without cards there is nothing to pick but a retry; a visitor picks nothing', async () => {
    const app = await startApp(DRAW, { appraisal_id: 91 }, { replies: { '/Tarot/getDrawTarotCard': 'refused' } })
    expect(app.all('[aria-pressed]')).toEqual([])
    app.reply('/Tarot/getDrawTarotCard', { code: 1, data: CARDS })
    await taps(app, '重试', '卡牌1')
    expect([app.toast(), app.all('[aria-pressed=true]')]).toEqual(['未登录', []])
  })
})

test.for([
  ['start', 91, '塔罗解读'],
  ['harmoniousArk', 92, '数字心理'],
  ['handwritingAnalysis', 93, '笔迹分析'],
  ['O_card_start', 94, 'OH解读'],
] as const)('sharing %s leads back to it, and earns points', async ([name, appraisal_id, title]) => {
  const app = await startApp(`/pages/home/tarot-cards/${name}`, { appraisal_id }, { as: CLIENT })
  const before = memberById(1)!.integral
  await taps(app, '分享', 'Quarnivox')
  const card = JSON.parse(app.query()!.share_data!) as Record<string, string>
  expect(card.title).toBe(`你的专属${title}已就位，点击开启。`)
  expect(prase(card.href!)).toBe(`/pages/home/tarot-cards/${name}?appraisal_id=${appraisal_id}&from_member_id=1`)
  expect(memberById(1)!.integral).toBe(before + 5)
})

describe('ordering', () => {
  async function atTheTiers(o?: Start) {
    const app = await startApp(QUESTION, { appraisal_id: 91, info: JSON.stringify(CARDS) }, { as: CLIENT, ...o })
    await app.tap(MATCH)
    expect(app.toast()).toBe('请填写你的困惑')
    await app.type('敞开心扉，说出你的困惑（不超过100字）…', '要不要换工作')
    await app.tap(MATCH)
    return app
  }

  test('the chosen tier is paid less its coupon, and the list shows the points', async () => {
    const app = await atTheTiers()
    await taps(app, '¥39.90', '优惠券', '认识自己测评券')
    await app.wait(1000)
    await taps(app, '去支付', 'Quarni币支付', '立即付款', ...'123456')
    await app.wait(300)
    expect([app.routes(), app.query()]).toEqual([[MINE], { tabIndex: '1', integral: '5' }])
    expect(app.text()).toContain('+ 5')
    expect(memberById(1)!.coins).toBe(50_000 - 3490)
    expect(readings()[0]!.detail).toMatchObject({ question: '要不要换工作', material: CARDS, counsellorId: 2 })
  })

  test('a pass pays without a PIN, and is spent', async () => {
    const app = await atTheTiers()
    await taps(app, '优惠券', '测评解读次卡')
    await app.wait(1000)
    await app.tap('去支付')
    expect([app.toast(), app.route()]).toEqual(['支付成功', MINE])
    expect([memberById(1)!.coins, couponOf(memberById(1)!, PASS)]).toEqual([50_000, undefined])
  })

  test('a reading that costs something is not paid without the PIN', async () => {
    const app = await atTheTiers()
    await app.tap('去支付')
    const order = [...orders().values()].at(-1)!
    expect(await payFreeReading({ pay_type: 4, sn: order.sn })).toMatchObject({ code: 0 })
    expect(order).toMatchObject({ fen: 1990, status: 'unpaid' })
  })

  test('a refused order drops the coupon and keeps the tiers open', async () => {
    const app = await atTheTiers({ replies: { [ORDER]: { code: 0, msg: '已售罄' } } })
    await taps(app, '优惠券', '测评解读次卡')
    await app.wait(1000)
    await app.tap('去支付')
    expect([app.toast(), storage.get('coupon_num')]).toEqual(['已售罄', 0])
    expect(app.find('未选择')).toBeTruthy()
  })

  test('without tiers nothing can be ordered', async () => {
    const app = await atTheTiers({ replies: { '/Tarot/getStairPrice': { code: 1, data: [] } } })
    expect(() => app.find('去支付')).toThrow()
  })

  test.for(['', '{', '{}', '[1,2,3]', '[null]'])('nor from the cards "%s"', async info => {
    const app = await startApp(QUESTION, { appraisal_id: 91, info }, { as: CLIENT })
    expect(app.text()).not.toContain(MATCH)
  })
})

test('OH cards: each pick deals anew, and what was seen goes on the first card alone', async () => {
  const replies = { '/Tarot/getDrawOuKaCard': { code: 1, data: [1, 2, 3, 4].map(dealtOhCard) } }
  const app = await startApp('/pages/home/tarot-cards/O_card_start', { appraisal_id: 94 }, { as: CLIENT, replies })
  await taps(app, '卡牌3', '卡牌1', '卡牌4', '卡牌2')
  expect(app.requests('/Tarot/getDrawOuKaCard')).toHaveLength(4)
  await app.wait(3000)

  await app.type('您的疑问', '为什么总是累')
  await app.type('您在第一张牌中所见', '船')
  await app.tap(MATCH)
  expect(app.toast()).toBe('请填写你在第二张牌中所见')
  await app.type('您在第二张牌中所见', '树')
  await app.type('您在第三张牌中所见', '家')
  await taps(app, MATCH, '去支付', 'Quarni币支付', '立即付款', ...'123456')
  expect(materialSent(app).map(({ thumb, whatSeen2 }) => [thumb, whatSeen2])).toEqual([
    [dealtOhCard(3).thumb, '树'],
    [dealtOhCard(1).thumb, undefined],
    [dealtOhCard(4).thumb, undefined],
  ])
  expect(app.query()).toEqual({ tabIndex: '1' })
})

describe('handwriting', () => {
  const open = (o?: Start) => startApp('/pages/home/tarot-cards/handwritingAnalysis', { appraisal_id: 93 }, o)
  async function upload(app: App, name: string) {
    phone.willChoose(picture(name))
    await app.tap('请上传笔迹')
    await app.wait(100)
  }

  test('it takes up to six photos, each with the id of its upload', async () => {
    const app = await open({ as: CLIENT })
    await app.type('请输入您的问题或者疑惑。（不超过100字）…', '看看我的字')
    await app.tap('匹配心理咨询师')
    expect(app.toast()).toBe('请上传你的笔迹')
    for (const name of 'abcdef') await upload(app, `${name}.jpg`)
    expect(app.text()).not.toContain('请上传笔迹')
    await taps(app, '删除图片', '匹配心理咨询师', '去支付')
    const photo = { appraisal_id: '93', id: expect.stringMatching(/\d/), thumb: expect.stringContaining('/files/') }
    expect(materialSent(app)).toEqual(Array(5).fill(photo))
  })

  test('an upload without a file is told, and adds nothing', async () => {
    const app = await open({ as: CLIENT, replies: { '/file/file/upload': { request_id: '7', response_data: {} } } })
    await upload(app, 'a.jpg')
    expect(app.text()).toContain('上传失败')
    await taps(app, '确定', '匹配心理咨询师')
    expect(app.toast()).toBe('请上传你的笔迹')
  })

  test('a visitor is asked to sign in first', async () => {
    const app = await open()
    await app.tap('匹配心理咨询师')
    expect(app.toast()).toBe('未登录')
  })
})
