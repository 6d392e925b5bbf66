import { sendNotice, tellMember } from '@server/world/chat/notices'
import { CLIENT, startApp } from '@test/app'
import { giveNotices } from '@test/notices'
import { expect, test } from 'vitest'

const NOTICES = '/pages/min/message/index'

test('reading the notices clears the badge, and 40 of them take two requests', async () => {
  const app = await startApp('/pages/min/index', {}, { as: CLIENT, world: () => giveNotices(1, 40) })
  expect(app.badge(4)).toBe('40')
  await app.open(NOTICES)
  await app.scrollToEnd()
  await app.scrollToEnd()
  expect([app.badge(4), app.all('article').length]).toEqual([null, 40])
  expect(app.requests('notice_log').map(({ fields }) => [fields.page, fields.num])).toEqual([
    ['1', '20'],
    ['2', '20'],
  ])
})

test.for([
  [1, '我的订单'],
  ['sales', '销售订单'],
  [33, '钻石会员'],
  [6, undefined],
] as const)('a link of type %s leads to %s, and one to nowhere is not offered', async ([location_type, title]) => {
  const lists = [
    { id: 1, location_tip: '去看看', location_type },
    { id: 2, title: '无链接', location_tip: null },
  ]
  const app = await startApp(
    NOTICES,
    {},
    { as: CLIENT, replies: { notice_log: { code: 1, response_data: { count: 2, lists } } } },
  )
  expect([app.text().includes('订单信息'), app.all('.link').length]).toEqual([true, Number(!!title)])
  if (!title) return
  await app.tap('去看看')
  expect(app.text().startsWith(title)).toBe(true)
})

test.for(['/pages/min/message/announcement', '/pages/trtcMeeting/trtcMeeting'])(
  'what arrives while the notices are open joins them, and its link leads to %s',
  async page => {
    const app = await startApp(NOTICES, {}, { as: CLIENT })
    tellMember(1, { title: '收到礼物', text: '送给您一张通用券。' }, page)
    await app.wait(100)
    await app.tap('查看详情')
    expect(app.route()).toBe(page)
  },
)

test('a notice’s text stays text, and only its own member reads it', async () => {
  const world = () => sendNotice(1, { text: '<b>小林</b>关注了你' })
  expect((await startApp(NOTICES, {}, { as: CLIENT, world })).text()).toContain('<b>小林</b>关注了你')
  const other = await startApp('/pages/min/message/systemMessage', { id: 6 }, { as: CLIENT })
  expect(other.text()).toContain('消息不存在')
})

test('an announcement’s escaped markup shows with its picture', async () => {
  const app = await startApp('/pages/min/message/announcement', {}, { as: CLIENT })
  expect([app.all('.rich-text img').length, app.text()]).toEqual([1, expect.stringContaining('公告信息')])
})

test('the badge counts what has come while the line was cut', async () => {
  const app = await startApp('/pages/new_class/index', {}, { as: CLIENT })
  app.mood('offline')
  app.cutSockets()
  giveNotices(1, 3)
  app.mood('normal')
  await app.wait(5000)
  expect(app.badge(4)).toBe('3')
})
