import { counsellorById, memberOf, priceToday, serviceById } from '@server/world/counselling/counsellors'
import { startApp } from '@test/app'
import { expect, test } from 'vitest'
import { Listed, type SearchFields, searchServices } from './api'

async function found(fields: SearchFields) {
  await startApp('/pages/home/search/search')
  const answer = await searchServices({ is_type: Listed.services, num: 500, ...fields })
  return answer.response_data!.lists.map(row => {
    const counsellor = counsellorById(row.member_id)!
    return { ...memberOf(counsellor), ...counsellor, ...serviceById(row.id)! }
  })
}
type Found = Awaited<ReturnType<typeof found>>[number]

test.for<[SearchFields, (one: Found) => boolean]>([
  [{ level_id: 8 }, one => one.grade > 21],
  [{ c_class_id: [2, 13] }, one => one.classId === 2 || one.concernIds.includes(13)],
  [{ price_qj: 4 }, one => priceToday(one) >= 50_000 && priceToday(one) < 100_000],
  [{ min_price: 600 }, one => priceToday(one) >= 60_000],
  [{ more_where: 1 }, one => one.sex === 1],
  [{ verif_type: 6, c_class_id: 66 }, one => one.price === 0],
  [{ type: 0, verif_type: 12 }, () => true],
  [{ keywords: '又睡不着了' }, one => [13, 66].some(id => one.concernIds.includes(id))],
  [{ keywords: '焦虑 & 失眠' }, one => [11, 13, 34, 66].some(id => one.concernIds.includes(id))],
])('%o finds those that fit and no others', async ([fields, fits]) => {
  const idsOf = (rows: Found[]) => rows.map(({ id }) => id).sort()
  const fitting = (await found({})).filter(fits)
  expect(fitting).not.toEqual([])
  expect(idsOf(await found(fields))).toEqual(idsOf(fitting))
})

test('the first page mixes people who listen for free with others, and a trouble finds first who works on it', async () => {
  const first = (await found({})).slice(0, 10)
  expect(new Set(first.map(one => one.counsellorId)).size).toBe(10)
  expect(first.filter(one => one.price === 0)).toHaveLength(4)
  const sleepless = (await found({ keywords: '睡不着' })).slice(0, 5)
  expect(sleepless.map(one => one.concernIds[0])).toEqual([66, 13, 13, 66, 13])
})

test('each counsellor is listed once, in the order asked for', async () => {
  const all = await found({ is_type: Listed.counsellors, order_by: 4 })
  const helped = all.map(one => one.peopleHelped)
  expect([all.length, new Set(all.map(one => one.counsellorId)).size]).toEqual([40, 40])
  expect(helped).toEqual([...helped].sort((a, b) => b - a))
})

test('in the directory a search keeps the filters, and a pull-down takes back only region, order and text', async () => {
  const app = await startApp('/pages/counsel/index')
  const asked = () => app.requests('/Subscribe/get_subscribe_list').at(-1)!.fields
  for (const text of ['筛选', '精神科医师', '唐', '女咨询师', '500以下', '确定', '排序', '帮助人数']) await app.tap(text)
  await app.type('搜索...', '失眠')
  await app.tap('搜索')
  const filters = { is_type: '1', verif_type: '4', level_id: '5', more_where: '2', price_qj: '5', page: '1', num: '10' }
  expect(asked()).toMatchObject({ ...filters, order_by: '4', keywords: '失眠' })

  await app.pullDown()
  expect(asked()).toMatchObject({ ...filters, order_by: '1', keywords: '' })
})

test('where a filter leaves nobody, 查看全部 lifts it', async () => {
  const app = await startApp('/pages/home/home_item', { type: 3 }, { replies: { get_subscribe_list: 'empty' } })
  for (const text of ['筛选', '线下预约', '确定']) await app.tap(text)
  expect(app.text()).toContain('没有找到“线下预约”的结果')
  await app.tap('查看全部')
  const asked = app.requests('/get_subscribe_list').map(({ fields }) => [fields.subscribe_type, fields.verif_type])
  expect(asked.slice(1)).toEqual([
    ['3', '3'],
    ['0', '3'],
  ])
})
