import { memberById, memberByMobile } from '@server/world/account/members'
import { held, movementsOf } from '@server/world/money/earnings'
import { bills, holdingsOf } from '@server/world/money/wallet'
import { ANCHOR, type App, CLIENT, COUNSELLOR, type Start, startApp } from '@test/app'
import { sentTwice, unheard } from '@test/network'
import { typePin } from '@test/paying'
import { describe, expect, test } from 'vitest'
import { PayType } from '@/features/money/payment/payTypes'
import { subsidy } from '@/features/money/rewards/api'
import { md5 } from '@/platform/md5'
import { merchantTransfer, moveCommission, withdraw } from './api'

const WALLET = '/pages/min/my/myWallet'
const FORM = '/pages/min/my/cashWidthdraw'
const LEDGER = '/pages/min/my/cashWidthdraw1'
const WITHDRAW = 'withdraw_alipay'
const counsellor = () => memberById(2)!

async function taps(app: App, ...texts: string[]) {
  for (const text of texts) await app.tap(text)
}

/** Types a new PIN on the page that sets it, which then closes by itself. */
async function setPin(app: App) {
  await app.type('请输入6位数字', '246810')
  await app.type('请再次输入密码', '246810')
  await app.tap('确定')
  await app.wait(2000)
}

describe('a withdrawal', () => {
  const world = () => void (counsellor().alipay_account = COUNSELLOR)
  const open = (o?: Start) => startApp(FORM, {}, { as: COUNSELLOR, world, ...o })
  async function submit(app: App, amount: string) {
    await app.type('提现金额', amount)
    await app.tap('提现')
  }

  test('leaves the balance once, in fen and with the digest, and waits for review', async () => {
    const app = await open()
    await submit(app, '19.99')
    expect(app.text()).toMatch(/税费：¥1\.20 \/ 6%\s*实际到账金额：¥18\.79/)
    await typePin(app)
    expect(app.toast()).toBe('提现成功，请等待后台审核！')
    await app.tap('提现')
    await typePin(app)
    expect(app.requests(WITHDRAW)).toMatchObject([
      { fields: { type: '2', bank_id: 'alipay', amount: '1999', pay_password: md5('123456') } },
    ])
    await app.open(LEDGER, { istype: 1 })
    expect(app.text()).toMatch(/¥2660\.01.*?支付宝\s*待审核.*?税费¥1\.20，到账¥18\.79\s*-¥19\.99/)
    await app.open(WALLET)
    await taps(app, '余额提现')
    expect(app.text()).toMatch(/提现金额19\.99元税费1\.20元 \/ 6%实际到账18\.79元/)
  })

  test.for([
    ['12.345', '金额输入错误'],
    ['', '金额输入错误'],
    ['2680.01', '提现金额不可大于余额'],
    ['5000.01', '单笔提现不可大于5000', 1_000_000],
  ] as const)('of "%s" asks for no PIN', async ([amount, told, balance = 268_000]) => {
    const app = await open({ world: () => (world(), void (counsellor().amount = balance)) })
    await submit(app, amount)
    expect(app.toast()).toBe(told)
    expect(app.text()).not.toContain('请输入支付密码')
  })

  test('that the browser sends twice is made once, and the next one is another', async () => {
    const app = await open({ replies: { [WITHDRAW]: sentTwice(withdraw) } })
    await submit(app, '10')
    await typePin(app)
    expect([app.toast(), counsellor().amount]).toEqual(['提现成功，请等待后台审核！', 267_000])
    await app.open(FORM)
    await submit(app, '10')
    await typePin(app)
    expect(counsellor().amount).toBe(266_000)
  })

  test('with a wrong PIN moves nothing, and a forgotten one needs the SMS code', async () => {
    const app = await open()
    await submit(app, '10')
    await typePin(app, '654321')
    expect([app.toast(), counsellor().amount]).toEqual(['错误：输入的支付密码不正确！', 268_000])
    await taps(app, '提现', '忘记密码')
    await app.type('请输入验证码', '888888')
    await app.wait(400)
    await setPin(app)
    expect([app.routes(), counsellor().amount]).toEqual([[FORM], 268_000])
    await app.tap('提现')
    await typePin(app, '246810')
    expect(counsellor().amount).toBe(267_000)
  })

  test('without a PIN leads to setting one, and back with the amount', async () => {
    const app = await open({ world: () => (world(), void (counsellor().pinDigest = '')) })
    await submit(app, '10')
    await taps(app, '确定')
    await setPin(app)
    expect(app.find('提现金额').closest('label')!.querySelector('input')!.value).toBe('10')
    await app.tap('提现')
    await typePin(app, '246810')
    expect([app.toast(), counsellor().amount]).toEqual(['提现成功，请等待后台审核！', 267_000])
  })

  test.for(['offline', 'garbage'] as const)('whose answer is %s is not made again unknowingly', async mood => {
    const app = await open({ replies: { [WITHDRAW]: unheard(withdraw, mood) } })
    await submit(app, '100')
    await typePin(app)
    expect([app.toast(), app.text()]).toEqual([undefined, expect.stringMatching(/^提现结果未确认/)])
    await app.tap('取消')
    expect(app.text()).toContain('当前余额2580.00元')

    await app.open(FORM)
    await submit(app, '100')
    expect(app.text()).toContain('上一笔提现结果未确认')
    await app.tap('取消')
    expect(app.text()).not.toContain('请输入支付密码')

    app.reply(WITHDRAW, 'refused')
    await taps(app, '提现', '继续提现')
    await typePin(app)
    await app.tap('提现')
    expect(app.text()).toContain('请输入支付密码')
  })

  test('shows no fee of an earlier amount while the next is being quoted', async () => {
    const app = await open()
    await app.type('提现金额', '10')
    app.reply('getTax', () => new Promise(() => {}))
    await app.type('提现金额', '1000')
    expect(app.text()).not.toContain('实际到账金额')
  })

  test.for(['', 'null'])('to the Alipay account "%s" leads to binding one, and back to the amount', async account => {
    const app = await open({ world: () => void (counsellor().alipay_account = account) })
    await submit(app, '10')
    await app.tap('确定')
    expect([app.route(), app.query()]).toEqual(['/pages/min/my/authentication', { bind_type: '1' }])
    await app.type('请输入支付宝账号', COUNSELLOR)
    await app.type('请输入支付宝姓名', '苏静宜')
    await app.tap('确定')
    await app.wait(1500)
    await app.tap('提现')
    await typePin(app)
    expect(app.requests(WITHDRAW)).toMatchObject([{ fields: { type: '2', amount: '1000' } }])
  })

  test("goes to the sister service's coin for its members, who bind nothing", async () => {
    const app = await open({ as: CLIENT })
    await taps(app, '全部提现', '提现')
    await typePin(app)
    expect(app.requests(WITHDRAW)).toMatchObject([{ fields: { type: '3', bank_id: 'rozavod', amount: '8000' } }])
    expect(memberById(1)!.amount).toBe(0)
  })

  test('offers Alipay and the cards when the sister service is out of reach', async () => {
    const app = await open({ as: CLIENT, replies: { rozavod_member: 'offline' } })
    await app.tap('支付宝')
    expect(app.text()).not.toContain('Rozavod')
    await taps(app, '招商银行 尾号 6618', '确定')
    await submit(app, '10')
    await typePin(app)
    expect(app.requests(WITHDRAW)).toMatchObject([{ fields: { type: '7', bank_id: '1', amount: '1000' } }])
    expect(memberById(1)!.amount).toBe(7000)
  })

  test.for([
    [{ type: 7, bank_id: 1 }, '银行卡不存在'],
    [{ type: 3, bank_id: 'rozavod' }, '不支持该提现方式'],
    [{ amount: -100 }, '提现金额不正确'],
    [{ amount: 0 }, '提现金额不正确'],
    [{ amount: 0.5 }, '提现金额不正确'],
    [{ pay_password: '123456' }, '输入的支付密码不正确！'],
    [{ amount: 268_001 }, '您的收益余额不足！'],
    [{ amount: 500_001 }, '单笔提现不可大于5000'],
  ] as const)('of %j is refused by the server', async ([fields, told]) => {
    await open()
    const { msg } = await withdraw({ type: 2, bank_id: 'alipay', amount: 100, pay_password: md5('123456'), ...fields })
    expect([msg, counsellor().amount]).toEqual([told, 268_000])
  })

  test("that waits for WeChat can't be collected by another member", async () => {
    await open({ as: ANCHOR })
    expect(await merchantTransfer({ id: 2 })).toEqual({ code: 0, msg: '该笔提现无需确认' })
  })

  test('that waits for WeChat is paid once it is confirmed there', async () => {
    const app = await startApp(LEDGER, { istype: 1, amount: '9999' }, { as: COUNSELLOR })
    expect(app.text()).toMatch(/¥2680\.00.*待审核.*待确认.*待发放.*Rozavod到账中.*已拒绝.*拒绝原因：.*已到账/)
    await taps(app, '去确认', '暂不收款', '去确认', '确认收款')
    expect(app.text()).toMatch(/微信\s*已到账/)
  })
})

