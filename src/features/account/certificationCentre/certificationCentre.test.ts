import { applications } from '@server/features/account/certificationCentre'
import { decide } from '@server/reviews'
import { memberById, SMS_CODE } from '@server/world/account/members'
import { counsellorById } from '@server/world/counselling/counsellors'
import { type App, CLIENT, COUNSELLOR, FACE_CHECK_DUE, startApp } from '@test/app'
import { sentTwice } from '@test/network'
import { phone, picture } from '@test/phone'
import { expect, test } from 'vitest'
import { applyForCertification } from '@/features/account/certification/api'
import { HOME } from '@/platform/pageTable'
import { faultOf } from './identityNumber'

const CENTRE = '/pages/min/authentication/my_authentication'
const FORM = '/pages/min/authentication/verify_info'
const TEXTS = '/pages/min/authentication/jianjie'
const MINE = '/pages/min/index'

async function upload(app: App, box: string) {
  phone.willChoose(picture())
  await app.tap(box)
}
const taps = async (app: App, ...texts: string[]) => {
  for (const text of texts) await app.tap(text)
}
const rowOf = (app: App, title: string) => app.find(title).closest('button')!.textContent!.replace(/\s+/g, '')
const chooseCity = (app: App) => taps(app, '城市', '确定')

test('an application is checked step by step, rejected, mended and passed', async () => {
  const world = () => void Object.assign(memberById(1)!, { sex: 0, birthday: '', area_id: 0 })
  const app = await startApp(MINE, {}, { as: CLIENT, world })
  await app.open(CENTRE)
  await app.tap('二级咨询师认证')

  const steps: [string, () => Promise<unknown>][] = [
    ['请先同意协议', () => app.tap('已阅')],
    ['真实姓名不能为空', () => app.type('请输入真实姓名', '林晚舟')],
    ['性别不能为空', () => taps(app, '性别', '确定')],
    ['出生年月日不能为空', () => taps(app, '生日', '1994年', '确认')],
    ['请选择城市', () => chooseCity(app)],
    ['请选择擅长领域', () => taps(app, '添加', '焦虑', '失眠', '确定')],
    ['验证码不能为空', () => app.type('请输验证码', SMS_CODE)],
    ['身份证号不能为空', () => app.type('请输入身份证号码', '110101199405180029')],
    ['身份证正面未上传', () => upload(app, '身份证正面')],
    ['身份证反面未上传', () => upload(app, '身份证反面')],
    ['手持身份证正面未上传', () => upload(app, '手持身份证')],
    ['请上传二级心理咨询师证书', () => upload(app, '二级心理咨询师证书认证')],
    ['请填写简介', () => app.type('简介', '字'.repeat(49))],
    ['简介不能小于50字', () => app.type('简介', '字'.repeat(50))],
    ['认证失败：姓名或身份证号与实名信息不一致', () => app.type('请输入真实姓名', '林晓')],
  ]
  for (const [complaint, mend] of steps) {
    await app.tap('提交认证')
    expect(app.toast()).toBe(complaint)
    await mend()
  }
  app.reply('member_verif', sentTwice(applyForCertification))
  await app.tap('提交认证')
  expect(app.toast()).toBe('已成功,待审核')
  const { fields } = app.requests('member_verif').at(-1)!
  expect(fields).toMatchObject({ verif_type: '1', sex: '1', tag_ids: '11,13', province_id: '1', phonecode: '86' })
  await app.wait(1000)
  expect(app.routes()).toEqual([MINE])

  await app.open(CENTRE)
  expect(rowOf(app, '二级咨询师认证')).toContain('审核中')
  decide('certification', applications()[0]!.id, '证书看不清')
  await app.open(CENTRE)
  await app.tap('二级咨询师认证')
  expect(app.text()).toContain('未通过原因：证书看不清')
  expect([app.query(), location.hash]).toEqual([{ id: '1' }, expect.not.stringContaining('110101')])
  expect((app.find('请输入身份证号码') as HTMLInputElement).value).toBe('110101199405180029')

  await taps(app, '已阅')
  await chooseCity(app)
  await app.type('请输验证码', SMS_CODE)
  await upload(app, '二级心理咨询师证书认证')
  await app.tap('提交认证')
  decide('certification', applications()[0]!.id)
  expect([memberById(1)!.verify_types, counsellorById(1)?.concernIds]).toEqual([[1], [11, 13]])
  await app.wait(1000)
  await app.open(MINE)
  await app.open(CENTRE)
  expect(rowOf(app, '二级咨询师认证')).toContain('已通过')
})

