import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, site } from './site'

const CHAT = '/TUIKit/TUI-Chat/chat?conversationID=C2C'

test('an entry goes into a chat as a card, and a vote by it stands in the ranking and in both people’s lists', async () => {
  const counsellor = await site.open('/pages/vote/index', { as: COUNSELLOR })
  await counsellor.tap('暖心故事评选')
  await counsellor.tap('报名活动')
  await counsellor.reaches('/pages/vote/my/Activity-management/Activity-management')
  await counsellor.sees('0票')

  const sender = await site.open(`${CHAT}1`, { beside: counsellor })
  for (const text of ['更多', '发送活动', '发送']) await sender.tap(text)
  await sender.reaches('/TUIKit/TUI-Chat/chat')

  const client = await site.open(`${CHAT}2`, { as: CLIENT })
  await client.tap('暖心故事评选')
  await client.tap('立即投票')
  await client.sees('投票成功')

  const ranking = await site.open('/pages/vote/ranking-list?activity_id=5', { beside: client })
  await ranking.type('搜索...', '苏静宜')
  await ranking.tap('搜索')
  await ranking.find('1票').waitFor()
  await counsellor.page.reload()
  await counsellor.tap('暖心故事评选')
  await counsellor.sees('投了一票')
  expect(await counsellor.text()).toContain('林晓')
})