describe('a transfer', () => {
  test('of the commission raises the balance, which the withdrawal then offers', async () => {
    const app = await startApp(WALLET, {}, { as: COUNSELLOR })
    await taps(app, '业绩提成', '转出到余额', '转出')
    expect([app.toast(), app.query()?.amount]).toEqual(['请输入转换金额', undefined])
    await taps(app, '全部转换', '转出')
    await typePin(app, '654321')
    expect([app.toast(), counsellor().amount]).toEqual(['输入的支付密码不正确！', 268_000])
    await app.tap('转出')
    await typePin(app)
    await app.wait(1000)
    expect(app.routes()).toEqual([WALLET])
    expect(app.text()).toMatch(/业绩提成转出到余额.*?\+326\.00/)
    await taps(app, '余额', '提现')
    expect(app.text()).toContain('当前余额3006.00元')

    await app.open(LEDGER, { istype: 3 })
    await app.tap('转出到余额')
    expect(app.toast()).toBe('暂无可转出的业绩提成')
    expect(app.text()).toMatch(/-¥326\.00\s*余额：¥0\.00.*?\+¥126\.00\s*余额：¥326\.00/)
  })

  test('whose answer is lost leads to the ledger, and the next one asks first', async () => {
    const app = await startApp(LEDGER, { istype: 3 }, { as: COUNSELLOR, replies: { transfer: unheard(moveCommission) } })
    await app.tap('转出到余额')
    await app.type('转出金额', '26')
    await app.tap('转出')
    await typePin(app)
    await app.tap('去核对')
    expect(app.text()).toMatch(/-¥26\.00\s*余额：¥300\.00/)
    await taps(app, '转出到余额', '全部转换', '转出')
    expect(app.text()).toContain('上一笔转出结果未确认')
  })

  test.for(['-5', '0', '0.005', '1e2', '326.01'])('of %s is refused by the server', async amount => {
    await startApp(LEDGER, { istype: 3 }, { as: COUNSELLOR })
    const { code } = await moveCommission({ amount, pay_password: '123456' })
    expect([code, counsellor().amount, held(counsellor(), 'commission')]).toEqual([0, 268_000, 32_600])
  })

  test('of the deposit is held to what the server lets go', async () => {
    const app = await startApp(LEDGER, { istype: 2 }, { as: ANCHOR })
    await app.tap('转出到余额')
    await app.type('转出金额', '700.01')
    await app.tap('转出')
    await typePin(app)
    expect(app.toast()).toBe('转出金额不可大于可转出金额')
    await taps(app, '全部转换', '转出')
    await typePin(app)
    await app.wait(600)
    expect(holdingsOf(memberById(3)!).earningsDeposit).toBe(30_000)
    await app.tap('收益押金转出到余额')
    expect(app.route()).toBe(LEDGER)
    await app.tap('交纳收益押金')
    expect(app.text()).toMatch(/账单详情.*\+1000\.00/)
  })
})

