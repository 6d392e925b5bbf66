import { CLIENT, showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h } from 'vue'
import VideoCover from './VideoCover.vue'
import WorkCard from './WorkCard.vue'

const article = { id: 9, type_id: 1, new: '2', title: '标题', forward_id: '0' }
const heard = { onRemove() {}, onEdit() {}, onChangeCard() {} }

test.for([
  [{ integral: 30 }, /原创.*30Davoder.*删除编辑$/],
  [{ forward_id: '4', integral: '0' }, /转发.*免费.*删除 ?更换名片\/介绍$/],
  [{ status: '2', views: 7, tipnum: 0 }, /7引流人次0转发人数0\/0人打赏金额/],
  [{ status: '2', tip: 1250, tipnum: 2 }, /12\.50\/2人/],
  [{ status: '3', remarks: '含广告' }, /编辑拒绝原因：含广告$/],
] as const)('an own article with %o reads %s', async ([own, text]) => {
  const app = await showPart(() => h(WorkCard, { row: { ...article, ...own }, kind: 'article', ...heard }))
  expect(app.text()).toMatch(text)
})

test('buttons and figures keep their taps', async () => {
  let removed = 0
  const app = await showPart(() => h(WorkCard, { row: { ...article, status: 2 }, kind: 'article', onRemove: () => removed++ }), {
    as: CLIENT,
  })
  await app.tap('删除')
  await app.tap('私信量')
  expect([removed, app.routes().length, app.text()]).toEqual([1, 2, expect.stringMatching(/^私信记录共0人私信/)])
})

test('a video under review stays shut, any other opens', async () => {
  const cover = (title: string, props: object) => h(VideoCover, { row: { id: 201, member_id: 2, title }, ...props })
  const app = await showPart(() => [cover('待审', { underReview: true }), cover('公开', {})])
  await app.tap('待审')
  expect(app.text()).toContain('该视频正在审核，暂不支持操作')
  await app.tap('确定')
  await app.tap('公开')
  expect([app.routes().length, app.text()]).toEqual([2, '跟着海浪做一次深呼吸'])
})
