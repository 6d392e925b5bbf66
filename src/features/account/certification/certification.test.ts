import { SMS_CODE } from '@server/world/account/members'
import { type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { phone, picture } from '@test/phone'
import { expect, test } from 'vitest'

const CHOICE = '/pages/min/userDetail/authindex'
const FORM = '/pages/min/userDetail/editIndex'

async function upload(app: App, box: string) {
  phone.willChoose(picture())
  await app.tap(box)
}

async function taps(app: App, ...texts: string[]) {
  for (const text of texts) await app.tap(text)
}

test('an application starts from the own record, is checked step by step, sent, and found again', async () => {
  const app = await startApp(CHOICE, {}, { as: CLIENT })
  await app.tap('确认')
  expect([app.toast(), app.route()]).toEqual(['认证类型未选择或选择错误！', CHOICE])
  await app.wait(900)
  await taps(app, '线下咨询认证', '确认')
  expect(app.text()).toContain('认证类型:线下咨询认证')

  const steps: [string, () => Promise<unknown>][] = [
    ['请先同意协议', () => app.tap('已阅')],
    ['头像不能为空', () => upload(app, '头像')],
    ['名字不能为空,且大于2字符', () => app.type('请输入姓名', '林')],
    ['验证码不能为空', () => app.type('请输验证码', '000000')],
    ['身份证正面未上传', () => upload(app, '身份证正面')],
    ['身份证反面未上传', () => upload(app, '身份证反面')],
    ['手持身份证正面未上传', () => upload(app, '手持身份证')],
    ['请上传有效的相关证书', () => upload(app, '添加图片')],
    ['认证失败：验证码错误', () => app.type('请输验证码', SMS_CODE)],
    ['认证失败：姓名或身份证号与实名信息不一致', () => app.type('请输入姓名', '林晓')],
  ]
  for (const [complaint, mend] of steps) {
    await app.tap('确认')
    expect(app.toast()).toBe(complaint)
    await mend()
  }
  await taps(app, '添加', '焦虑', '失眠', '孤独', '确定', '移除失眠', '确认')
  expect(app.toast()).toBe('已成功,待审核')
  expect(app.requests('member_verif').at(-1)!.fields).toMatchObject({
    verif_type: '4',
    v_mobile: CLIENT,
    sex: '2',
    tag_ids: '11,16',
  })

  await app.wait(2000)
  expect(app.route()).toBe(CHOICE)
  await app.tap('确认')
  expect(app.text()).toMatch(/1994-05-18.*焦虑.*孤独.*重新上传/)
})

test('a refused application comes back with its first reason only', async () => {
  const app = await startApp(FORM, { open_type: 5, open_name: '催眠咨询认证' }, { as: COUNSELLOR })
  expect(app.text()).toContain('审核未通过驳回原因：身份证照片反光')
  expect(app.text()).not.toContain('盖章')
  await app.tap('确定')
  expect(app.all('[aria-label=查看图片]')).toHaveLength(2)
})

test.for([
  [2, '证件认证', false, /^成长课程协议课程讲师入驻协议/],
  [3, 'Belvane催眠证书', false, /^专业课程协议课程讲师入驻协议/],
  [7, '证件认证', true, /^更多咨询协议咨询服务入驻协议/],
] as const)('type %i has its own heading, tags row and agreement', async ([open_type, heading, tags, agreement]) => {
  const app = await startApp(FORM, { open_type }, { as: CLIENT })
  expect(app.find(heading).matches('.required')).toBe(open_type !== 2)
  expect(app.text().includes('标签')).toBe(tags)
  await app.tap('《阅读协议》')
  expect(app.text()).toMatch(agreement)
})
