import { feedback, workOrdersOf } from '@server/features/help/support'
import { memberById } from '@server/world/account/members'
import { afterSales } from '@server/world/orders/afterSales'
import { type App, CLIENT, COUNSELLOR, type Start, startApp } from '@test/app'
import { phone, picture } from '@test/phone'
import { describe, expect, test } from 'vitest'
import type { Route } from '@/platform/pageTable'

const BELOW = '/pages/min/userDetail/userNote'
const WORK_ORDER = '/pages/min/userDetail/submitWorder'
const HISTORY = '/pages/min/userDetail/historicalWorders'

/** Opens the form over another page, so that a test sees when it closes. */
async function openForm(route: Route, query: object = {}, start: Start = { as: CLIENT }) {
  const app = await startApp(BELOW, {}, start)
  await app.open(route, query)
  return app
}

async function saidTo(app: App, button: string) {
  await app.tap(button)
  return app.toast()
}

describe('after-sale', () => {
  const FORM = '/pages/min/setting/afterSale'
  const MOBILE = '请输入您的联系手机号码'
  const CONTENT = '详细说明原因,可加快售后处理速度'

  test.for([
    [1, '2'],
    [2, '1'],
    [3, '3'],
    [12, '12'],
  ])('an order of kind %i is known to the service as %s', async ([order_type, type]) => {
    const app = await openForm(FORM, { order_type })
    expect(app.requests('/aftersale_reason_list')[0]?.fields).toMatchObject({ type })
  })

  test('the checks speak in their order, then the request goes out once with the photos that are left', async () => {
    const app = await openForm(FORM, { order_type: 1, order_id: 306 })
    expect((app.find(MOBILE) as HTMLInputElement).value).toBe(CLIENT)
    await app.type(MOBILE, '')
    expect(await saidTo(app, '提交申请')).toBe('售后原因不能为空！')
    await app.tap('申请售后原因')
    await app.tap('咨询时长不足')
    await app.tap('确定')
    await app.wait(500)
    for (const [mobile, text] of [
      ['', '联系方式不能为空'],
      ['23800000001', '联系方式有误，重新填写'],
      ['1380000000', '联系方式有误，重新填写'],
      [CLIENT, '售后说明不能低于15字！'],
    ] as const) {
      await app.type(CONTENT, '字'.repeat(14))
      await app.type(MOBILE, mobile)
      expect(await saidTo(app, '提交申请')).toBe(text)
    }

    await app.type(CONTENT, '字'.repeat(15))
    phone.willChoose(picture(), picture(), picture())
    await app.tap('上传展示图片')
    await app.wait(300)
    await app.tap('删除图片')
    expect(await saidTo(app, '提交申请')).toBe('提交成功！')
    await app.tap('提交申请')
    expect(app.requests('/add_aftersale')).toHaveLength(1)
    const request = afterSales().at(-1)
    expect(request).toMatchObject({ order_id: '306', order_type: '2', reason_id: '202', audio: '', mobile: CLIENT })
    expect(request?.thumb).toMatch(/^\/files\/[^,]+,\/files\/[^,]+$/)
    await app.wait(1000)
    expect(app.route()).toBe(BELOW)
  })

  test('it begins at the bought order, which then says that it is looked into', async () => {
    const app = await startApp('/pages/min/order/index', {}, { as: CLIENT })
    await app.tap('服务名称：和焦虑好好相处')
    await app.tap('申请售后')
    await app.tap('申请售后原因')
    await app.tap('确定')
    await app.type(CONTENT, '字'.repeat(15))
    await app.tap('提交申请')
    await app.wait(1000)
    expect([app.route(), app.text()]).toEqual(['/pages/min/order/order_detail', expect.stringMatching(/申请售后审核中$/)])
  })

  test('reasons that could not be loaded are asked for again when the picker opens', async () => {
    const app = await openForm(FORM, { order_type: 2 }, { as: CLIENT, mood: 'offline' })
    app.mood('normal')
    await app.tap('申请售后原因')
    expect(app.text()).toContain('课程无法播放')
  })
})

test.for([
  ['/pages/min/setting/feedback', '售后问题描述', '留言成功', 1000],
  ['/pages/min/userDetail/service', '留言板', '提交成功', 1800],
] as const)('%s checks, survives a refusal, sends and leaves', async ([route, label, done, ms]) => {
  const app = await openForm(route)
  for (const [field, wrong, right, text] of [
    [label, '     ', '页面打不开', '内容不少于5字！'],
    ['姓名', '  ', '林晓', '名字未填写！'],
    ['电话', '1380000000', CLIENT, '电话未填写,或填写错误！'],
  ] as const) {
    await app.type(field, wrong)
    expect(await saidTo(app, '提交')).toBe(text)
    await app.type(field, right)
  }
  app.mood('refused')
  expect(await saidTo(app, '提交')).toBe('服务繁忙')
  app.mood('normal')
  expect(await saidTo(app, '提交')).toBe(done)
  expect(feedback()).toEqual([{ member: 1, name: '林晓', mobile: CLIENT, content: '页面打不开' }])
  await app.wait(ms - 100)
  expect(app.route()).toBe(route)
  await app.wait(100)
  expect(app.route()).toBe(BELOW)
})

