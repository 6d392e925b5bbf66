import { expect, test } from 'vitest'
import { hasWebKit, startWebKit } from '../webKit'
import { CLIENT, COUNSELLOR, site } from './site'
import { withDevices } from './talking'

const LONG = '最近总是睡不好，一躺下脑子里全是工作的事，起来以后又没有精神，想找个人慢慢聊一聊。'

/** Sounds play in elements that no page holds. */
const LISTEN = `{
  globalThis.sounds = new Set()
  const { play } = HTMLMediaElement.prototype
  HTMLMediaElement.prototype.play = function () {
    sounds.add(this)
    return play.call(this)
  }
}`
const HEARD = 'return [...sounds].filter(one => !one.paused && one.currentTime > 0).map(one => new URL(one.src).pathname)'

/** This WebKit has no keyboard of its own to show: the page is told that one covers all but the upper 400 px, and pushed up. */
const RAISE_KEYBOARD = `{
  for (const [name, value] of [['height', 400], ['pageTop', 90]]) Object.defineProperty(visualViewport, name, { value })
  visualViewport.dispatchEvent(new Event('resize'))
}`
const EDGES = `{
  const edges = selector => document.querySelector('.page.top ' + selector).getBoundingClientRect()
  return [edges('.nav-bar').top, edges('.message-input').bottom]
}`

test.runIf(hasWebKit)(
  'in WebKit, as on an iPhone, a client signs in, books, pays and chats, and hears a call ring',
  async () => {
    const chat = '/TUIKit/TUI-Chat/chat?conversationID=C2C1'
    const [counsellor, client] = await Promise.all([site.open(chat, { as: COUNSELLOR, before: withDevices }), startWebKit()])
    try {
      await client.open(`${site.url}/index.html`)
      for (const text of ['我的', '登录账号']) await client.tap(text)
      await client.type('请输入手机号', CLIENT)
      await client.type('请输入密码', 'quarni123')
      for (const text of ['登录', '首页', '搜索你感兴趣的咨询/套餐']) await client.tap(text)
      await client.type('搜索...', '苏静宜\uE007')
      await client.tap('公益倾听 15 分钟')
      // The last of her offers is the one that this client can pay.
      await client.sees('初次咨询 · 先聊一小时')
      for (const text of ['立即咨询', '已阅', '立即下单', 'Quarni币支付', '立即付款']) await client.tap(text)
      for (const digit of '123456') await client.tap(digit, '.popup button')
      await client.tap('稍后联系')
      await client.tap('文字', '.page.top article:first-of-type *')

      await client.tap('消息', 'textarea')
      await client.sees('开始文字咨询计费')
      await client.tap('确定')
      await client.type('消息', LONG)
      await client.run(RAISE_KEYBOARD)
      expect(await client.run(EDGES)).toEqual([90, 490])
      expect(await client.run('{ const field = document.activeElement; return field.scrollHeight - field.clientHeight }')).toBe(0)
      await client.tap('发送')
      await counsellor.sees(LONG)

      await client.run(LISTEN)
      const calling = new URLSearchParams({ type: '1', userId: '1', callType: '2', sn: 'Q2026000301', isType: '2' })
      const caller = await site.open(`/pages/rtc/trtcCalling/trtcCalling?${calling}`, { beside: counsellor, before: withDevices })
      await caller.tap('确定')
      await client.sees('邀请你语音通话')
      await expect.poll(() => client.run(HEARD)).toEqual(['/static/audio/ring.wav'])
    } finally {
      await client.close()
    }
  },
  240_000,
)
