import { memberByMobile } from '@server/world/account/members'
import { expectedAnswers } from '@server/world/account/sms'
import { startApp } from '@test/app'
import { onSite, SITE } from '@test/site'
import { expect, test } from 'vitest'
import { logout } from '@/core/session'

const APPLICATION = [
  ['请输入您的姓名', '林晓'],
  ['请输入您的联系方式', '13800000001'],
  ['您现在有什么想要咨询我们的呢？', '想学催眠'],
] as const

test('a new number registers without a nickname, and is signed in', async () => {
  const app = await startApp(SITE, { istype: 9 })
  await app.tap('注册')
  await app.type('请输入昵称(点击骰子随机生成)', '')
  await app.tap('注册账号')
  expect(app.toast()).toBe('请输入注册信息')
  await app.type('请输入手机号', '1397777000')
  await app.tap('获取验证码')
  expect(app.toast()).toBe('手机号输入错误')
  await app.type('请输入手机号', '13977770001')
  await app.wait(1000)
  await app.tap('获取验证码')
  await app.type('请输入答案', expectedAnswers().get('13977770001')!)
  await app.tap('确定')
  expect(app.toast()).toBe('发送完成，请注意查收')
  await app.type('请输入验证码', '888888')
  await app.tap('注册账号')
  expect([app.toast(), memberByMobile('13977770001')?.nickname]).toEqual(['注册成功', expect.stringMatching(/^用户/)])
  await app.wait(1000)
  expect(app.text()).toMatch(/首页.*用户.*金牌讲师团队/)
})

test("a member's orders need a sign-in, and go with it", async () => {
  const app = await startApp(SITE)
  await app.tap('我的订单')
  expect([app.toast(), app.requests('BelvProjectOrderList')]).toEqual(['请登录账号', []])
  await app.wait(1000)
  expect([app.routes(), app.text()]).toEqual([[SITE, SITE], expect.stringContaining('验证码登录')])

  const member = await onSite()
  await member.tap('我的订单')
  expect(member.text()).toMatch(/林晓.*订单号.*Belvane亲子陪伴师项目468.00/)
  logout()
  await member.wait()
  expect(member.text()).toMatch(/未登录.*请登录账号/)
  expect(member.text()).not.toContain('468.00')
})

test('a login that ended while the tab was at another page is not taken back', async () => {
  const app = await onSite()
  localStorage.setItem('access_token', '""')
  await app.hide()
  await app.hide(false)
  expect(app.text()).toContain('未登录')
  expect(localStorage.getItem('access_token')).toBe('""')
})

test('an application keeps what was typed until it is accepted', async () => {
  const visitor = await startApp(SITE)
  for (const [field, text] of APPLICATION) await visitor.type(field, text)
  await visitor.tap('点击提交')
  await visitor.wait(1000)
  expect([visitor.toast(), visitor.requests('officialMessage')]).toEqual(['请登录账号', []])
  await visitor.back()
  expect(visitor.all('input').map(input => (input as HTMLInputElement).value)).toEqual(['林晓', '13800000001'])

  const app = await onSite()
  await app.tap('点击提交')
  expect(app.toast()).toBe('请填写您的姓名')
  for (const [field, text] of APPLICATION) await app.type(field, text)
  await app.tap('点击提交')
  expect(app.toast()).toBe('提交成功')
  await app.wait(1000)
  expect(app.text()).toMatch(/已提交.*请添加客服/)
})

test("a picture's address is used as the server has written it", async () => {
  const app = await startApp(SITE, {}, { replies: { OfficialInfo: { code: 1, data: { shiy5: '/a%20b.jpg' } } } })
  expect((app.all('.promise')[0] as HTMLElement).style.backgroundImage).toBe('url("/a%20b.jpg")')
})

test('a story shows its markup as text and runs none of it', async () => {
  const content = '&lt;p&gt;正文&lt;/p&gt;&lt;img src=x onerror="alert(1)"&gt;'
  const replies = { OfficialList: { code: 1, list: [{ id: '7', title: '标题', content }] } }
  const app = await startApp('/website/student-detail/student-detail', { id: 7 }, { replies })
  expect(app.text()).toMatch(/标题.*正文/)
  expect(app.all('.rich-text img').map(image => image.getAttributeNames())).not.toContain('onerror')
  await app.open('/website/student-detail/student-detail', { id: 8 })
  expect(app.text()).toContain('没有找到这篇故事')
})
