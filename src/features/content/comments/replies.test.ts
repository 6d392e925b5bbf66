import { favouritesOf } from '@server/world/account/favourites'
import { type App, CLIENT, showPart, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { h, reactive } from 'vue'
import { FavouriteKind } from '@/features/mine/lists/api'
import FooterCommentBox from './FooterCommentBox.vue'

const THREAD = '/pages/home/course/moreComment'

async function say(app: App, prompt: string, text: string) {
  app.find(prompt).focus()
  await app.type(prompt, text)
  await app.tap('发送')
}

test('a reply answers the opened comment, or the reply that was tapped, and is the member’s own at once', async () => {
  const app = await startApp(THREAD, { data: { id: 1, article_id: 1, content: '甲&乙', author_id: 2 } }, { as: CLIENT })
  expect(app.text()).not.toContain('发送')
  await say(app, '评论一下吧~', '')
  expect(app.toast()).toBe('评论内容不能为空')
  await say(app, '评论一下吧~', '记下了')
  await app.tap('谢谢你，愿它在需要的时候陪着你。')
  await say(app, '@苏静宜:', '谢谢老师')
  expect(app.requests('_comment_add').map(({ fields }) => [fields.to_id, fields.length])).toEqual([
    ['1', '3'],
    ['2', '4'],
  ])
  expect(app.text()).toMatch(/甲&乙.*林晓 ?@苏静宜\s*谢谢老师.*林晓 ?记下了.*苏静宜 ?作者/)
  expect(app.find('评论一下吧~')).toBeTruthy()
})

test('every reply to a talk goes to its thread', async () => {
  const app = await startApp(THREAD, { type: 9, data: { talks_id: 11, case_id: 101 } }, { as: CLIENT })
  await app.tap('因人而异，这位来访者前后一共八次。')
  await say(app, '@苏静宜:', '明白了')
  expect(app.requests('/caseTalksAdd')[0]?.fields).toMatchObject({ case_id: '101', talks_id: '11' })
  expect(app.text()).toMatch(/林晓.*刚刚.*明白了/)
})

test('the bar counts a like itself, reports points, and follows its page', async () => {
  const heard: unknown[] = []
  const props = reactive({ article_data_id: 1, article_data_zan: 10, commentAllCunrt: 7 })
  const listeners = { onFoo_like: (on: number) => heard.push(on), onIsIntegral: (points: number) => heard.push(points) }
  const app = await showPart(() => h(FooterCommentBox, { ...props, ...listeners }), {
    as: CLIENT,
    replies: { article_history_operation: { code: 1, integral: 5 } },
  })
  await app.tap('点赞 10')
  expect([heard, app.all('.rising').length]).toEqual([[5, 1], 3])
  app.reply('article_history_operation', 'refused')
  await app.wait(600)
  await app.tap('点赞 11')
  expect(app.toast()).toBe('错误：服务繁忙')
  props.article_data_zan = 20
  await app.wait()
  expect([app.find('点赞 20'), app.find('已评7条')]).toHaveLength(2)
})

test('a case is kept, also by a double tap, and let go', async () => {
  const app = await showPart(() => h(FooterCommentBox, { article_data_id: 101, istype: 9 }), { as: CLIENT })
  const kept = () => favouritesOf(1).some(one => one.kind === FavouriteKind.case)
  await app.tap('收藏 0')
  await app.tap('收藏 1')
  expect(kept()).toBe(true)
  await app.wait(600)
  await app.tap('收藏 1')
  expect(kept()).toBe(false)
})
