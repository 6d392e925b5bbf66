import { showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h } from 'vue'
import Stepper from './Stepper.vue'

async function show(props: InstanceType<typeof Stepper>['$props']) {
  const reports: number[] = []
  const app = await showPart(() => h(Stepper, { ...props, onChange: value => reports.push(value) }))
  return { app, reports }
}

test.for([
  [{ value: 11, min: 1, max: 12 }, '++', [11, 12], '已选择最大数量'],
  [{ value: 60, min: 60, max: 600, step: 60 }, '-', [60], '已选择最小咨询时长'],
  [{ value: 1, min: 1, max: 90000, quantity: true }, '-', [1], '已选择最小数量'],
  [{ value: 7, max: 20, step: 5 }, '+++', [7, 12, 17], undefined],
  [{ value: 0.2, max: 1, step: 0.1 }, '+', [0.2, 0.3], undefined],
  [{ value: 15, min: 60, max: 600, step: 15 }, '-+', [15, 30], undefined],
  [{ value: 2, max: 9, disabled: true }, '+', [2, 3], undefined],
  [{ value: 2, max: 9, disabled: true, readonly: false, quantity: true }, '+', [2], '不可编辑！'],
] as const)('%o pressed %s reports %o', async ([props, presses, expected, told]) => {
  const { app, reports } = await show(props)
  for (const press of presses) await app.tap(press === '+' ? '增加数量' : '减少数量')
  expect([reports, app.toast()]).toEqual([expected, told])
})

test.for([
  ['99', 12],
  ['', 0],
] as const)('leaving the field with "%s" gives %i', async ([typed, last]) => {
  const { app, reports } = await show({ value: 3, min: 1, max: 12, readonly: false })
  await app.type('数量', typed)
  app.find('数量').dispatchEvent(new Event('blur'))
  await app.wait()
  expect(reports.at(-1)).toBe(last)
})
