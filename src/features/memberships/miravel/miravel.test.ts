import { block } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { isMiravel } from '@server/world/memberships/memberships'
import { type App, CLIENT, COUNSELLOR, NEWCOMER, startApp } from '@test/app'
import { payInCoins } from '@test/booking'
import { checkOut } from '@test/paying'
import { expect, test } from 'vitest'

const PURCHASE = '/pages/home/miravelMember/miravelMember'
const CENTRE = '/pages/home/miravelMember/miravelMemberList'
const INSIGHTS = '/pages/home/miravelMember/dataInsights'
const RECORDS = '/pages/home/miravelMember/infoList'

const asked = (app: App) => app.requests('/tiplist').at(-1)?.fields
const figure = (app: App, label: string) => app.find(label).previousElementSibling!.textContent

test.for([
  ['a link', CLIENT, 1, { share_id: 2 }, '开通会员', '2', 1000],
  ['no link', CLIENT, 1, {}, '开通会员', '0', 0],
  ["one's own link", COUNSELLOR, 2, { share_id: 2 }, '续费会员', '2', 0],
] as const)('a purchase through %s', async ([, as, buyer, query, button, from_id, commission]) => {
  const app = await startApp(PURCHASE, query, { as })
  expect(app.text()).toMatch(/月会员¥39\s*¥1.30\/天/)
  await app.tap(button)
  await checkOut(app)
  await payInCoins(app)
  await app.wait(1000)
  expect(app.requests('/vipOrder')[0]?.fields).toMatchObject({ vip_id: '1', from_id, coupons_id: '0' })
  expect([app.route(), isMiravel(buyer), memberById(2)!.amount]).toEqual([CENTRE, true, 268_000 + commission])
  expect(app.text()).toMatch(/Miravel会员会员有效期至 202\d-/)
})

test('a link of somebody who has blocked the buyer sells as none does', async () => {
  const app = await startApp(PURCHASE, { share_id: 3 }, { as: CLIENT, world: () => block(3, 1) })
  const before = memberById(3)!.amount
  await app.tap('开通会员')
  await checkOut(app)
  await payInCoins(app)
  expect([isMiravel(1), memberById(3)!.amount]).toEqual([true, before])
})

test('who was asked to join at an article is back there as a member', async () => {
  const app = await startApp('/pages/home/article/article-item-new', { ids: 1 }, { as: CLIENT })
  await app.tap('换成我的名片')
  await app.tap('确定')
  await app.tap('开通会员')
  await checkOut(app)
  await payInCoins(app)
  await app.wait(1000)
  await app.tap('换成我的名片')
  expect(app.query()).toEqual({ ids: '1', type: 'edit' })
})

test('the picked plan is ordered, and a new checkout forgets the coupon of the one before', async () => {
  const app = await startApp(PURCHASE, {}, { as: CLIENT })
  await app.tap('1年会员')
  await app.tap('开通会员')
  await checkOut(app, '会员开通券')
  expect(app.text()).toContain('189.00')
  await app.back()
  await app.wait(1000)
  await app.tap('开通会员')
  await checkOut(app)
  expect(app.requests('/vipOrder').map(({ fields }) => [fields.vip_id, fields.coupons_id])).toEqual([
    ['2', '19'],
    ['2', '0'],
  ])
})

test('the commissions are listed under their sum', async () => {
  const app = await startApp('/pages/home/miravelMember/commission', {}, { as: COUNSELLOR })
  expect(app.text()).toMatch(/推荐佣金总金额¥49.00.*月会员.*已发放.*获取佣金：¥10.00.*1年会员.*获取佣金：¥39.00/)
})

test('the lists behind the centre count what it counts', async () => {
  const app = await startApp(CENTRE, {}, { as: COUNSELLOR })
  const [tips, contacts, orders] = ['打赏金额', '私信量', '订单'].map(label => figure(app, label))
  expect(Number(orders)).toBeGreaterThan(0)

  await app.tap('打赏金额')
  expect(app.text()).toContain(`总打赏金额¥${tips!.replace(/\/(\d+)人/, '($1人打赏)')}`)
  expect(asked(app)).toMatchObject({ type: '1', article_id: '0', limit: '10', keywords: '' })
  await app.tap('打赏规则')
  expect(app.text()).toContain('原创作者60%，转发者40%')
  await app.tap('确定')
  await app.back()

  await app.tap('订单')
  expect(app.text().match(/订单编号/g)).toHaveLength(Number(orders))
  await app.back()

  await app.tap('私信量')
  expect(app.text()).toContain(`共${contacts}人私信`)
  await app.tap('查看')
  expect(app.query()).toEqual({ conversationID: 'C2C201' })
})

test('a block takes a chat out of the list and of what the centre counts', async () => {
  const app = await startApp(CENTRE, {}, { as: COUNSELLOR, world: () => block(2, 201) })
  const contacts = figure(app, '私信量')
  await app.tap('私信量')
  expect([app.text().includes(`共${contacts}人私信`), app.all('li').length]).toEqual([true, Number(contacts)])
})

test('a sum that the server leaves out is 0 only where nothing was brought', async () => {
  const sumOf = async (list: object[]) => {
    const app = await startApp(RECORDS, { type: 1 }, { as: CLIENT, replies: { tiplist: { code: 1, count: list.length, list } } })
    return app.all('.sum')[0]?.textContent
  }
  expect([await sumOf([]), await sumOf([{ title: '普通标题' }])]).toEqual(['¥0.00', '¥--'])
})

test('who has not started gets the first steps instead of figures', async () => {
  const app = await startApp(CENTRE, {}, { as: NEWCOMER })
  expect(app.text()).not.toMatch(/引流人次|名片管理/)
  await app.tap('去发布')
  expect(app.text()).toMatch(/^发布动态/)
})

test('a tip takes its title from its first block where it has blocks, and shows no amount of 0', async () => {
  const list = [
    { new: '1', json: [{ type_title: '块标题' }], title: '旧', price: 0 },
    { title: '普通标题', price: 250 },
  ]
  const app = await startApp(RECORDS, { type: 1 }, { as: CLIENT, replies: { tiplist: { code: 1, count: 2, price: 250, list } } })
  expect(app.all('li').map(row => row.textContent)).toEqual(['块标题打赏人：打赏时间：', '普通标题打赏人：打赏时间：¥2.50'])
})

test("a copy's orders open from the insights, and claim no commission", async () => {
  const app = await startApp(INSIGHTS, {}, { as: COUNSELLOR })
  const withOrder = app.all('article').findIndex(card => card.textContent.includes('1订单数'))
  await app.tap('订单数', withOrder)
  expect(asked(app)).toMatchObject({ type: '3', article_id: '31', limit: '20' })
  expect(app.text()).toMatch(/订单总金额¥ 300.00.*购买人：林晓.*订单金额：¥300.00/)
  expect(app.text()).not.toContain('获取佣金')
})

test('a non-member sees only the visits, and still reaches the lists', async () => {
  const data = [{ id: 9, json: [{}], member: { nickname: '陈知远' }, views: 7, tip: 250 }]
  const app = await startApp(INSIGHTS, {}, { as: CLIENT, replies: { insights: { code: 1, count: 1, vip: '0', data } } })
  expect(app.text()).toMatch(/陈知远.*7引流人次(会员可见\S+?){4}/)
  expect(app.text()).not.toContain('2.50')
  await app.tap('私信量')
  expect(asked(app)).toMatchObject({ type: '2', article_id: '9' })
})
