import { storeById } from '@server/world/stores/stores'
import { expect, test } from 'vitest'
import { CLIENT, startApp } from '@test/app'

const STORE = '/pages/min/Store-management/store_details'
const MAPPED = '/pages/min/Store-management/store_details_2'

const tagged = () => void (storeById(1)!.tags = ['a', '', ...'bcdefgh'])

test.for([
  [STORE, { store_id: 1 }, '催眠中心', '999', 'abcdef', '韩立言'],
  [STORE, { store_id: 2 }, '门店', '777', undefined, '梁仲文'],
  [STORE, { store_id: 1, typess: 1 }, '门店', '777', 'abcdef', '韩立言'],
  [MAPPED, { store_id: 1 }, '催眠中心', '999', 'abcdefgh', '韩立言'],
] as const)('%s %o speaks of a %s', async ([route, query, word, sss_sss, tags, counsellor]) => {
  const app = await startApp(route, query, { as: CLIENT, world: tagged })
  expect(app.text()).toMatch(new RegExp(`(?<!上海|北京)(上海|北京)市..区.*${word}介绍.*${word}咨询师`))
  if (tags)
    expect(
      app
        .all('.tags li')
        .map(tag => tag.textContent)
        .join(''),
    ).toBe(tags)
  await app.tap(counsellor)
  expect(app.query()).toMatchObject({ store_id: String(query.store_id), sss_sss })
  expect(app.text()).toContain(`名片${counsellor}`)
})

test('a store is followed once for a double tap, and a visitor is asked to sign in', async () => {
  const app = await startApp(STORE, { store_id: 5 }, { as: CLIENT })
  app.find('关注').click()
  await app.tap('关注')
  expect([app.toast(), app.requests('attention_operation').length]).toEqual(['已关注', 1])
  const visitor = await startApp(STORE, { store_id: 5 })
  await visitor.tap('关注')
  expect([visitor.toast(), visitor.requests('attention_operation')]).toEqual(['未登录', []])
})

test('the way to a store is shown only to those who come from outside', async () => {
  const app = await startApp(MAPPED, { store_id: 1, port: '' })
  const opened = app.text().includes('查看位置')
  const listed = await startApp(MAPPED, { store_id: 1, port: 1 })
  expect([opened, listed.text().includes('查看位置')]).toEqual([true, false])
})

test('a listening group shows its leader beside its members, or alone', async () => {
  const app = await startApp('/pages/www_md/items', { member_id: 3609 }, { as: CLIENT })
  expect(app.text()).toMatch(/小组组长.*小组成员/)
  const lonely = await startApp('/pages/www_md/items', { member_id: 3611 }, { as: CLIENT })
  expect(lonely.text()).toContain('当前小组暂无组员')
})
