import { expect, test } from 'vitest'
import { CLIENT, type Phone, site } from './site'

const ROWS = 300
const ORDERS = '/pages/min/order/index'

const toEnd = ({ page }: Phone) =>
  page.locator('.page.top [role=tabpanel]:not([inert])').evaluate(panel => (panel.scrollTop = panel.scrollHeight))

test(`back on ${ROWS} orders, only what is in view is laid out and read again`, async () => {
  let gone = 0
  const phone = await site.open(ORDERS, {
    as: CLIENT,
    before: page =>
      page.route('**/myAllOrder', async route => {
        const from = 10 * (Number(new URLSearchParams(route.request().postData() ?? '').get('page')) - 1)
        const answer = (await (
          await route.fetch({
            postData: route
              .request()
              .postData()!
              .replace(/page=\d+/, 'page=1'),
          })
        ).json()) as {
          data: object[]
        }
        const data = Array.from({ length: Math.min(10, ROWS - gone - from) }, (_, index) => {
          const n = gone + from + index
          return { ...answer.data[0], id: n, sn: `Q${n}`, pay_time: `第${n}单` }
        })
        await route.fulfill({ json: { ...answer, data, count: ROWS - gone } })
      }),
  })
  const asked = () => phone.requests('/myAllOrder').map(({ fields }) => Number(fields.page))
  while (asked().length < ROWS / 10) {
    await toEnd(phone)
    await phone.page.waitForTimeout(20)
  }
  await phone.settle()
  await toEnd(phone)
  await phone.sees(`第${ROWS - 1}单`)
  const rows = phone.page.locator('.page.top [role=tabpanel]:not([inert]) li')
  expect(await rows.count()).toBe(ROWS)
  const laidOut = await rows.evaluateAll(all => all.filter(row => row.checkVisibility({ contentVisibilityAuto: true })).length)
  console.log(`at the end of ${ROWS} orders ${laidOut} are laid out`)
  expect(laidOut).toBeLessThanOrEqual(80)

  const before = asked().length
  await phone.page.evaluate(() => (location.hash = '/pages/min/setting/index'))
  await phone.reaches('/pages/min/setting/index')
  gone = 1
  await phone.page.goBack()
  await phone.reaches(ORDERS)
  await phone.settle()
  const again = asked().slice(before)
  console.log(`back on ${ROWS} orders: the pages ${again.join(', ')}`)
  expect(again.length).toBeLessThanOrEqual(4)
  expect(await rows.count()).toBe(ROWS - 1)
  await phone.sees(`第${ROWS - 1}单`)
})
