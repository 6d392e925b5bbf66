import { once } from 'node:events'
import { onTestFinished } from 'vitest'
import { WebSocket } from 'ws'
import { COUNSELLOR, site } from './site'

/** How many lines the crowd writes in a second, with as many likes. */
export const A_SECOND = 20

/** The counsellor, on a bare line to messaging: a browser of their own would take the machine's time. */
export async function startCrowd(room: string) {
  const { access_token } = await site.loginOf(COUNSELLOR)
  const { response_data: signature } = await site.post('/rest/2.0/suborder/suborder/make_user_sig', { access_token })
  const line = new WebSocket(`${site.url.replace('http', 'ws')}/socket/im`)
  await once(line, 'open')
  let id = Date.now()
  const ask = (operation: string, argument: unknown) => line.send(JSON.stringify({ id: ++id, operation, args: [argument] }))
  const send = (type: string, payload: object) =>
    ask('send', { ID: `crowd-${id}`, conversationType: 'GROUP', to: room, type, payload })

  ask('login', { appId: 1400000001, userId: '2', signature, device: 'crowd' })
  ask('groups.join', room)
  const beat = setInterval(() => {
    send('TIMTextElem', { text: `我也在听${'，慢慢来'.repeat(id % 7)}` })
    send('TIMCustomElem', { data: '{"type":"praise"}' })
  }, 1000 / A_SECOND)
  onTestFinished(() => (clearInterval(beat), line.close()))
}
