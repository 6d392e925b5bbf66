import { expect, test } from 'vitest'
import { CLIENT, site } from './site'

test('the wheel comes to rest with the prize that it names under the pointer', async () => {
  const phone = await site.open('/pages/PointsMall/lotteryDraw', { as: CLIENT })
  await phone.tap('抽奖')
  await phone.sees('抽奖结果')
  const won = await phone.page.locator('.prize').innerText()
  await phone.tap('知道了')
  const topmost = () =>
    phone.page.evaluate(() => {
      const prizes = [...document.querySelectorAll('.wheel li span')]
      return prizes.sort((a, b) => a.getBoundingClientRect().top - b.getBoundingClientRect().top)[0]?.textContent
    })
  await expect.poll(topmost).toBe(won)
  await phone.tap('历史抽奖记录')
  await phone.sees(won)
})
