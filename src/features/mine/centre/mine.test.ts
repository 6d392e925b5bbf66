import { writeOffRequests, onSiteCases } from '@server/features/orders/writeOff'
import { memberById, tokenOf } from '@server/world/account/members'
import { poolOf } from '@server/world/counselling/pool'
import { caseRecords } from '@server/world/orders/caseRecords'
import { giftStocks } from '@server/world/promotion/gifts'
import { ANCHOR, CLIENT, COUNSELLOR, NEWCOMER, type Start, startApp } from '@test/app'
import { giveNotices } from '@test/notices'
import { describe, expect, test } from 'vitest'
import { setTokenStorage } from '@/core/session'
import { pause } from '@/core/time'
import { PoolStatus } from '@/features/calls/pendingOrders/api'
import { pages } from '@/platform/pages'
import { HOME, LOGIN } from '@/platform/pageTable'
import { hasToken, storage } from '@/platform/storage'

const MINE = '/pages/min/index'
/** The counsellor's orders bring notices, which would lie over the page. */
const UNDISTURBED = { PendingOrder: { code: 0 }, isCaseRecordInfo: { code: 0 } }
const openTab = (as?: string, o: Start = {}) => startApp(MINE, {}, { as, ...o })

describe('who sees what', () => {
  const SPECIAL = [
    '登录账号',
    '我的关注',
    '黄V认证',
    '先锋队',
    '咨询师服务',
    '门店管理',
    '接单中心',
    '经销商专区',
    'Belvane亲属',
    '至尊VIP',
    '获赠会员',
    '下载页',
  ]

  test.for([
    [undefined, ['登录账号']],
    [CLIENT, ['我的关注']],
    [NEWCOMER, ['我的关注', '获赠会员']],
    [COUNSELLOR, ['我的关注', '黄V认证', '先锋队', '咨询师服务', '门店管理', '接单中心']],
    [ANCHOR, ['我的关注', '黄V认证', '先锋队', '咨询师服务', '门店管理', '接单中心', '经销商专区', 'Belvane亲属', '至尊VIP']],
  ] as const)('%s', async ([as, seen]) => {
    const app = await openTab(as)
    expect(SPECIAL.filter(text => app.text().includes(text))).toEqual(seen)
    expect(storage.get('page_Setup')).toBe(1)
  })

  test('a token without a record brings the record, and never offers the login meanwhile', async () => {
    const slowly = async () => (await pause(300), { response_data: { lists: { id: 1, mobile: CLIENT } } })
    const app = await openTab(CLIENT, { stored: { userInfo: '' }, replies: { user_info: slowly } })
    expect(app.text()).not.toContain('登录账号')
    await app.wait(300)
    expect(app.text()).toMatch(/林晓.*12我的关注.*500.00Quarni币80.00元余额320Davoder/)
  })

  test('nothing of one member is left for the next', async () => {
    const app = await openTab(ANCHOR)
    await app.tap('确定')
    setTokenStorage(tokenOf(memberById(1)!))
    app.reply('getMemberIdentity', 'offline')
    await app.back()
    expect(app.text()).toContain('林晓')
    expect(app.text()).not.toMatch(/陈知远|至尊VIP|860.00|咨询师服务|去开通/)
  })

  test.for([
    [113602, undefined, false],
    [113603, undefined, false],
    [113004, '原因', false],
    [9, '原因', true],
  ] as const)('the record is refused with %i', async ([error_code, told, stays]) => {
    const app = await openTab(CLIENT, { replies: { user_info: { error_code, error_msg: '原因' } } })
    expect(app.toast()).toBe(told)
    await app.wait(1200)
    expect([hasToken(), app.text().includes('林晓'), app.route()]).toEqual([stays, stays, MINE])
  })
})