test.for([CLIENT, COUNSELLOR, ANCHOR])('every ledger of %s adds up to its figure, also after money has moved', async as => {
  await startApp(WALLET, {}, { as })
  const member = memberByMobile(as)!
  const before = member.amount
  member.alipay_account = as
  await subsidy.collect()
  await moveCommission({ amount: '19.99', pay_password: '123456' })
  await withdraw({ type: 2, bank_id: 'alipay', amount: 777, pay_password: md5('123456') })
  expect(member.amount - before).toBe(300 + (as === CLIENT ? 0 : 1999) - 777)

  const sum = (rows: { fen: number }[]) => rows.reduce((total, { fen }) => total + fen, 0)
  const billed = bills().filter(bill => bill.member === member.id && bill.payType === PayType.earnings)
  expect(sum(billed.map(({ direction, fen }) => ({ fen: direction === 'in' ? fen : -fen })))).toBe(member.amount)
  for (const holding of ['commission', 'earningsDeposit', 'subsidy', 'presidentDeposit', 'lecturerDeposit'] as const)
    expect(sum(movementsOf(member, holding)), holding).toBe(held(member, holding))
})

test("the commission's details ask once for the first month's value and kind, and follow each choice", async () => {
  const app = await startApp('/pages/min/my/details', {}, { as: COUNSELLOR })
  expect(app.text()).toMatch(/¥206\.00.*¥126\.00/)
  await app.type('月份', '2026-01')
  expect(app.text()).toContain('推荐咨询套餐')
  await app.tap('团队业绩')
  expect(app.requests('revenue_log_list').map(({ fields }) => [fields.month, fields.type])).toEqual([
    ['2026-03', '1'],
    ['2026-01', '1'],
    ['2026-01', '2'],
  ])
})

test('the earnings page lets only a certified member withdraw', async () => {
  const app = await startApp('/pages/min/my/withdrawal', {}, { as: CLIENT })
  await app.tap('提现')
  expect([app.toast(), app.routes().length]).toEqual(['目前不可提现', 1])
})
