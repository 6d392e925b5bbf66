import { memberByMobile } from '@server/world/account/members'
import { Def, grantCoupon } from '@server/world/money/coupons'
import { CLIENT, showPart, type Start } from '@test/app'
import { expect, test } from 'vitest'
import { h, ref } from 'vue'
import AfterPayment from './AfterPayment.vue'

const earn = () => void grantCoupon(memberByMobile(CLIENT)!, Def.sharing)
const counted = (count: number) => ({ '/one_order': { code: 1, count } })

async function pay(start: Start, paid = true) {
  const part = ref<InstanceType<typeof AfterPayment>>()
  const steps: string[] = []
  const app = await showPart(() => h(AfterPayment, { ref: part, countsOrders: true, onNext: after => steps.push(after) }), {
    as: CLIENT,
    ...start,
  })
  part.value!.paystatus(undefined, paid)
  await app.wait(1200)
  return { app, steps }
}

test.for<[string, Start, boolean, string[]]>([
  ['a failed payment', {}, false, []],
  ['the first order', { replies: counted(1), world: earn }, true, ['first order']],
  ['nothing earned', { replies: counted(2) }, true, ['no coupons']],
  ['a refused count', { replies: { '/one_order': 'refused' } }, true, []],
])('after %s', async ([, start, paid, expected]) => {
  const { app, steps } = await pay(start, paid)
  expect(steps).toEqual(expected)
  expect(app.text()).not.toContain('恭喜您获得')
})

test.for(['/one_order', '/my_coupons_list'])(
  'without a line for %s the page waits, and the road goes on once it is back',
  async path => {
    const { app, steps } = await pay({ replies: { ...counted(2), [path]: 'offline' } })
    await app.wait(30_000)
    expect([steps, app.busy()]).toEqual([[], true])
    app.reply(path, path === '/one_order' ? counted(2)['/one_order'] : 'normal')
    await app.wait(2000)
    expect([steps, app.busy()]).toEqual([['no coupons'], false])
  },
)

test.for([
  ['关闭', ['coupons']],
  ['去券包查看', []],
] as const)('earned coupons are shown first, then "%s"', async ([button, expected]) => {
  const { app, steps } = await pay({ replies: counted(2), world: earn })
  await app.tap('開，拆开')
  await app.wait(1000)
  expect(app.text()).toMatch(/分享有礼券.*个人券.*¥5.*满30可用/)
  expect(steps).toEqual([])
  await app.tap(button)
  await app.wait(300)
  expect(steps).toEqual(expected)
})