describe('report', () => {
  test('success is told only once the platform has it', async () => {
    const app = await openForm('/pages/min/setting/report')
    await app.type('举报内容', '有人骚扰')
    expect(await saidTo(app, '提交')).toBe('内容不少于5字！')
    await app.type('举报内容', '有人骚扰我')
    app.mood('offline')
    expect(await saidTo(app, '提交')).toMatch(/网络/)
    app.mood('normal')
    expect(await saidTo(app, '提交')).toBe('举报成功，我们会在48小时内给你回复')
    expect(feedback()).toEqual([{ member: 1, name: '林晓', mobile: CLIENT, content: '【举报】有人骚扰我' }])
  })

  test('a visitor is asked to sign in', async () => {
    const app = await openForm('/pages/min/setting/report', {}, {})
    await app.type('举报内容', '有人骚扰我')
    expect(await saidTo(app, '提交')).toBe('未登录')
    await app.wait(500)
    expect(app.route()).toBe('/pages/login/new_login/login')
  })
})

describe('work orders', () => {
  async function submitOne(app: App) {
    expect(await saidTo(app, '提交')).toBe('问题描述不能为空')
    await app.type('问题描述', '收不到验证码')
    expect(await saidTo(app, '提交')).toBe('预期结果不能为空')
    await app.type('预期结果', '能正常收到')
    expect(await saidTo(app, '提交')).toBe('提交成功')
  }

  test('a new one takes up to eight screenshots, gives way to the history, and can be read there', async () => {
    const app = await openForm(WORK_ORDER, {}, { as: CLIENT, world: () => (memberById(1)!.name = '') })
    expect(app.text()).toContain('姓名林晓')
    phone.willChoose(...Array.from({ length: 9 }, () => picture()))
    await app.tap('添加图片')
    await app.wait(900)
    expect(app.toast()).toBe('上传成功')
    expect(app.text()).not.toContain('添加图片')
    await app.tap('删除图片')
    expect(app.text()).toContain('添加图片')

    await submitOne(app)
    await app.wait(2500)
    expect(app.routes()).toEqual([BELOW, HISTORY])
    await app.tap('工单问题：收不到验证码')
    expect(app.text()).toContain('能正常收到')
    expect(app.text()).not.toMatch(/处理结果|处理截图|添加图片/)
    expect(app.all('[aria-label=查看图片]')).toHaveLength(7)
    expect(app.all('textarea, [aria-label=删除图片]')).toHaveLength(0)
  })

  test('who goes to the history before the form has left does not come back to it', async () => {
    const app = await openForm(WORK_ORDER)
    await submitOne(app)
    await app.tap('历史工单')
    await app.wait(2500)
    expect(app.routes()).toEqual([BELOW, HISTORY])
  })

  test('a cancelled pick and a failed upload are told', async () => {
    const app = await openForm(WORK_ORDER)
    await app.tap('添加图片')
    expect(app.text()).toContain('文件取消选择或上传失败')
    await app.tap('确定')
    app.reply('/file/file/upload', { error_code: 1, error_msg: '存储空间不足' })
    phone.willChoose(picture())
    await app.tap('添加图片')
    await app.wait(300)
    expect(app.text()).toContain('存储空间不足')
  })

  test('withdrawing on a later page leaves every order once, with its new status', async () => {
    const world = () => {
      const orders = workOrdersOf(1)
      orders.unshift(...Array.from({ length: 10 }, (_, index) => ({ ...orders[2]!, work_id: 100 + index })))
    }
    const app = await startApp(HISTORY, {}, { as: CLIENT, world })
    expect(app.text()).not.toContain('撤销')
    await app.scrollToEnd()
    expect(await saidTo(app, '撤销')).toBe('撤销成功')
    expect(app.route()).toBe(HISTORY)
    expect(
      app
        .all('article b')
        .map(status => status.textContent)
        .slice(9),
    ).toEqual(['已处理', '已撤回', '处理中', '已处理', '已撤回'])
  })

  test('the answer is shown to the owner only', async () => {
    expect((await startApp(WORK_ORDER, { work_id: 2 }, { as: CLIENT })).text()).toMatch(/处理结果您好.*处理截图/)
    expect((await startApp(WORK_ORDER, { work_id: 2 }, { as: COUNSELLOR })).text()).toContain('工单不存在')
  })

  test('a visitor has no history', async () => {
    const app = await startApp(WORK_ORDER)
    expect(await saidTo(app, '历史工单')).toBe('未登录')
  })
})
