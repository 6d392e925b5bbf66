import { say } from '@server/messaging/chats'
import { CLIENT, showPart } from '@test/app'
import { layOut } from '@test/layout'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { device } from '@/platform/device'
import { useHistory } from './history'
import MessageList from './MessageList.vue'
import { pairSource } from './sources'

async function listIn(mode: 'normal' | 'selection') {
  const part = {
    setup() {
      const history = useHistory('C2C102')
      void history.newest(pairSource('102'))
      return () => h(MessageList, { history, mode })
    },
  }
  const app = await showPart(part, { as: CLIENT, world: () => (layOut(), say(102, 1, '先深呼吸'), say(102, 1, '再慢慢说')) })
  await app.wait(200)

  function select(text: string, from: number, to: number) {
    const words = [...app.find(text).childNodes].find(node => node.textContent === text)!
    document.getSelection()?.setBaseAndExtent(words, from, words, to)
    document.dispatchEvent(new Event('selectionchange'))
  }
  return { app, select, isOpen: () => app.all('[role=dialog]').length > 0 }
}

test('the menu follows a selection from message to message, and copies only what is selected', async () => {
  const copy = vi.spyOn(device, 'copy').mockResolvedValue(true)
  const { app, select, isOpen } = await listIn('selection')
  select('再慢慢说', 1, 3)
  await app.wait(500)
  expect(isOpen()).toBe(false)
  await app.wait(100)
  expect(isOpen()).toBe(true)

  select('先深呼吸', 1, 4)
  document.dispatchEvent(new Event('touchend'))
  await app.wait(100)
  await app.tap('复制')
  expect([copy.mock.calls, isOpen(), document.getSelection()?.rangeCount]).toEqual([[['深呼吸']], false, 0])
})

test.for([
  ['selection', [true, false]],
  ['normal', [false, false]],
] as const)('in the mode %s, selecting and letting go leave the menu open: %j', async ([mode, expected]) => {
  const { app, select, isOpen } = await listIn(mode)
  const open = []
  for (const end of [2, 0]) {
    select('先深呼吸', 0, end)
    await app.wait(600)
    open.push(isOpen())
  }
  expect(open).toEqual(expected)
})
