import { once } from 'node:events'
import { expect, onTestFinished, test } from 'vitest'
import { WebSocket } from 'ws'
import type { News, Operation, Reply } from '@/platform/im/protocol'
import { CLIENT, COUNSELLOR, type Phone, site } from './site'

const FAVOURITES = '/pages/min/my/enshrine-new'
const LOGIN = '/pages/login/new_login/login'
const KICKED_OUT = '您的账号在其他设备登录'

/** A phone whose messaging login is through, with all that the service has said to it since. */
async function openAndLogIn(o: { as?: string; beside?: Phone }) {
  const heard: (Reply | News)[] = []
  const before = (page: Phone['page']) =>
    page.on('websocket', socket => {
      if (socket.url().endsWith('/socket/im'))
        socket.on('framereceived', ({ payload }) => heard.push(JSON.parse(String(payload))))
    })
  const phone = await site.open(FAVOURITES, { ...o, before })
  await expect.poll(() => heard[0]).toHaveProperty('result')
  return { ...phone, news: () => heard.filter(said => 'news' in said) }
}

/** Speaks to the service as a client would. A phone that has `vanished` leaves its pings unanswered. */
async function counsellorsLine({ vanished = false } = {}) {
  const { access_token } = await site.loginOf(COUNSELLOR)
  const issued = await site.post<{ response_data: string }>('/rest/2.0/suborder/suborder/make_user_sig', { access_token })
  const socket = new WebSocket(`${site.url.replace('http', 'ws')}/socket/im`, { autoPong: !vanished })
  onTestFinished(() => socket.close())
  await once(socket, 'open')
  const ask = (operation: Operation, ...args: unknown[]) => socket.send(JSON.stringify({ id: 0, operation, args }))
  ask('login', { appId: 1400000001, userId: '2', signature: issued.response_data, device: 'desk' })
  return ask
}

test('a message raises the unread count in another browser', async () => {
  const [client, ask] = await Promise.all([openAndLogIn({ as: CLIENT }), counsellorsLine()])
  const unread = () => client.news().findLast(said => said.news === 'conversations')?.conversations[0]?.unreadCount
  const sent = Date.now()
  ask('send', { ID: 'evening', conversationType: 'C2C', to: '1', type: 'TIMTextElem', payload: { text: '今天还好吗？' } })
  await expect.poll(unread, { interval: 20 }).toBe(3)
  console.log(`a message raised the unread count after ${Date.now() - sent} ms`)
})

test('two tabs are one device, and a second browser signs the first out', async () => {
  const first = await openAndLogIn({ as: CLIENT })
  const tab = await openAndLogIn({ beside: first })
  await first.settle()
  expect([await first.route(), await tab.route()]).toEqual([FAVOURITES, FAVOURITES])
  expect(await first.stored('access_token')).not.toBe('')
  await tab.page.close()

  const [second] = await Promise.all([openAndLogIn({ as: CLIENT }), first.sees(KICKED_OUT)])
  await first.reaches(LOGIN)
  expect([await first.stored('access_token'), await second.route()]).toEqual(['', FAVOURITES])
})

test('a launch text leads through the login page to its page', async () => {
  const phone = await site.open('', { search: { launcher: 'push', arguments: `x#${FAVOURITES}?tabIndex=1` } })
  await phone.reaches(LOGIN)
  await phone.type('请输入手机号', CLIENT)
  await phone.type('请输入密码', 'quarni123')
  await phone.tap('登录')
  await phone.reaches(FAVOURITES)
  await expect.poll(() => phone.page.url()).toContain(`#${FAVOURITES}?tabIndex=1`)
})

test('an open chat tells within some seconds that the other has come and gone, also without a goodbye', async () => {
  const client = await site.open('/TUIKit/TUI-Chat/chat?conversationID=C2C2', { as: CLIENT })
  await client.sees('离线')
  const counsellor = await site.open(FAVOURITES, { as: COUNSELLOR })
  await client.sees('在线')
  await counsellor.page.close()
  await client.sees('离线')
  await counsellorsLine({ vanished: true })
  await client.sees('在线')
  await client.sees('离线')
})