describe('counters', () => {
  test.for([
    [0, '', null],
    [98, '98', '98'],
    [99, '99+', '99'],
    [120, '99+', '120'],
  ] as const)('%i notices', async ([count, icon, tab]) => {
    const app = await openTab(CLIENT, { world: () => giveNotices(1, count) })
    expect([app.find('消息').closest('button')!.textContent, app.badge(4)]).toEqual([icon, tab])
  })

  test('a pull-down brings new dots', async () => {
    const app = await openTab(COUNSELLOR, { replies: UNDISTURBED })
    const dots = () => app.all('.dot').map(dot => dot.getAttribute('aria-label'))
    expect(dots()).toEqual(['接单中心有新提醒'])
    giftStocks()[0]!.owner = 2
    await app.pullDown()
    await app.wait(500)
    expect(dots()).toEqual(['礼物赠送有新提醒', '接单中心有新提醒'])
  })

  test('the order bar follows the orders, and goes with them', async () => {
    const app = await openTab(CLIENT)
    const pool = poolOf(memberById(1)!)
    expect(app.text()).toContain('您有2个新的订单需要尽快确认。')
    await app.tap('去确认')
    expect(app.text()).toMatch(/^我的咨询室可用咨询室我的待确认接单时间/)
    for (const order of pool) order.status = PoolStatus.toDispatch
    await app.back()
    await app.wait(900)
    expect(app.text()).toContain('您有新的订单需要尽快处理。')
    await app.tap('去查看')
    for (const order of pool) order.status = PoolStatus.refunded
    await app.back()
    expect(app.text()).not.toContain('新的订单')
  })
})

describe('the gate', () => {
  test('the login stays away from whoever has gone to another tab meanwhile', async () => {
    const app = await openTab()
    await app.tap('我的订单')
    pages.switchTab(HOME)
    await app.wait(1500)
    expect(app.routes()).toEqual([HOME])
  })

  test.for([
    ['我的订单', '请登录后再进行查看！', 1000],
    ['去开通', '未登录', 600],
  ] as const)('a visitor who taps %s is led to the login', async ([entry, told, ms]) => {
    const app = await openTab()
    await app.tap(entry)
    await app.wait(ms - 100)
    expect([app.toast(), app.route()]).toEqual([told, MINE])
    await app.wait(100)
    expect(app.route()).toBe(LOGIN)
  })

  test.for([
    ['用户手册', 1, [], undefined, '/pages/min/userDetail/userNotebook', '用户手册'],
    ['Quarni商城', 1, [], '请先开通高级会员', '/pages/vipinfo/index/index', '钻石会员'],
    ['Quarni商城', 2, [], undefined, '/pages/min/make/make', '我的商城'],
    ['上传二维码', 3, [1], '请先完成Belvane高级认证', MINE, ''],
    ['上传二维码', 3, ['3'], undefined, '/pages/min/yisuse/shangchuan', '上传二维码'],
  ] as const)('%s for member %i with the certifications %o', async ([entry, id, types, told, route, shown]) => {
    const app = await openTab(`1380000000${id}`, {
      world: () => Object.assign(memberById(id)!, { verify_types: types, is_open_now: 1 }),
    })
    await app.tap(entry)
    expect(app.toast()).toBe(told)
    await app.wait(800)
    expect([app.route(), app.text()]).toEqual([route, expect.stringContaining(shown)])
  })
})

describe('notices', () => {
  test.for([
    ['PendingOrder', COUNSELLOR, '确定', /^销售订单/],
    ['isCaseRecordInfo', COUNSELLOR, '确定', /^销售订单/],
    ['memberIntegralExpireReminder', '13800000101', '马上兑换', /^我的Davoder/],
  ] as const)('%s leads on to %s, and comes once', async ([path, as, button, shown]) => {
    const replies = { ...UNDISTURBED, getMyOpenSet: { code: 0 }, [path]: 'normal' }
    const app = await openTab(as, { replies, world: () => caseRecords().clear() })
    await app.tap(button)
    expect(app.text()).toMatch(shown)
    await app.back()
    expect(app.all('[role=dialog]')).toEqual([])
  })

  test('of two reminders the later one stands, with its own target', async () => {
    const later = async () => (await pause(200), { code: 1, data: { is_open_now: 2 }, txt: '请开启即时咨询' })
    const app = await openTab(COUNSELLOR, {
      replies: { getMyOpenSet: later, PendingOrder: { code: 0 } },
      world: () => caseRecords().clear(),
    })
    await app.wait(200)
    expect(app.text()).toContain('请开启即时咨询')
    expect(app.text()).not.toContain('个案记录')
    await app.tap('确定')
    expect([app.route(), app.text()]).toEqual(['/pages/min/q-k/q-k', expect.stringMatching(/^咨询设置/)])
  })

  test.for([
    [COUNSELLOR, 'open', '申请人：林晓'],
    [CLIENT, 'agreed', '已被同意'],
    [CLIENT, 'refused', '已被拒绝'],
  ] as const)('%s hears of a write-off that is %s', async ([as, outcome, text]) => {
    const world = () => writeOffRequests().push({ id: 1, of: onSiteCases()[0]!, applicant: 1, times: 1, outcome, remark: '' })
    const app = await openTab(as, { world })
    await app.tapMask()
    expect(app.text()).toContain(text)
  })
})
