import { expect, test } from 'vitest'
import { site } from './site'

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
