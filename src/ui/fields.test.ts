import { showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h } from 'vue'
import CommentEntry from './CommentEntry.vue'

test('Enter sends, but not where it only ends a word of an input method', async () => {
  let sent = 0
  const app = await showPart(() =>
    h(CommentEntry, { modelValue: 'wo xiang', placeholder: '说点什么', onSend: () => void sent++ }),
  )
  const press = (how: KeyboardEventInit) =>
    app.all('input')[0]!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', ...how }))
  press({ isComposing: true })
  // As Safari tells it: the composition is over by then.
  press({ keyCode: 229 })
  expect(sent).toBe(0)
  press({ keyCode: 13 })
  expect(sent).toBe(1)
})
