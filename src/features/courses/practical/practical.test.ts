import { CLIENT, startApp } from '@test/app'
import { phone, picture } from '@test/phone'
import { expect, test } from 'vitest'

const RIGHTS = '/pages/min/Practical/index'
const FORM = '/pages/min/Practical/GenerateTotal'
/** Has passed the exams. */
const STUDENT = '13800000211'

test('the certificate waits for the exams', async () => {
  const app = await startApp(RIGHTS, {}, { as: CLIENT })
  expect(app.text()).not.toContain('已解锁')
  await app.tap('生成证书')
  expect([app.toast(), app.route()]).toEqual(['您还有章节考试未通过，全部通过后即可申请证书', RIGHTS])
  await app.tap('权益说明')
  expect(app.all('img')[0]?.getAttribute('src')).toContain('rights')
})

test('an ID number ends in X; a refusal keeps the form, and a success leaves it', async () => {
  const app = await startApp(RIGHTS, {}, { as: STUDENT })
  await app.tap('生成证书')
  const steps: [string, () => Promise<void>][] = [
    ['请输入办理人姓名', () => app.type('请输入办理人姓名', '栗子')],
    ['请选择办理人性别', async () => (await app.tap('请选择办理人性别(男，女)'), app.tap('确定'))],
    ['请输入联系方式', () => app.type('请输入办理人联系方式', '13800000211')],
    ['请输入邮寄地址', () => app.type('请输入邮寄地址', '北京市东城区')],
    ['请输入身份证号', () => app.type('请输入身份证号', '110101-19900101001x')],
    ['请上传一寸电子版免冠证件照', async () => (phone.willChoose(picture()), app.tap('上传照片'))],
  ]
  for (const [told, fill] of steps) {
    await app.tap('提交')
    expect(app.toast()).toBe(told)
    await fill()
  }
  app.reply('/FloorClass/Certificate', { code: 0, msg: '照片不清晰' })
  await app.tap('提交')
  await app.wait(1000)
  expect([app.toast(), app.route()]).toEqual(['照片不清晰', FORM])
  expect(app.requests('/FloorClass/Certificate')[0]?.fields).toMatchObject({ id_number: '11010119900101001X', sex: '1' })

  app.reply('/FloorClass/Certificate', 'normal')
  await app.tap('提交')
  await app.wait(1000)
  expect(app.route()).toBe(RIGHTS)
})

test('the photo goes only after a yes', async () => {
  const app = await startApp(FORM, {}, { as: STUDENT })
  phone.willChoose(picture())
  for (const text of ['上传照片', '删除图片', '取消']) await app.tap(text)
  expect(app.all('[aria-label=删除图片]')).toHaveLength(1)
  for (const text of ['删除图片', '确定']) await app.tap(text)
  expect(app.text()).toContain('上传照片')
})
