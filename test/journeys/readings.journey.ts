import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, site } from './site'

test('three cards from the ring are paid with a pass, answered in the group, and kept in the finished order', async () => {
  const client = await site.open('/pages/home/tarot-cards/start?appraisal_id=91', { as: CLIENT })
  for (const card of ['卡牌1', '卡牌40', '卡牌79']) await client.tap(card)
  await client.reaches('/pages/home/tarot-cards/load')
  await client.type('敞开心扉，说出你的困惑（不超过100字）…', '要不要搬去另一座城市')
  for (const text of ['开始匹配咨询师', '优惠券', '测评解读次卡']) await client.tap(text)
  await client.reaches('/pages/home/tarot-cards/load')
  await client.tap('去支付')
  await client.reaches('/pages/Myevaluation/index')
  await client.tap('立即测评')
  await client.reaches('/TUIKit/TUI-Chat/chat')

  const counsellor = await site.open(new URL(client.page.url()).hash.slice(1), { as: COUNSELLOR })
  await counsellor.sees('关键词')
  await counsellor.page.locator('.page.top textarea').fill('先听听心里的声音。')
  await counsellor.tap('发送')
  await client.sees('先听听心里的声音。')

  for (const text of ['返回', '完成', '确定', '已完成', '塔罗解读']) await client.tap(text)
  await client.sees('要不要搬去另一座城市')
  expect(await client.page.locator('.page.top img[src^="/sample/tarot/"]').count()).toBe(3)
})
