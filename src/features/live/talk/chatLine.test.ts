import { showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h } from 'vue'
import ChatLine from './ChatLine.vue'

test.for([
  ['anchor', [2], '主播', ['/static/live/badge-2.svg']],
  ['Admin', [], '管理', []],
  ['Admin', [1], undefined, ['/static/live/badge-1.svg']],
  ['belv', [3], '粉丝', []],
  ['constructor', undefined, undefined, []],
] as const)('a line of "%s" with the levels %j has the tag %s', async ([cmd, level, tag, badges]) => {
  const app = await showPart(() => h(ChatLine, { row: { msg_type: 'user', content: '你好', cmd, level: level && [...level] } }))
  expect([app.all('.tag')[0]?.textContent, app.all('.line img').map(img => img.getAttribute('src'))]).toEqual([tag, badges])
})
