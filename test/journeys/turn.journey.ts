import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { freePort } from '../mediaServer'
import { CLIENT, COUNSELLOR, site } from './site'
import { hasHeard, withDevices } from './talking'

const turnServer = (process.env.PATH ?? '')
  .split(delimiter)
  .map(folder => join(folder, 'turnserver'))
  .find(existsSync)

/** On this machine alone, and only for as long as the test. */
async function startTurnServer() {
  const port = await freePort()
  const own = ['--listening-ip=127.0.0.1', '--relay-ip=127.0.0.1', '--allow-loopback-peers', `--listening-port=${port}`]
  const account = ['--lt-cred-mech', '--realm=test', '--user=app:secret']
  const nothingElse = [
    '-n',
    '--no-tls',
    '--no-dtls',
    '--no-cli',
    '--no-stdout-log',
    '--log-file=/dev/null',
    '--pidfile=/dev/null',
  ]
  const server = spawn(turnServer!, [...nothingElse, ...own, ...account], { stdio: 'ignore' })
  onTestFinished(() => void server.kill())
  return { urls: `turn:127.0.0.1:${port}`, username: 'app', credential: 'secret' }
}

test.runIf(turnServer)('where the direct way is barred, a call has its sound over the TURN server of the settings', async () => {
  const settings = `settings.iceServers = [${JSON.stringify(await startTurnServer())}]`
  async function before(page: Page) {
    await withDevices(page)
    await page.addInitScript(`{
      const Connection = RTCPeerConnection
      globalThis.RTCPeerConnection = function (o) { return new Connection({ ...o, iceTransportPolicy: 'relay' }) }
    }`)
    await page.route(/\/settings\.js/, async route => {
      const response = await route.fetch()
      await route.fulfill({ response, body: `${await response.text()}\n${settings}` })
    })
  }
  const callee = await site.open('/pages/trtcMeeting/chatList', { as: COUNSELLOR, before })
  const caller = await site.open('/pages/rtc/trtcCalling/trtcCalling?type=1&userId=2&callType=2&sn=Q2026000301&isType=2', {
    as: CLIENT,
    before,
  })
  await caller.tap('确定')
  await callee.tap('接听')
  await expect.poll(() => Promise.all([caller, callee].map(hasHeard))).toEqual([true, true])
  await caller.tap('挂断')
})
