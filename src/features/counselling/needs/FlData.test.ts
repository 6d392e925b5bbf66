import { expect, test } from 'vitest'
import { h, ref } from 'vue'
import type { Numeric } from '@/core/endpoints'
import { showPart } from '@test/app'
import FlData from './FlData.vue'

const icons = [...'甲乙丙丁'].map((title, index) => ({ id: index + 1, title }))

test.for([
  [0, '丙乙丁', ['1', 3, 2, 4], undefined],
  [1, '丙乙丁', ['1', 3, 2, 4], undefined],
  [4, '丙乙丁', ['1', 3, 2], '标签已达到上线'],
  [4, '丙乙甲丁', [3, 2, 4], undefined],
] as const)('with %s slots and the first tag chosen, tapping %s', async ([isbq, tapped, chosen, told]) => {
  const ids = ref<Numeric[]>(['1'])
  const app = await showPart(() =>
    h(FlData, { icons, isbq, modelValue: ids.value, 'onUpdate:modelValue': next => (ids.value = next) }),
  )
  for (const title of tapped) await app.tap(title)
  expect([ids.value, app.toast()]).toEqual([chosen, told])
})
