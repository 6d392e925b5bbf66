import { place } from '@test/widget'
import { expect, test } from 'vitest'
import { DialogKind } from './kinds'
import UniPopupDialog from './UniPopupDialog.vue'

const orders = Array.from({ length: 12 }, (_, index) => ({ title: `订单${index}`, type: 1 }))
const rukou = [
  { name: '普通直播', value: 1 },
  { name: '连麦直播', value: 0 },
]
const open = (given: object) => place(UniPopupDialog, { modelValue: true, ...given }, ['confirm', 'close'])

test.each([
  [{ txt_type: DialogKind.orders, data_list: orders }, [], [0, orders[0]]],
  [{ txt_type: DialogKind.orders, data_list: orders }, ['订单11'], [9, orders[11]]],
  [{ txt_type: DialogKind.liveKinds, rukou }, [], [1, rukou[0]]],
  [{ txt_type: DialogKind.liveKinds, rukou }, ['连麦直播'], [0, rukou[1]]],
  [{ mode: 'input', value: 12 }, [], ['12']],
])('confirms its choice, case %#', async (given, taps, answer) => {
  const { app, props, heard } = await open(given)
  await app.tapMask()
  for (const text of [...taps, '确定']) await app.tap(text)
  expect([heard, props.modelValue]).toEqual([[['confirm', ...answer]], false])
})

test('with beforeClose only the parent closes it', async () => {
  const { app, props } = await open({ beforeClose: true, content: '继续？' })
  await app.tap('确定')
  await app.back()
  expect(props.modelValue).toBe(true)
  expect(app.text()).not.toContain('取消')
})

test.each([
  ['refused', [['close']]],
  ['offline', []],
] as const)('不在提示 closes it on any answer, and only then: the server is %s', async (mood, events) => {
  const { app, heard } = await open({ txt_type: DialogKind.stoppable })
  app.mood(mood)
  await app.tap('不在提示')
  expect([app.requests('/cancelPopup').length, heard]).toEqual([1, events])
})
