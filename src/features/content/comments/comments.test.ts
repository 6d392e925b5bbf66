import { CLIENT, showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h } from 'vue'
import type { Comment } from './thread'
import UniBadge from './UniBadge.vue'

const to_info = { member_id: 5 }
const list: Comment[] = [
  {
    member_id: 2,
    nickname: '苏静宜',
    content: '抱抱你',
    to_member_id: '5',
    to_member_name: '何一帆',
    to_info,
    talks_info: '先共情',
    replyNumber: 3,
  },
  { member_id: '1', content: '谢谢', to_member_id: 2, to_member_name: '苏静宜', to_info, talks_info: '同意', replyNumber: 0 },
]

async function showThread(istype: number) {
  const heard: unknown[] = []
  const hear = (name: string) => (row: Comment) => heard.push([name, list.indexOf(row)])
  const listeners = { onClickComment: hear('reply'), onClickUser: hear('user'), onLongDel: hear('delete') }
  const app = await showPart(
    () => h(UniBadge, { istype, comment_data: { nickname: '何一帆', author_id: 2 }, list, ...listeners }),
    {
      as: CLIENT,
    },
  )
  async function hold(row: number, ms: number) {
    app.all('li')[row]!.dispatchEvent(new Event('pointerdown'))
    await app.wait(ms)
    app.all('li')[row]!.dispatchEvent(new Event('pointerup'))
    await app.wait(500)
  }
  return { app, heard, hold }
}

test("others' replies are answered by a tap, one's own deleted by a long press", async () => {
  const { app, heard, hold } = await showThread(0)
  await app.tap('抱抱你')
  await app.tap('苏静宜')
  expect(app.text()).toMatch(/苏静宜 ?作者.*暂无(?! ?作者)/)
  await hold(0, 600)
  await hold(1, 200)
  expect(app.text()).not.toContain('是否删除该评论？')
  await hold(1, 600)
  await app.tap('确定')
  expect(heard).toEqual([
    ['reply', 0],
    ['user', 0],
    ['delete', 1],
  ])
})

test('only a reply to a reply names whom it answers', async () => {
  const { app } = await showThread(0)
  expect(app.text()).not.toContain('@何一帆')
  await app.tap('@苏静宜')
  expect(app.text()).toContain('名片苏静宜')
})

test("in a case's discussion every reply can be answered", async () => {
  const { app, heard } = await showThread(9)
  await app.tap('3回复')
  await app.tap('同意')
  expect(heard).toEqual([
    ['reply', 0],
    ['reply', 1],
  ])
})
