import { memberById } from '@server/world/account/members'
import { postscripts } from '@server/world/content/businessCards'
import { type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { ask } from '@test/asking'
import { expect, test } from 'vitest'
import { tipOrder } from './api'
import { CARD, KINDS, POSTSCRIPT } from './kinds'

const ARTICLE = '/pages/home/article/article-item-new'

async function taps(app: App, texts: Iterable<string>) {
  for (const text of texts) await app.tap(text)
}

test('a tip on a copy is shared 60 to 40, its coins stay coins, and the thanks lead to the forwarder', async () => {
  const app = await startApp(ARTICLE, { ids: 34 }, { as: CLIENT })
  const coins = () => [2, 3].map(id => memberById(id)!.coins)
  const [first = 0, forwarder = 0] = coins()
  await app.tap('打赏 1')
  await app.type('请输入金额', '0')
  await app.tap('确认打赏')
  expect([app.toast(), app.requests('/tipOrder')]).toEqual(['请输入金额', []])
  await app.type('请输入金额', '19.99')
  await taps(app, ['确认打赏', 'Quarni币支付', '立即付款', ...'123456'])
  await app.wait(2000)
  expect(app.requests('/tipOrder')[0]?.fields).toMatchObject({ article_id: '34', price: '1999' })
  expect(coins()).toEqual([first + 1199, forwarder + 800])
  await app.tap('好的')
  expect(app.query()).toEqual({ conversationID: 'C2C3' })
})

test.for([
  ['a reader', 1, '操作成功'],
  ['its first author', 2, '不能打赏自己的文章'],
  ['whoever forwarded it', 3, '不能打赏自己的文章'],
] as const)('a tip of %s is judged by who gets it', async ([, member, msg]) => {
  expect(await ask(member, tipOrder, { article_id: 34, price: 660 })).toMatchObject({ msg })
})

test('a preset is sent as it is, also after an amount was typed', async () => {
  const app = await startApp(ARTICLE, { ids: 34 }, { as: CLIENT })
  await app.tap('打赏 1')
  await app.type('请输入金额', '5')
  await taps(app, ['¥6.60', '确认打赏'])
  expect(app.requests('/tipOrder')[0]?.fields.price).toBe('660')
})

test('a postscript is added once, reaches its editor unchanged, and is put to use', async () => {
  const app = await startApp(KINDS[POSTSCRIPT].listPage, {}, { as: COUNSELLOR })
  await taps(app, ['增加个人介绍', '确认'])
  expect(app.toast()).toBe('请输入标题')
  await app.type('请输入标题', 'A&B #1?')
  await app.type('请输入内容', '你好')
  await taps(app, ['确认', '确认'])
  await app.wait(800)
  await app.tap('编辑', 1)
  expect(app.find('请输入标题')).toHaveProperty('value', 'A&B #1?')
  await app.type('请输入内容', '再见')
  await app.tap('确认')
  await app.wait(800)
  await app.tap('使用')
  expect(postscripts.of(2)).toMatchObject([{ title: 'A&B #1?', content: '再见' }, { id: 2 }])
})

test('with five there is no adding, until one is deleted', async () => {
  const world = () => void postscripts.of(1).push(...[11, 12, 13, 14, 15].map(id => ({ id, title: `第${id}` })))
  const app = await startApp(KINDS[POSTSCRIPT].listPage, {}, { as: CLIENT, world })
  expect(app.text()).not.toContain('增加')
  await app.tap('删除')
  expect([app.toast(), !!app.find('增加个人介绍')]).toEqual(['删除成功', true])
})

test('a card needs its code, and nobody changes the card of another', async () => {
  const info = { id: 2, title: '咨询师', name: '林晓', mobile: '1', thumb: '/a.png', ewm: '/b.png' }
  const app = await startApp(KINDS[CARD].editorPage, { type: 'edit', info }, { as: CLIENT })
  await app.tap('确认')
  expect(app.toast()).toBe('名片不存在')
  await taps(app, ['删除图片', '确认'])
  expect(app.toast()).toBe('请上传二维码')
})
