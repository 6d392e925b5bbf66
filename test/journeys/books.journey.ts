import { expect, test } from 'vitest'
import { CLIENT, site } from './site'

test('a book is bought in the partner’s shop, and only that shop can ask for it', async () => {
  const phone = await site.open('/pages/home/index_new', { as: CLIENT })
  await phone.page.evaluate(hash => (location.hash = hash), '/website/library/library')
  const buy = phone.page.frameLocator('iframe').getByRole('button', { name: '购买《与情绪和解》' })
  await buy.waitFor()

  const payment = await buy.getAttribute('data-payment')
  await phone.page.evaluate(data => {
    postMessage({ type: 'openH5Page2', data })
    // Messages arrive in order: once this one has come, so has the one before.
    return new Promise<void>(heard => {
      addEventListener('message', ({ data: said }) => said === 'last' && heard())
      postMessage('last')
    })
  }, payment)
  expect(await phone.route()).toBe('/website/library/library')

  await buy.tap()
  for (const text of ['Quarni币支付', '去支付', ...'123456']) await phone.tap(text)
  await phone.reaches('/website/library/order')
  await phone.sees('《与情绪和解》')
  await phone.tap('返回')
  await phone.reaches('/pages/home/index_new')

  const wallet = await site.open('/pages/min/my/myWallet', { beside: phone })
  expect(await wallet.text()).toMatch(/图书《与情绪和解》\n.*\n-19\.99/)
})
