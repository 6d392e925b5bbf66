import { expect, test } from 'vitest'
import { CLIENT, site } from './site'

test('the quick login goes to WeChat and comes back signed in, without the code in the address', async () => {
  const phone = await site.open('/pages/login/quickLogin/quickLogin')
  await phone.tap('已阅读并同意')
  await phone.find('微信一键登录').tap()
  await phone.page.getByText('已绑定的账号').tap()
  await phone.reaches('/pages/home/index_new')

  expect(await phone.stored('userInfo')).toMatchObject({ id: 1, nickname: '林晓' })
  expect(phone.requests('/weixin_login')).toHaveLength(1)
  expect(phone.page.url()).not.toMatch(/code=|state=/)
})

test('a logout in one tab takes the wallet out of the other', async () => {
  const wallet = await site.open('/pages/min/my/myWallet', { as: CLIENT })
  await wallet.sees('500.00')
  const settings = await site.open('/pages/min/setting/index', { beside: wallet })
  await settings.tap('退出账号')
  await settings.tap('确定')
  await wallet.sees('您已退出登录')
  expect(await wallet.page.content()).not.toContain('500.00')
})
