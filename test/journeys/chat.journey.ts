import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, site } from './site'

const CHAT = '/TUIKit/TUI-Chat/chat?conversationID=C2C'

test('a text arrives, is read and stands once after a reload; with the switch on the next is masked', async () => {
  const client = await site.open(`${CHAT}2`, { as: CLIENT })
  await client.tap('确定')
  await client.type('消息', '今天好多了')
  await client.tap('发送')
  await client.sees('未读')

  const counsellor = await site.open(`${CHAT}1`, { as: COUNSELLOR })
  await client.find('未读').waitFor({ state: 'detached' })
  await counsellor.page.reload()
  await expect.poll(() => counsellor.find('今天好多了').count()).toBe(1)

  await counsellor.tap('聊天设置')
  await counsellor.page.getByRole('switch', { name: '阅后即焚' }).tap()
  await counsellor.settle()
  await counsellor.tap('返回')
  await counsellor.type('消息', '只说一次')
  await counsellor.tap('发送')
  await client.tap('点击查看 〓')
  await client.sees('只说一次')
  await counsellor.sees('消息已销毁')
})
