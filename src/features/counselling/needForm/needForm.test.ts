import { SeededNeed } from '@server/features/counselling/needSeeds'
import { memberById } from '@server/world/account/members'
import { needById, needs, needsPublishedBy, referralsOf } from '@server/world/counselling/needs'
import { type App, CLIENT, startApp } from '@test/app'
import { peer, user } from '@test/peers'
import { expect, test } from 'vitest'
import { quietly } from '@/core/answers'
import { incomingRecord } from '@/platform/im'
import { publishNeed, referrals } from './api'

const FORM = '/pages/Questionnaire/ReleaseRequirements/ReleaseRequirements'

async function publish(app: App, ...taps: string[]) {
  for (const text of taps) await app.tap(text)
  await app.wait(900)
  await app.tap('发布需求')
}

async function pay(app: App) {
  for (const text of ['立即付款', '确认支付']) await app.tap(text)
  await app.wait(3000)
}

test.for([
  [['恋爱婚姻'], '请先同意协议'],
  [['已阅'], '什么事情影响了你?'],
  [['已阅', '恋爱婚姻', '恋爱婚姻'], '什么事情影响了你?'],
] as const)('after %j nothing is ordered', async ([taps, told]) => {
  const app = await startApp(FORM, {}, { as: CLIENT })
  await publish(app, ...taps)
  expect([app.toast(), app.requests('DemandAdd')]).toEqual([told, []])
})

test.for([
  [[], undefined, '请选择价格'],
  [
    [
      { id: 1, type_id: 1, price_list: [60] },
      { id: 4, type_id: 2, price_list: [120] },
    ],
    '120',
    undefined,
  ],
] as const)('with the tiers %j the last is preselected', async ([data, price, told]) => {
  const app = await startApp(FORM, {}, { as: CLIENT, replies: { gerPrice: { code: 1, data } } })
  await publish(app, '已阅', '恋爱婚姻')
  expect([app.requests('DemandAdd')[0]?.fields.price, app.toast()]).toEqual([price, told])
})

test('with nobody there, a paid need says so, and that it can be taken back', async () => {
  const app = await startApp(FORM, {}, { as: CLIENT })
  expect(app.text()).toContain('现在没有咨询师在线')
  await publish(app, '已阅', '恋爱婚姻')
  await pay(app)
  await app.wait(1000)
  expect(app.text()).toContain('现在没有咨询师在线，有人接单会马上告诉您。您可以随时结束匹配，费用全额退回。')
})

test('a need is listed and offered to the counsellor once it is paid', async () => {
  const app = await startApp(FORM, {}, { as: CLIENT })
  const counsellor = await peer('2')
  const before = needs().length
  await app.type('记录一些事情', 'A&B #1?')
  await publish(app, '孤独', '焦虑', '恋爱婚姻', '职场发展', '已阅')
  const sent = { title: '孤独,焦虑', c_class_id: '2,4', price: '200', id: '7', type_id: '3', duration: '3600', protocol: '1' }
  expect([app.requests('DemandAdd')[0]!.fields, needs().length]).toMatchObject([sent, before])

  await pay(app)
  const offer = { RecommendedIM: 2, id: needs()[0]!.id, content: 'A&B #1?', order_price: 20_000 }
  expect(counsellor.heard.received.map(incomingRecord)).toMatchObject([offer])
  await app.tap('确定')
  await app.wait(450)
  expect([app.routes(), app.text()]).toEqual([
    ['/pages/Questionnaire/TaskCenter/TaskCenter'],
    expect.stringMatching(/待接单孤独、焦虑.*已通知咨询师，有人接单会马上告诉您 ?剩余匹配时间/),
  ])
})

test.for([
  ['as it was given', '5', '2', {}, 1],
  ['by a stranger', '4', '2', {}, 0],
  ['to somebody else', '5', '4', {}, 0],
  ['with a better price', '5', '2', { order_price: 999_900 }, 0],
] as const)('a referral that is sent %s', async ([, from, to, change, arrived]) => {
  await startApp(FORM, {}, { as: CLIENT })
  const [sender, addressee] = [await peer(from), await peer(to)]
  const data = JSON.stringify({ ...referralsOf(needById(SeededNeed.overdue)!)[0], ...change })
  await quietly(sender.send(sender.custom(user(to), { data })))
  expect(addressee.heard.received).toHaveLength(arrived)
})

test('a paid need whose counsellors can’t be fetched is not offered for publishing again', async () => {
  const app = await startApp(FORM, {}, { as: CLIENT, replies: { GetReferralCounselor: 'refused' } })
  await publish(app, '已阅', '恋爱婚姻')
  await pay(app)
  expect([app.route(), app.all('.btn').map(button => button.textContent)]).toEqual([FORM, ['查看需求']])
})

test('the server works out the price, from its own tiers only', async () => {
  await startApp(FORM, {}, { as: CLIENT })
  const wish = {
    title: [],
    content: '',
    sex: 0 as const,
    class_id: '' as const,
    protocol: 1 as const,
    c_class_id: [1],
    id: 1,
    type_id: 1,
  }
  const order = await publishNeed({ ...wish, price: 100, duration: 1500 })
  const refused = [
    await publishNeed({ ...wish, price: 1, duration: 3600 }),
    await publishNeed({ ...wish, price: 60, duration: 60 }),
  ]
  refused.push(await referrals({ sn: order.order_id! }))
  expect([order.price, refused.map(({ code }) => code), needsPublishedBy(memberById(1)!).length]).toEqual([41.67, [0, 0, 0], 3])
})
