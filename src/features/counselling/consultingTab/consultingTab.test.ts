import { consultations } from '@server/world/counselling/consultations'
import { type App, CLIENT, NEWCOMER, type Start, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { PROFILE } from '@/features/kit/routes/openProfile'

const TAB = '/pages/home/MyConsultingRoom/MyConsultingRoom'
const INVITATION = '立即免费预约，匹配你的咨询师'
const NO_ADVERTS = { '/Website/banner': { code: 1, response_data: { lists: [], count: 0 } } }

const openTab = (o: Start = {}) => startApp(TAB, {}, { ...o, replies: { ...NO_ADVERTS, ...o.replies } })
const asked = (app: App) => app.requests('/Subscribe/get_subscribe_list').at(-1)!.fields
const cards = (app: App) => app.all('li.person')

async function openAll() {
  const app = await openTab({ as: CLIENT })
  await app.tap('全部咨询师')
  return app
}

test('a visitor is told so and invited, and is never sent to sign in', async () => {
  const app = await openTab()
  expect(app.toast()).toBe('您未登录')
  await app.wait(2000)
  for (const block of ['快速匹配咨询师', '自我疗愈指南', '心知百科']) expect(app.text()).toContain(block)
  await app.tap(INVITATION)
  expect([app.routes(), app.query()]).toEqual([
    [TAB, '/pages/home/zixun/index'],
    { open_name: '更多', open_type: '0', istype: '8' },
  ])
})

test.for<[string, Start, string]>([
  ['rooms', { as: CLIENT }, '剩余时长'],
  ['no order yet', { as: NEWCOMER }, INVITATION],
  ['orders, but no room', { as: CLIENT, replies: { '/ChatRoom/xunlian': { code: 1, data: [] } } }, '您暂无咨询室'],
  ['no connection', { as: CLIENT, mood: 'offline' }, '网络连接失败'],
])('the room block with %s', async ([, start, text]) => {
  const app = await openTab(start)
  expect(app.text()).toContain(text)
  expect(app.text().includes(INVITATION)).toBe(text === INVITATION)
})

test('the rooms are those of now, whenever the tab shows again', async () => {
  const app = await openTab({ as: CLIENT })
  await app.open('/pages/min/shield/shield')
  const [order] = consultations().filter(({ title }) => title === '连麦解读')
  expect(app.all('button.room').length).toBe(0)
  order!.secondsLeft = 0
  await app.back()
  expect(app.text()).toMatch(/^(?!.*连麦解读).*剩余时长/)
})

test('"去下单" turns to all counsellors without opening a page', async () => {
  const app = await openTab({ as: CLIENT, replies: { '/ChatRoom/xunlian': { code: 1, data: [] } } })
  await app.tap('去下单')
  expect([app.routes(), cards(app).length, asked(app).class_id]).toEqual([[TAB], 10, '0'])
})

test('quickly typed letters are all searched, from the first page', async () => {
  const app = await openAll()
  await app.scrollToEnd()
  for (const text of ['焦', '焦虑', '焦虑不', '焦虑不见']) await app.type('搜索你感兴趣的咨询师', text)
  expect(asked(app)).toMatchObject({ keywords: '焦虑不见', page: '1', is_type: '2', type: '1' })
  expect(app.text()).toContain('没有找到“焦虑不见”的结果')
  await app.tap('查看全部')
  expect([cards(app).length, asked(app).keywords]).toEqual([10, ''])
})

test('a price that was reset no longer filters', async () => {
  const app = await openAll()
  for (const text of ['筛选', '500-1000', '塔罗咨询师', '确定']) await app.tap(text)
  expect(asked(app)).toMatchObject({ price_qj: '4', verif_type: '10' })
  for (const text of ['筛选·2', '重置', '确定']) await app.tap(text)
  expect(asked(app)).toMatchObject({ price_qj: '0', verif_type: '0' })
})

test('back from a profile the list keeps its place; a chosen class gives way to the first navigation class', async () => {
  const app = await openAll()
  async function visitFirst(name: string) {
    cards(app)[0]!.click()
    await app.wait(1000)
    expect([app.route(), app.text()]).toEqual([PROFILE, expect.stringContaining(`名片${name}`)])
    await app.back()
    await app.wait(500)
  }
  await app.scrollToEnd()
  await visitFirst('袁素心')
  expect(cards(app)).toHaveLength(20)

  for (const text of ['更多', '亲子教育', '确定']) await app.tap(text)
  expect(asked(app).class_id).toBe('3')
  app.reply('/subscribe/subscribeClassMemberList', { code: 1, response_data: { lists: [{ id: 21, pid: 2, title: '亲密关系' }] } })
  await visitFirst('方念慈')
  expect(asked(app)).toMatchObject({ class_id: '0', c_class_id: '21', page: '1' })
})
