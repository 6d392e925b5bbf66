import { accountOf } from '@server/messaging/accounts'
import { blockedBy } from '@server/world/account/blocks'
import { CLIENT, NEWCOMER, startApp } from '@test/app'
import { expect, test } from 'vitest'

test('a chat with somebody whom one has blocked says so, in the place of its field, until the block is lifted', async () => {
  const world = () => {
    blockedBy(1).add(3)
    accountOf('3').lines.add({ send() {}, close() {} })
  }
  const app = await startApp('/TUIKit/TUI-Chat/chat', { conversationID: 'C2C3' }, { as: CLIENT, world })
  expect(app.text()).toContain('您已屏蔽对方，彼此收不到消息')
  expect(() => app.find('请输入新消息')).toThrow()
  await app.tap('解除屏蔽')
  expect([app.toast(), blockedBy(1).has(3)]).toEqual(['已解除屏蔽', false])
  expect(app.find('请输入新消息')).toBeTruthy()
  expect(app.text()).toContain('在线')
  expect(app.find('连麦')).toBeTruthy()
})

test.for([
  ['/pages/home/index', 3, '陈知远'],
  ['/pages/home/index_new', 2, '21 天情绪自愈课'],
  ['/pages/home/MyConsultingRoom/MyConsultingRoom', 2, '苏静宜'],
  ['/pages/new_class/index', 2, '苏静宜'],
] as const)('whoever was blocked is gone from the tab %s beneath, and comes back with it lifted', async ([tab, id, shown]) => {
  const app = await startApp(tab, {}, { as: NEWCOMER })
  await app.wait(2000)
  expect(app.text()).toContain(shown)
  await app.open('/pages/min/yisuse/jubao', { id, member_id: id })
  await app.tap('屏蔽拉黑用户')
  await app.back()
  expect(app.text()).not.toContain(shown)
  await app.open('/pages/min/shield/shield')
  await app.tap('解除屏蔽')
  await app.back()
  expect(app.text()).toContain(shown)
})
