import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, site } from './site'
import { hears, withDevices } from './talking'

test('a paid need reaches the counsellor’s window, is talked about, and is ended by its client', async () => {
  const counsellor = await site.open('/pages/min/my/myWallet', { as: COUNSELLOR, before: withDevices })
  const client = await site.open('/pages/Questionnaire/ReleaseRequirements/ReleaseRequirements', {
    as: CLIENT,
    before: withDevices,
  })
  for (const text of ['害怕', '恋爱婚姻', '已阅', '发布需求', '立即付款', '确认支付']) await client.tap(text)

  await counsellor.tap('立即领取')
  await counsellor.sees('用户：林晓')

  await client.tap('确定')
  await client.sees('咨询师：苏静宜')
  await counsellor.tap('语音')
  await client.tap('接听')
  await expect.poll(() => hears(client)).toBe(true)
  await client.tap('挂断')
  await client.sees('剩余咨询时长：59分')
  for (const text of ['结束咨询', '确定', '害怕']) await client.tap(text)
  await client.sees('请您做出评价')
})
