import { inSellingRoom } from '@test/shopping'
import { expect, test } from 'vitest'

test.for([
  ['circle-3', ['加入成功', '已经在群中']],
  ['circle-2', ['群成员数量已满']],
  ['circle-404', ['该群聊不存在']],
] as const)('joining the fan group %s says %j', async ([number, said]) => {
  const app = await inSellingRoom({ replies: { '/getGroupInfo': { code: 1, txt: '粉丝群', data: [{ number, count: 4 }] } } })
  await app.tap('群聊')
  for (const words of said) {
    await app.tap('立即加入')
    expect([app.toast(), app.text()]).toEqual([words, expect.stringContaining('未知群聊人数：4立即加入')])
  }
  expect(app.requests('/User/joinGroup')[0]!.fields).toMatchObject({ group_id: number, MsgContent: '"林晓" 加入了群聊' })
})

test('the points of the watch task are shown for 1800 ms', async () => {
  const app = await inSellingRoom({ replies: { '/completeLiveTask': { code: 1, integral: 20 } } })
  await app.wait(599_000)
  await app.wait(1700)
  expect(app.text()).toContain('+ 20')
  await app.wait(100)
  expect(app.text()).not.toContain('+ 20')
})
