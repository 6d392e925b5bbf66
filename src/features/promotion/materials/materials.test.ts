import { memberById } from '@server/world/account/members'
import { holds, materialById, proofs, SampleMaterial, WAITING_PROOF } from '@server/world/promotion/materials'
import { sheetOf } from '@server/world/points/signIns'
import { ANCHOR, CLIENT, COUNSELLOR, NEWCOMER, startApp } from '@test/app'
import { ask } from '@test/asking'
import { sentTwice } from '@test/network'
import { typePin } from '@test/paying'
import { phone, picture } from '@test/phone'
import { expect, test, vi } from 'vitest'
import { logout, openRegistration } from '@/core/session'
import { routeOfLink } from '@/features/kit/sharing/links'
import { readRoute } from '@/platform/routes'
import { social } from '@/platform/social'
import { orderMaterial, issueMaterial, materialDetail, reviewProof } from './api'
import { buttonsOf, isPriced } from './cards'

const LIBRARY = '/pages/min/poster/database/database'
const OWN = '/pages/min/poster/database/my_database'
const NEW = '/pages/min/poster/database/database_item_new'
const OLD = '/pages/min/poster/database/database_item'
const UPLOAD = '/pages/min/poster/Uploaddata/Uploaddata'
const { free, forTasks, sold, byInvitation } = SampleMaterial
const has = (member: number, material: number) => holds(memberById(member), materialById(material)!)

test.for([
  [{ download: 0, xiafa: 1 }, ['下发', '分享']],
  [{ download: 0, xiafa: 0 }, ['分享']],
  [{ download: '1', xiafa: 1 }, ['下载']],
  [{ download: 2 }, ['购买']],
  [{ is_new: '1', xiazai: 0, can_buy: 1, need_task: 1 }, ['做任务免费领']],
  [{ is_new: 1, xiazai: '0', can_buy: 1 }, ['去购买']],
  [{ is_new: '1', xiazai: 0 }, ['免费领取']],
  [{ is_new: '1', xiazai: 1, can_buy: 1 }, []],
] as const)('%j offers %j', ([row, texts]) => {
  expect(buttonsOf({ id: 1, ...row }).map(([text]) => text)).toEqual(texts)
  expect(isPriced({ id: 1, ...row })).toBe('can_buy' in row && texts.length > 0)
})

test("a course's material leads to the course", async () => {
  const app = await startApp(LIBRARY, {}, { as: NEWCOMER })
  await app.tap('催眠入门讲义')
  await app.tap('购买课程')
  expect([app.route(), app.text()]).toEqual([expect.stringContaining('courseDetail'), expect.stringContaining('催眠入门十二讲')])
})

test('files open only once the material is claimed, and then it can be downloaded', async () => {
  const app = await startApp(LIBRARY, {}, { as: CLIENT })
  await app.tap('情绪急救包')
  await app.tap('情绪卡片.pdf')
  expect(app.toast()).toBe('请先完成资料领取')
  await app.tap('免费领取')
  await app.wait(200)
  expect([app.route(), has(1, free)]).toEqual([OWN, true])

  await app.tap('情绪急救包')
  expect(app.text()).not.toMatch(/直接购买|领取/)
  await app.tap('情绪卡片.pdf')
  expect(app.toast()).toBe('保存成功')
  await app.tap('下载资料')
  expect(phone.opened.at(-1)).toMatch(/^https?:.*\.pdf$/)
  app.mood('offline')
  await app.tap('三分钟呼吸.mp3')
  expect(phone.opened.at(-1)).toMatch(/^https?:.*\.mp3$/)
})

test('a task counts real sign-ins, and without its tasks a material is not given', async () => {
  const app = await startApp(NEW, { id: forTasks, from_id: 2 }, { as: NEWCOMER })
  expect(app.text()).toContain('(0/5)')
  await app.tap('暂不可领取')
  expect(has(4, forTasks)).toBe(false)
  await app.tap('去签到')
  expect(app.routes()).toEqual(['/pages/home/sign-in/index'])
  sheetOf(memberById(4)!).days.add('2026-03-07')
  const { info } = await ask(4, materialDetail, { id: forTasks })
  expect(info?.tasks?.[0]?.current).toBe(1)
})

test('whoever has shared a material brings who registers for its sign-in task', async () => {
  const app = await startApp(NEW, { id: forTasks, from_id: 2 })
  await app.tap('去签到')
  await app.wait(500)
  expect(app.query()).toMatchObject({ from_member_id: '2', information_id: String(forTasks) })
})

test('who registers on a phone after its member has left was not invited by what that member had opened', async () => {
  const app = await startApp(NEW, { id: forTasks, from_id: 2 }, { as: NEWCOMER })
  await app.tap('去签到')
  logout()
  openRegistration()
  await app.wait(500)
  expect([app.route(), app.query()]).toEqual(['/pages/login/register', expect.not.objectContaining({ from_member_id: '2' })])
})

