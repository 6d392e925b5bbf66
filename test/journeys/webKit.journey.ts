import { expect, test } from 'vitest'
import { hasWebKit, startWebKit } from '../webKit'
import { CLIENT, COUNSELLOR, site } from './site'
import { withDevices } from './talking'

/** Every sound that plays, whether its element is in the page or not. */
const LISTEN = `{
  globalThis.played = new Set()
  const { play } = HTMLMediaElement.prototype
  HTMLMediaElement.prototype.play = function () {
    played.add(this)
    return play.call(this)
  }
}`
const HEARD = 'return [...played].filter(sound => !sound.paused && sound.currentTime > 0).map(({ src }) => new URL(src).pathname)'

test.runIf(hasWebKit)('in WebKit, as on an iPhone, a client signs in, books, pays and chats, and hears a call ring', async () => {
  const counsellor = await site.open('', { as: COUNSELLOR, before: withDevices })
  const client = await startWebKit()
  try {
    await client.open(`${site.url}/index.html`)
    for (const text of ['我的', '登录账号']) await client.tap(text)
    await client.type('请输入手机号', CLIENT)
    await client.type('请输入密码', 'quarni123')
    await client.tap('登录')

    for (const text of ['首页', '搜索你感兴趣的咨询/套餐']) await client.tap(text)
    await client.type('搜索...', '苏静宜\uE007')
    await client.tap('和焦虑好好相处')
    await client.sees('初次咨询 · 先聊一小时')
    // Hers is the last of the offers.
    for (const text of ['立即咨询', '已阅', '立即下单', 'Quarni币支付', '立即付款']) await client.tap(text)
    for (const digit of '123456') await client.tap(digit, '.popup button')
    await client.picture('wk-1')
    await new Promise(r => setTimeout(r, 4000))
    await client.picture('wk-2')
    await counsellor.picture('wk-3')
    await client.run(LISTEN)
    const calling = { type: 1, userId: 1, callType: 2, sn: 'Q2026000301', isType: 2 }
    const caller = await site.open(`/pages/rtc/trtcCalling/trtcCalling?${new URLSearchParams(calling as never)}`, { beside: counsellor, before: withDevices })
    await caller.tap('确定')
    await new Promise(r => setTimeout(r, 2000))
    await caller.picture('wk-4')
    await client.sees('邀请你语音通话')
    await expect.poll(() => client.run(HEARD)).toEqual(['/static/audio/ring.wav'])
  } catch (e) { await client.picture('wk-err'); throw e
  } finally {
    await client.close()
  }
}, 240_000)
