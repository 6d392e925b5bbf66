import { affiliations, staffOf } from '@server/world/stores/affiliations'
import { storeById, stores } from '@server/world/stores/stores'
import { SEEDS_FROM } from '@server/world/state'
import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { ReviewState } from '@/features/stores/directory/api'

const HUB = '/pages/min/studio/listengroupmerging'
const GROUPS = '/pages/min/studio/wo/index'
const EDIT = '/pages/min/studio/wo/xiugai'
const id = SEEDS_FROM.stores

test.for([
  [ANCHOR, [], ['催眠中心']],
  [COUNSELLOR, [], ['倾听小组']],
  [COUNSELLOR, [1], ['催眠中心', '倾听小组']],
  [COUNSELLOR, [2], ['倾听小组', '线下门店']],
  ['13800000102', [], ['线下门店']],
  [CLIENT, [], []],
] as const)('the hub leads %s, who applied for %o, to a console for each kind of store', async ([as, applied, shown]) => {
  const own = { ownerId: Number(as.slice(-3)), review: ReviewState.waiting }
  const world = () => applied.forEach(store => Object.assign(storeById(store)!, own))
  const app = await startApp(HUB, {}, { as, world })
  expect(app.all('nav b').map(title => title.textContent)).toEqual(shown)
})

test('only a group that has passed can be edited, and a refused one says why', async () => {
  const refusal = '简介 & 资质 = 不足 #2'
  const world = () => stores().forEach(store => store.refusal && (store.refusal = refusal))
  const app = await startApp(GROUPS, {}, { as: COUNSELLOR, world })
  await app.tap('审核中')
  await app.tap('周末倾听小组')
  expect([app.route(), app.toast()]).toEqual([GROUPS, '审核中'])
  await app.tap('已拒绝')
  await app.tap('查看原因')
  expect([app.route(), app.text()]).toEqual(['/pages/min/studio/wo/content', expect.stringContaining(refusal)])
})

test('an edited introduction is saved, and nothing else changes', async () => {
  const app = await startApp(EDIT, { id }, { as: COUNSELLOR })
  const before = { ...storeById(id)! }
  await app.type('请输入工作室简介…', '')
  await app.tap('保存')
  expect(app.toast()).toBe('请输入工作室简介')
  await app.type('请输入工作室简介…', '夜里也有人在听。')
  await app.tap('保存')
  expect([app.toast(), storeById(id)]).toEqual(['提交成功', { ...before, introduction: '夜里也有人在听。' }])
})

test('a group without a picture needs one first', async () => {
  const world = () => Object.assign(storeById(id)!, { picture: 'null', introduction: '' })
  const app = await startApp(EDIT, { id }, { as: COUNSELLOR, world })
  await app.tap('保存')
  expect([app.toast(), app.text().includes('点击上传')]).toEqual(['请上传工作室头像', true])
})

test.for([
  ['待处理', '同意', '成功', 5],
  ['待处理', '拒绝', '取消成功', 4],
  ['已挂靠', '取消挂靠', '取消挂靠成功', 3],
] as const)('under %s, %s takes the row away', async ([tab, button, told, staff]) => {
  const app = await startApp('/pages/min/studio/guakao/guakao', { id }, { as: COUNSELLOR })
  await app.tap(tab)
  const rows = app.all('article').length
  await app.tap(button)
  if (button !== '同意') {
    expect(app.all('article')).toHaveLength(rows)
    await app.tap('确定')
  }
  expect([app.toast(), app.all('article').length, staffOf(storeById(id)!).length]).toEqual([told, rows - 1, staff])
})

test('a decision that the server refuses leaves the application', async () => {
  const app = await startApp('/pages/min/Store-management/attached', { id: 1 }, { as: ANCHOR })
  await app.tap('待处理')
  const [open] = affiliations().filter(one => one.storeId === 1)
  open!.storeId = 2
  await app.tap('同意')
  expect([app.toast(), open!.status]).toEqual(['申请不存在', 1])
  await app.tap('同意', 1)
  expect([app.toast(), app.all('li.person').length]).toEqual(['操作成功', 1])
})
