import { memberById } from '@server/world/account/members'
import { counsellorById } from '@server/world/counselling/counsellors'
import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { payInCoins } from '@test/booking'

const LEVELS = '/pages/new_counsel/consult/dj'

test('the missing deposit is paid, and only then the next grade is reached', async () => {
  const app = await startApp(LEVELS, { type: 5 }, { as: COUNSELLOR, world: () => (counsellorById(2)!.hoursServed = 3000) })
  expect(app.text()).toMatch(/押金去支付.*还需50元（500\/550）/)
  expect(app.text()).not.toContain('去完成')
  await app.tap('一键升级')
  expect(app.toast()).toBe('暂未达到升级条件')

  await app.tap('去支付')
  await payInCoins(app)
  await app.wait(1000)
  expect([memberById(2)!.coins, app.text().includes('去支付')]).toEqual([7000, false])
  await app.tap('一键升级')
  expect([app.toast(), app.text().includes('上古·一阶')]).toEqual(['恭喜您，升级成功', true])
})

test.for([
  [1, /^等级规则清·一阶130小时清·二阶/],
  [3, /^二级会员 ?我的推荐人：苏静宜 ?去报课$/],
  [4, /我的等级.*清·一阶130小时\/20000元.*明·一阶520小时10小时80000元/],
  [9, /^$/],
] as const)('view %s', async ([type, seen]) => {
  expect((await startApp(LEVELS, { type }, { as: CLIENT })).text()).toMatch(seen)
})
