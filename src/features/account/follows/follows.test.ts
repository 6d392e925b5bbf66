import { block } from '@/features/kit/people/api'
import { followedBy, isFollowing } from '@server/world/account/follows'
import { CLIENT, NEWCOMER, startApp } from '@test/app'
import { ask } from '@test/asking'
import { expect, test } from 'vitest'

const FOLLOWS = '/pages/min/my/newAttention'
const SWITCH = '/Article/attention_operation'

test('a double tap unfollows once, and the row leaves', async () => {
  const app = await startApp(FOLLOWS, {}, { as: CLIENT })
  expect(app.text()).toContain('苏静宜二级咨询师Belvane催眠师已互关')
  app.find('已互关').click()
  await app.tap('已互关')
  await app.tap('已互关')
  expect(app.requests(SWITCH)).toHaveLength(1)
  expect(isFollowing(1, 2)).toBe(false)
  expect(app.toast()).toBe('取消关注成功！')
  expect(app.text()).not.toContain('苏静宜')
  expect(app.route()).toBe(FOLLOWS)
})

test('a refused unfollow leaves the row', async () => {
  const app = await startApp(FOLLOWS, {}, { as: CLIENT, replies: { [SWITCH]: { code: 0, msg: '请稍后再试' } } })
  await app.tap('已互关')
  expect(app.toast()).toBe('请稍后再试')
  expect(app.text()).toContain('苏静宜')
})

test('whoever blocks one leaves the open list', async () => {
  const app = await startApp(FOLLOWS, {}, { as: CLIENT })
  await ask(2, block, { to_member_id: 1 })
  await app.wait(0)
  expect(app.text()).not.toContain('苏静宜')
})

test('a store opens, and is unfollowed as a store', async () => {
  const app = await startApp(FOLLOWS, {}, { as: CLIENT })
  await app.tap('门店')
  expect(app.text()).toContain('该门店暂无简介')
  await app.tap('已关注', 1)
  expect(followedBy(1, 'store')).toEqual([1, 7])
  expect(isFollowing(1, 2)).toBe(true)
  await app.tap('知远催眠中心')
  expect(app.text()).toMatch(/^知远催眠中心营业中/)
})

test('after the last shop the tab stays empty, though the server then recommends others', async () => {
  const app = await startApp(FOLLOWS, { type: 3 }, { as: CLIENT })
  await app.tap('取消关注')
  await app.wait(600)
  await app.tap('取消关注')
  expect(followedBy(1, 'shop')).toEqual([])
  await app.hide()
  await app.hide(false)
  expect(app.requests('/Article/my_attention_store')).toHaveLength(2)
  expect(app.requests('/Article/my_attention_list')).toEqual([])
  expect(app.text()).toContain('暂无内容')
  expect(app.text()).not.toContain('取消关注')
})

test('a visitor is told and stays', async () => {
  const app = await startApp(FOLLOWS)
  expect(app.toast()).toBe('您未登录')
  await app.wait(1000)
  expect(app.route()).toBe(FOLLOWS)
})

test('fans come in pages and are followed back', async () => {
  const app = await startApp('/pages/min/my/honor', {}, { as: CLIENT })
  expect(app.all('.member')).toHaveLength(10)
  await app.scrollToEnd()
  expect(app.all('.member')).toHaveLength(15)

  await app.tap('回关')
  expect([app.toast(), isFollowing(1, 202)]).toEqual(['关注成功！', true])
  await app.wait(600)
  await app.tap('已互关')
  expect([app.toast(), isFollowing(1, 2)]).toEqual(['取消关注成功！', false])
  expect(app.all('.member')[0]!.textContent).toContain('回关')
})

test('without fans the page says how to get some', async () => {
  const app = await startApp('/pages/min/my/honor', {}, { as: NEWCOMER })
  expect(app.text()).toContain('暂无粉丝，快去发布作品吸引关注把！')
})

test('the older page switches a row both ways and keeps it', async () => {
  const app = await startApp('/pages/min/my/attention', {}, { as: CLIENT })
  expect(app.text()).toContain('苏静宜（女）')
  await app.tap('取消')
  expect(isFollowing(1, 2)).toBe(false)
  await app.wait(600)
  await app.tap('关注')
  expect(isFollowing(1, 2)).toBe(true)

  await app.wait(600)
  app.reply('/attention/attention/add_attention', { error_code: 1, error_msg: '太频繁' })
  await app.tap('取消')
  expect(app.toast()).toBe('错误：太频繁')
  expect(() => app.find('关注')).toThrow()
})
