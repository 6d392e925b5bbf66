import { history, send } from '@server/messaging/chats'
import { counsellorById } from '@server/world/counselling/counsellors'
import { type App, COUNSELLOR, startApp } from '@test/app'
import { expect, test } from 'vitest'
import type { ImMessage } from '@/platform/im/types'

const PROFILE = '/pages/new_counsel/consult/consult_details'
const area = (app: App, label: string) => app.find(label).closest('label')!.querySelector('textarea')!.value

test('texts that were never kept apart fill the first fields, and what is saved shows on the profile', async () => {
  const world = () => void (counsellorById(2)!.introduction = '陪人说话\n失眠')
  const app = await startApp(PROFILE, { member_id: 2 }, { as: COUNSELLOR, world })
  await app.tap('个人介绍')
  await app.tap('编辑自我介绍')
  expect(['自我介绍(必填)', '擅长领域(必填)', '荣誉证书(必填)'].map(label => area(app, label))).toEqual(['陪人说话', '失眠', ''])

  await app.type('自我介绍(必填)', '  ')
  for (const group of ['长期焦虑的上班族', '受失眠困扰的人', '情绪低落的年轻人']) await app.tap(group)
  const steps: [string, () => Promise<unknown>][] = [
    ['请填写自我介绍', () => app.type('自我介绍(必填)', '你好\n慢慢说')],
    ['请选择擅长群体', () => app.tap('大学生')],
    ['请填写荣誉证书', () => app.type('荣誉证书(必填)', '督导师')],
    ['请填写请教育及培训经历', () => app.type('教育及培训经历(必填)', '北师大')],
    ['修改成功', () => app.wait(800)],
  ]
  for (const [told, mend] of steps) {
    await app.tap('提交')
    expect(app.toast()).toBe(told)
    await mend()
  }
  expect(app.requests('updateTcontent')[0]!.fields).toMatchObject({
    t_content: '你好\n慢慢说\n失眠\n督导师\n北师大',
    t_content_json: JSON.stringify({ bio: '你好\n慢慢说', honors: '督导师', expertise: '失眠', education_training: '北师大' }),
    hyyu: '',
  })
  expect([app.route(), app.text()]).toEqual([PROFILE, expect.stringMatching(/慢慢说 失眠 督导师.*擅长群体 ?大学生/)])
})

test('a new client is greeted once with the welcome message', async () => {
  const app = await startApp('/pages/min/authentication/hy', {}, { as: COUNSELLOR })
  await app.type('欢迎语(非必填)', '你好，很高兴认识你')
  await app.tap('提交')
  expect(app.toast()).toBe('修改成功')
  for (const text of ['在吗', '想聊聊'])
    send('4', { ID: text, conversationType: 'C2C', to: '2', type: 'TIMTextElem', payload: { text } } as ImMessage)
  const said = history('4', 'C2C2').messageList.map(message => message.payload)
  expect(said).toMatchObject([{ text: '在吗' }, { text: '你好，很高兴认识你' }, { text: '想聊聊' }])
})
