import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, site } from './site'
import { withDevices } from './talking'

const CHAT = '/TUIKit/TUI-Chat/chat?conversationID=C2C'

test('a text arrives, is read and stands once after a reload; with the switch on the next is masked', async () => {
  const client = await site.open(`${CHAT}2`, { as: CLIENT })
  for (const text of ['消息', '确定']) await client.tap(text)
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

test('a recording that is slid off is dropped; one that slides back is sent', async () => {
  const client = await site.open(`${CHAT}102`, { as: CLIENT, before: withDevices })
  await client.tap('语音')
  const { x, y } = (await client.find('按住说话').boundingBox())!
  const screen = await client.page.context().newCDPSession(client.page)
  const finger = (rise: number) => [{ x: x + 60, y: y + 15 - rise }]

  for (const [rise, caption] of [
    [130, '松开手指，取消发送'],
    [50, '上划可取消'],
  ] as const) {
    await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: finger(0) })
    await client.sees('正在录音')
    await client.page.waitForTimeout(1200)
    for (const to of [150, rise]) await screen.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: finger(to) })
    await client.sees(caption)
    await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    await client.settle()
  }
  await client.sees('未读')
  expect(await client.page.getByLabel(/^语音 "/).count()).toBe(1)
})
