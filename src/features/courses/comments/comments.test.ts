import { Sample } from '@server/world/courses/courses'
import { type App, CLIENT, startApp } from '@test/app'
import { expect, test } from 'vitest'

async function say(app: App, text: string) {
  await app.type('说点什么吧~', text)
  await app.tap('发送')
}
const targets = (app: App) => app.requests('/project_comment').map(({ fields }) => fields.comment_pid)

test('a reply goes under its comment, and the next comment stands alone', async () => {
  const app = await startApp('/pages/course/courseDetail/index', { open_id: Sample.grouped }, { as: CLIENT })
  await app.tap('评论')
  await say(app, '')
  expect(app.toast()).toBe('评论内容不能为空')
  await app.tap('老师的声音很让人安心。')
  await say(app, '同感')
  await say(app, '今天开始')
  expect(targets(app)).toEqual(['101', '0'])
  expect(app.text()).toMatch(/今天开始.*林晓回复@\S+:同感/)

  await app.tap('今天开始')
  await say(app, '加油')
  expect([app.toast(), targets(app).length]).toEqual(['禁止自我评论', 2])
})

test('the whole list pages on, keeps a refused text, and starts over after a comment', async () => {
  const app = await startApp('/pages/course/courseDetail/moreComment', { project_id: Sample.grouped }, { as: CLIENT })
  await app.scrollToEnd()
  await app.scrollToEnd()
  expect([app.all('.comment').length, app.requests('_lists').map(({ fields }) => fields.count)]).toEqual([12, ['0', '12']])
  app.mood('refused')
  await say(app, '谢谢')
  app.mood('normal')
  await app.tap('发送')
  expect([app.toast(), app.all('.comment').length, app.all('.comment')[0]?.textContent]).toEqual([
    '评论成功',
    10,
    expect.stringContaining('谢谢'),
  ])
})
