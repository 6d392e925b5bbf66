import { test } from 'vitest'
import { CLIENT, COUNSELLOR, site } from './site'

const WAITING = 'Q2026000304'
const BEGUN = 'Q2026000302'

async function cardOf(as: string, istype: number, sn = WAITING) {
  const phone = await site.open(`/pages/min/order/seach/index?istype=${istype}`, { as })
  await phone.type('搜索已经购内容', sn)
  await phone.page.keyboard.press('Enter')
  await phone.settle()
  return phone
}

test('the counsellor accepts, and the client reads it', async () => {
  const counsellor = await cardOf(COUNSELLOR, 1)
  await counsellor.tap('接受')
  await counsellor.sees('待完成')

  const client = await cardOf(CLIENT, 0)
  await client.sees('未使用')
})

test('the client finishes a talk, and gives stars', async () => {
  const client = await cardOf(CLIENT, 0, BEGUN)
  for (const text of ['结束咨询', '确定', '已完成']) await client.tap(text)
  for (const row of [0, 1, 2]) await client.tap('5星', row)
  await client.tap('提交')
  await client.sees('我的评价')
})
