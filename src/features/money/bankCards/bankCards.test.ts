import { memberById } from '@server/world/account/members'
import { bankCards } from '@server/world/money/wallet'
import { CLIENT, NO_IDENTITY, startApp } from '@test/app'
import { expect, test } from 'vitest'

const LIST = '/pages/min/bankcard/index'
const ADD = '/pages/min/bankcard/addbank'

test('a card is added with consent and the code, and can pay at once', async () => {
  const app = await startApp('/pages/min/my/toRecharge', {}, { as: CLIENT })
  await app.tap('使用新卡支付')
  const confirm = async () => (await app.tap('确定添加'), app.toast())
  expect(await confirm()).toBe('请先同意协议')
  await app.tap('我已阅读并同意')
  expect(await confirm()).toBe('请输入验证码')
  await app.type('请输入验证码', '888888')
  expect(await confirm()).toBe('请先获取验证码')

  await app.type('请输入银行卡号', '6230 0000 0000 1234')
  await app.type('请输入开户姓名', '林晓')
  await app.type('请输入身份证号', memberById(1)!.cardid)
  await app.type('请输入银行预留手机号码', CLIENT)
  await app.tap('获取验证码')
  expect(app.requests('/Bspay/apply')[0]?.fields).toMatchObject({
    card_no: '6230000000001234',
    cert_end_date: '2099-12-12',
    code: '',
  })
  expect(await confirm()).toBe('添加成功')
  await app.wait(1000)
  expect(app.text()).toMatch(/招商银行.*青禾农商银行\s*尾号 1234.*使用新卡支付/)
})

test('without an identity the face check opens over the form', async () => {
  const app = await startApp(ADD, {}, { as: NO_IDENTITY })
  expect(app.toast()).toBe('请先完成实名认证')
  await app.wait(1000)
  expect([app.routes(), app.text()]).toEqual([[ADD, '/pages/face/face'], expect.stringMatching(/^实名认证/)])
  await app.back()
  expect(app.routes()).toEqual([ADD])
})

test('a card goes only when the server has unbound it', async () => {
  const app = await startApp(LIST, {}, { as: CLIENT, replies: { unbind: 'refused' } })
  await app.wait(300)
  await app.tap('删除')
  await app.tap('确定')
  expect([app.toast(), app.text().includes('招商银行')]).toEqual(['服务繁忙', true])
  app.reply('unbind', 'normal')
  await app.tap('删除')
  await app.tap('确定')
  expect([app.toast(), app.text().includes('招商银行'), bankCards()]).toEqual(['删除成功', false, []])
})

test('showing the list again after a later page lists no card twice', async () => {
  const world = () => Array.from({ length: 24 }, (_, index) => bankCards().push({ ...bankCards()[0]!, id: index + 2 }))
  const app = await startApp(LIST, {}, { as: CLIENT, world })
  await app.scrollToEnd()
  await app.tap('添加银行卡')
  await app.back()
  expect(app.all('.bank')).toHaveLength(25)
})