test('an address with a garbled application opens a form', async () => {
  const data = JSON.stringify({ name: {}, t_content: 5, paperwork_thumb: 5, tag_arr: 'x', refuse_list: 'x', id_card_num: 9 })
  const app = await startApp(FORM, { id: 1, data }, { as: CLIENT })
  await app.tap('提交认证')
  expect(app.toast()).toBe('请先同意协议')
})

test('each state of a row has its own way on', async () => {
  const app = await startApp(CENTRE, {}, { as: COUNSELLOR })
  const outcomes: Record<string, string | undefined> = {}
  for (const title of [
    '二级咨询师认证',
    'Belvane催眠高级认证',
    '倾听者认证',
    '大咖认证',
    '笔迹分析师认证',
    'Belvane亲属咨询师认证',
    '咨询师简介',
  ]) {
    await app.wait(2000)
    await app.tap(title)
    outcomes[title] =
      app.route() === CENTRE ? app.toast() : `${app.route()}?${new URLSearchParams({ ...app.query() } as Record<string, string>)}`
    if (app.route() !== CENTRE) await app.back()
  }
  expect(outcomes).toEqual({
    二级咨询师认证: '已完成当前等级认证',
    Belvane催眠高级认证: `${TEXTS}?`,
    倾听者认证: '/pages/min/setting/securityManage?type=9',
    大咖认证: '当前认证审核中,请审核完毕再操作',
    笔迹分析师认证: `${FORM}?id=12`,
    Belvane亲属咨询师认证: '/pages/min/authentication/my_relatives?',
    咨询师简介: `${TEXTS}?`,
  })
  // Why another application was refused is not told on this one.
  await app.tap('笔迹分析师认证')
  expect(app.text()).not.toContain('未通过原因')
})

test('opened after the profile, the back key leads home', async () => {
  const app = await startApp(MINE, {}, { as: CLIENT })
  await app.open(CENTRE, { isfalg: 9 })
  await app.back()
  expect(app.routes()).toEqual([HOME])
})

test.for([
  ['110101199405180029', undefined],
  ['11010119940518002x', '你输入的身份证号非法'],
  ['11010519491231002X', undefined],
  ['11010519491231002x', undefined],
  ['1101051949123100', '你输入的身份证长度或格式错误'],
  ['160101199405180020', '你的身份证地区非法'],
  ['110101199302290020', '身份证上的出生日期非法'],
  ['110101940518002', undefined],
] as const)('the number %s: %s', ([number, fault]) => {
  expect(faultOf(number)).toBe(fault)
})

test('a relative applies with one tap, and hears why it was refused', async () => {
  const app = await startApp('/pages/min/authentication/my_relatives', {}, { as: FACE_CHECK_DUE })
  expect(app.toast()).toMatch(/^驳回原因:未查询到/)
  await app.tap('立即申请')
  expect(app.toast()).toBe('提交成功')
  const again = await startApp(
    '/pages/min/authentication/my_relatives',
    {},
    { as: CLIENT, replies: { applyForBelvStatus: 'offline' } },
  )
  expect(again.text()).toMatch(/网络连接失败.*重试/)
})

test('who may not become a messenger is led to the certifications', async () => {
  const app = await startApp('/pages/min/authentication/my_messenger', { state: 0 }, { as: CLIENT })
  await app.tap('提交申请')
  expect(app.toast()).toBe('请先完成倾听者或咨询师认证')
  await app.wait(1000)
  expect(app.route()).toBe(CENTRE)
})
