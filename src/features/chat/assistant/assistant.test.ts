import { talkOf } from '@server/features/chat/assistant'
import { memberById } from '@server/world/account/members'
import { type App, CLIENT, showPart, type Start, startApp } from '@test/app'
import { layOut } from '@test/layout'
import { expect, test } from 'vitest'
import { defineComponent } from 'vue'
import { LOGIN } from '@/platform/pageTable'
import { storage } from '@/platform/storage'
import { DEFAULT_MODEL, REPLY_PATH } from './api'
import { type Talk, useTalk } from './talk'

const FIELD = '请输入内容~~'
const BRIEF = 'quarni-brief-1'

const open = ({ stored, ...more }: Start = {}) =>
  startApp('/pages/ChatGPT/ChatGPT', {}, { as: CLIENT, world: layOut, stored: { ai_model: BRIEF, ...stored }, ...more })

async function ask(app: App, question: string) {
  await app.type(FIELD, question)
  await app.tap('发送')
}

const sendButton = (app: App) => app.find('发送') as HTMLButtonElement
const talk = (model = BRIEF) => talkOf(memberById(1)!, model).map(({ content }) => content)
const entries = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ id: 500 - index, isAi: (index + 1) % 2, content: `第${500 - index}句` }))

test('a question is answered piece by piece, and no other can be asked meanwhile', async () => {
  const app = await open()
  expect(app.text()).toContain('你的专属心理健康管家，很高兴与你对话~~~')
  await ask(app, ' 最近睡不着\n怎么办')
  expect(app.text()).toContain('正在思考中')
  await app.type(FIELD, '还在吗')
  expect(sendButton(app).disabled).toBe(true)
  await app.wait(1000)
  expect(app.text()).not.toContain('正在思考中')
  expect(app.text()).not.toContain('更稳妥')
  await app.wait(20_000)
  expect(app.text()).toContain('和咨询师或医生聊一聊会更稳妥。')
  expect(sendButton(app).disabled).toBe(false)
  expect(app.requests(REPLY_PATH).map(({ fields }) => fields)).toEqual([
    { access_token: expect.any(String), msg: ' 最近睡不着\n怎么办', model: BRIEF },
  ])
  expect(talk()).toHaveLength(2)
})

test.for([
  ['offline', '网络请求失败'],
  ['garbage', undefined],
  ['refused', '服务繁忙'],
  [() => new Response('data: {"text":"半句"}\ndata: {"code":0,"msg":"太忙了"}\n'), '太忙了'],
] as const)('a reply that fails (%s) is told, and ↻ asks again', async ([reply, toast]) => {
  const app = await open({ replies: { [REPLY_PATH]: reply } })
  await ask(app, '你好')
  expect([app.toast(), app.text()]).toEqual([toast, expect.stringContaining('消息发送失败')])
  app.reply(REPLY_PATH, 'normal')
  await app.tap('↻')
  await app.wait(20_000)
  expect(app.text()).not.toMatch(/消息发送失败|半句/)
  expect(app.all('.talk-row')).toHaveLength(2)
})

test('after a refusal something else can be asked', async () => {
  const app = await open({ replies: { [REPLY_PATH]: 'refused' } })
  await ask(app, '你好')
  app.reply(REPLY_PATH, 'normal')
  await ask(app, '最近睡不着')
  expect(app.text()).toContain('正在思考中')
  await app.wait(20_000)
  expect([app.all('.talk-row').length, app.text()]).toEqual([3, expect.stringContaining('越用力越清醒')])
})

test('a history that ends with a question is answered, without asking it twice', async () => {
  const app = await open({
    world() {
      layOut()
      talkOf(memberById(1)!, BRIEF).push({ id: 1, isAi: 0, content: '睡不着' })
    },
  })
  expect(app.text()).toContain('正在思考中')
  await app.wait(20_000)
  expect(talk()).toEqual(['睡不着', expect.stringContaining('越用力越清醒')])
  expect(app.all('.talk-row')).toHaveLength(2)
})

test('whoever has to sign in first finds the talk when they come back', async () => {
  const app = await startApp('/pages/ChatGPT/ChatGPT', {}, { world: layOut, stored: { ai_model: BRIEF } })
  await app.wait(500)
  expect(app.route()).toBe(LOGIN)
  await app.type('请输入手机号', CLIENT)
  await app.type('请输入密码', 'quarni123')
  await app.tap('登录')
  expect([app.route(), app.text()]).toEqual(['/pages/ChatGPT/ChatGPT', expect.stringContaining('很高兴与你对话')])
  await ask(app, '睡不着')
  await app.wait(20_000)
  await app.tap('即时倾诉')
  expect(app.query()).toMatchObject({ istype: '9' })
})

test('whoever tells of danger is asked nothing, and finds the numbers and a way to people, also in their next words', async () => {
  const app = await open()
  for (const words of ['割腕了', '嗯', '刚才吃了一整瓶安眠药，我睡不着', '站在楼顶，撑不下去了', '男朋友又打我了']) {
    await ask(app, words)
    await app.wait(20_000)
    const reply = app.all('.bubble').at(-1)!
    const links = Array.from(reply.querySelectorAll('a'), link => link.getAttribute('href'))
    expect(links).toEqual(expect.arrayContaining(['tel:12356', 'tel:120', 'tel:110', expect.stringContaining('istype=9')]))
    expect(reply.textContent).not.toMatch(/[？?]/)
  }
})

test('older pages join what has been said since, each entry once', async () => {
  const all = entries(45)
  const page = ({ page = '1' }) => ({ code: 1, data: all.slice((Number(page) - 1) * 20, Number(page) * 20) })
  let talk!: Talk
  // Without the virtual list, which draws only what would be seen.
  const part = defineComponent(() => {
    talk = useTalk()
    return () => talk.rows.length
  })
  const app = await showPart(part, { as: CLIENT, replies: { '/AiQiniu/list': page } })
  talk.ask('你好')
  await app.wait(20_000)
  all.unshift({ id: 502, isAi: 1, content: '答' }, { id: 501, isAi: 0, content: '你好' })
  await talk.older()
  expect([talk.rows.length, talk.isCompleted]).toEqual([40, false])
  await talk.older()
  expect([talk.rows.length, talk.isCompleted]).toEqual([47, true])
  expect(talk.rows.slice(0, 45).map(({ id }) => id)).toEqual(
    entries(45)
      .map(({ id }) => id)
      .reverse(),
  )
})

test('each model has its own conversation, and the choice is kept', async () => {
  const app = await open({ stored: { ai_model: '' } })
  expect(app.text()).toContain('昨晚试了一下')
  await ask(app, '你好')
  await app.tap('切换模型')
  await app.tap('(模型3) 简短陪伴')
  await app.wait(20_000)
  expect(storage.get('ai_model')).toBe(BRIEF)
  // The reply that was under way belongs to the other conversation.
  expect(app.all('.talk-row')).toHaveLength(0)
  expect(talk(DEFAULT_MODEL)).toHaveLength(6)
})

test('only what the server has deleted is gone', async () => {
  const app = await open({ stored: { ai_model: '' }, replies: { '/AiQiniu/clear': 'refused' } })
  const clear = async () => {
    await app.tap('清空聊天记录')
    expect(app.text()).toContain('本操作不可撤销')
    await app.tap('确定')
  }
  await clear()
  expect(app.all('.talk-row')).toHaveLength(4)
  app.reply('/AiQiniu/clear', 'normal')
  await clear()
  expect([app.toast(), app.all('.talk-row').length, talk(DEFAULT_MODEL)]).toEqual(['清空成功', 0, []])
})