test('a bought material is its buyer’s, and the sharer of the link is known', async () => {
  const app = await startApp(NEW, { id: sold, from_id: 2 }, { as: CLIENT })
  expect(app.text()).not.toContain('领取')
  await app.tap('直接购买 ¥19.90')
  expect(app.requests('/orderCreate')[0]?.fields).toMatchObject({ id: String(sold), from_id: '2' })
  await app.tap('Quarni币支付')
  await app.tap('立即付款')
  await typePin(app)
  await app.wait(2000)
  expect([app.route(), has(1, sold)]).toEqual([LIBRARY, true])
  expect((await ask(1, orderMaterial, { id: sold })).msg).toBe('您已拥有该资料')
})

test('where the server names no price, none is shown, and the order’s is no surprise', async () => {
  const app = await startApp(NEW, { id: sold }, { as: CLIENT, replies: { getInformationInfo: 'sparse' } })
  await app.tap('直接购买')
  expect(app.all('[data-order]')[0]?.textContent).toContain('19.90')
})

test.for([
  [NEW, { id: free }, CLIENT, { id: String(free), from_id: '1' }],
  [NEW, { id: free, from_id: 2 }, CLIENT, { id: String(free), from_id: '2' }],
  [LIBRARY, {}, COUNSELLOR, { id: String(byInvitation), uid: '2', activity_id: '999' }],
] as const)('%s with %o, shared by %s, leads to %o', async ([route, query, as, shared]) => {
  const share = vi.spyOn(social, 'share')
  const app = await startApp(route, query, { as })
  for (const text of ['分享', '微信好友']) await app.tap(text)
  expect(readRoute(routeOfLink(share.mock.lastCall![0].link!)).query).toEqual(shared)
})

test('sharing needs a personal code', async () => {
  const app = await startApp(LIBRARY, {}, { as: CLIENT })
  await app.tap('分享')
  expect(app.toast()).toBe('请上传二维码')
  await app.wait(900)
  expect(app.route()).toBe('/pages/min/yisuse/shangchuan')
})

test('a counsellor issues a material by phone number, once', async () => {
  const app = await startApp(LIBRARY, {}, { as: COUNSELLOR, replies: { '/bindingBtoB': sentTwice(issueMaterial) } })
  await app.tap('下发')
  await app.type('请输入对方手机号', '1380000000')
  await app.tap('确定')
  expect([app.toast(), app.requests('/bindingBtoB')]).toEqual(['请输入正确的手机号', []])
  await app.type('请输入对方手机号', CLIENT)
  await app.tap('确定')
  expect([app.toast(), has(1, byInvitation)]).toEqual(['操作成功', true])
  expect((await ask(1, issueMaterial, { id: byInvitation, mobile: ANCHOR })).msg).toBe('您不能下发该资料')
})

test.for([
  [{}, '请通过链接打开APP进行提交'],
  [{ id: byInvitation, uid: 2 }, '请上传截图'],
] as const)('a proof with %j and no picture is not sent', async ([query, told]) => {
  const app = await startApp(UPLOAD, query, { as: CLIENT })
  await app.tap('提交审核')
  expect([app.toast(), app.requests('/bindingBtoA')]).toEqual([told, []])
})

test('a proof that was sent stands among the own ones', async () => {
  const app = await startApp(UPLOAD, { id: byInvitation, uid: 2 }, { as: CLIENT })
  phone.willChoose(picture('1.jpg'))
  await app.tap('添加图片')
  await app.tap('提交审核')
  await app.wait(900)
  expect(app.text()).toMatch(/心理成长入门资料包[^用]*待审核/)
})

test('a proof keeps the order of its pictures, and only its sharer passes it', async () => {
  const app = await startApp(OLD, { id: byInvitation, uid: 2, activity_id: 999 }, { as: CLIENT })
  expect(app.text()).toContain('资料分享')
  await app.tap('上传截图')
  for (const name of ['1.jpg', '2.jpg', '3.jpg']) {
    phone.willChoose(picture(name))
    await app.tap('添加图片')
  }
  await app.tap('删除图片', 1)
  const kept = app.all('.picture-grid .tile img').map(one => one.getAttribute('src'))
  await app.tap('提交审核')
  const [sent] = proofs()
  expect([app.toast(), sent!.pictures]).toEqual(['上传成功', kept])

  expect((await ask(3, reviewProof, { id: sent!.id, status: 1 })).code).toBe(0)
  expect(has(1, byInvitation)).toBe(false)
  expect((await ask(2, reviewProof, { id: sent!.id, status: 1 })).code).toBe(1)
  await app.wait(1000)
  expect(app.text()).toMatch(/^.{9,20}用户名称：林晓心理成长入门资料包[^用]*已通过/)
})

test('its sharer finds a waiting proof by the material; a refusal from the server changes nothing', async () => {
  const app = await startApp(LIBRARY, {}, { as: COUNSELLOR })
  await app.tap('心理成长入门资料包')
  await app.tap('去审核')
  expect(app.query()).toEqual({ id: String(WAITING_PROOF), type: '9' })
  app.reply('/informationShenhe', 'refused')
  await app.tap('通过')
  expect([app.toast(), app.text()]).toEqual(['服务繁忙', expect.stringContaining('拒绝')])
  app.reply('/informationShenhe', 'normal')
  for (const text of ['拒绝', '确定']) await app.tap(text)
  expect(app.text()).toContain('已驳回')
  expect(app.text()).not.toContain('通过')
})
