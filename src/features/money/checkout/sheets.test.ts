import { memberById } from '@server/world/account/members'
import { CLIENT, NEWCOMER, showPart, type Start } from '@test/app'
import { expect, test } from 'vitest'
import { h, ref } from 'vue'
import LinkMicSheet from './LinkMicSheet.vue'
import ReadingTierSheet from './ReadingTierSheet.vue'

async function linkMic(start: Start) {
  const sheet = ref<InstanceType<typeof LinkMicSheet>>()
  const ordered: number[] = []
  const app = await showPart(
    () => h(LinkMicSheet, { ref: sheet, conversation: 2, onOKCallback: minutes => ordered.push(minutes) }),
    start,
  )
  void sheet.value!.pointsNoteShow()
  await app.wait(100)
  return { app, ordered }
}

test('the minutes follow every tap, and the price is that of the last', async () => {
  const slowAtFirst = ({ ready_second }: Record<string, string>) =>
    new Promise(done => setTimeout(done, ready_second === '5' ? 900 : 0, { code: 1, price: Number(ready_second) * 100 }))
  const { app, ordered } = await linkMic({ as: CLIENT, replies: { '/getMemberMoney': slowAtFirst } })
  await app.tap('增加时长')
  await app.tap('增加时长')
  await app.wait(1000)
  expect(app.requests('/getMemberMoney').map(({ fields }) => fields.ready_second)).toEqual(['5', '15'])
  expect(app.text()).toContain('合计：¥15.00')

  await app.tap('连麦')
  expect(app.toast()).toBe('请先同意协议')
  await app.tap('我承诺本人已成年，并同意以上内容')
  await app.tap('连麦')
  expect(ordered).toEqual([15])
})

test('a wallet that does not cover the price leads to the recharge', async () => {
  const { app, ordered } = await linkMic({ as: NEWCOMER })
  expect(app.text()).toContain('合计：¥15.00')
  await app.tap('去充值')
  expect([app.text(), ordered]).toEqual([expect.stringContaining('充值'), []])

  memberById(4)!.coins = 1500
  await app.back()
  app.find('连麦')
})

test('minutes are not ordered at a total that was never shown', async () => {
  const { app, ordered } = await linkMic({ as: CLIENT })
  for (const text of ['我承诺本人已成年，并同意以上内容', '增加时长', '连麦']) await app.tap(text)
  expect([ordered, app.text().includes('合计：¥30.00')]).toEqual([[], true])
  await app.tap('连麦')
  expect(ordered).toEqual([10])
})

test('the chosen tier goes to the coupon picker and to the page', async () => {
  const sheet = ref<{ durationShow(): void }>()
  const attList = [990, 1990].map((price, stair) => ({ price, stair, appraisal_id: 6 }))
  const ordered: unknown[] = []
  const props = { ref: sheet, attList, coupon_num: '-1', onOKCallback: (tier: unknown) => ordered.push(tier) }
  const app = await showPart(() => h(ReadingTierSheet, props), { as: CLIENT })
  sheet.value!.durationShow()
  await app.wait()
  await app.tap('¥19.90')
  await app.tap('次卡')
  expect(app.query()).toEqual({ type: '13', price: '1990', appraisal_id: '6' })
  await app.back()
  await app.tap('去支付')
  expect(ordered).toEqual([attList[1]])
})
