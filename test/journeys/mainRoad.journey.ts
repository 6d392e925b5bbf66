import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, type Phone, site } from './site'
import { hasHeard, withDevices } from './talking'

const MINE = '/pages/min/index'
const SERVICE = '初次咨询 · 先聊一小时'

/** The card of this order, in either party's list the newest. */
const orderOn = ({ page }: Phone) => page.locator('.page.top article').first()
const stepOn = (phone: Phone, step: string) => orderOn(phone).getByRole('button', { name: step }).tap()

async function enterPin({ page, settle }: Phone) {
  for (const digit of '123456') await page.locator('.popup').getByRole('button', { name: digit, exact: true }).tap()
  await settle()
}

async function before(page: Page) {
  await withDevices(page)
  // Reminders of older orders come whenever they come, sometimes two at once.
  const reminder = page.locator('.popup:not([inert])', { hasText: '您有' }).first()
  await page.addLocatorHandler(reminder, box => box.getByLabel('关闭').dispatchEvent('click'), { noWaitAfter: true })
}

async function openFromMine(phone: Phone, entry: string) {
  while (!(await phone.find('我的').count())) await phone.tap('返回')
  if ((await phone.route()) !== MINE) await phone.tap('我的')
  await phone.tap(entry)
}

async function withdraw(phone: Phone) {
  await openFromMine(phone, '我的钱包')
  for (const text of ['余额', '提现']) await phone.tap(text)
  await phone.type('提现金额', '50')
  await phone.tap('提现', 1)
}

/** As its owner reads it, in fen. */
async function walletOf(phone: Phone) {
  await openFromMine(phone, '我的钱包')
  await phone.sees('明细')
  const text = await phone.text()
  const fen = (cny?: string) => Math.round(Number(cny) * 100)
  const wallet = {
    purses: fen(/Quarni币\s*¥([\d.]+)/.exec(text)?.[1]) + fen(/余额\s*¥([\d.]+)/.exec(text)?.[1]),
    bills: [...text.matchAll(/^(.+)\s+(\d{4}-\d\d-\d\d \d\d:\d\d)\s+([+-][\d.]+)$/gm)].map(([bill, title, , cny]) => ({
      bill,
      title,
      fen: fen(cny),
    })),
  }
  return wallet
}

async function sinceThen(phone: Phone, before: Awaited<ReturnType<typeof walletOf>>) {
  const { purses, bills } = await walletOf(phone)
  const added = bills.slice(
    0,
    bills.findIndex(({ bill }) => bill === before.bills[0]?.bill),
  )
  return { purses: purses - before.purses, bills: added.map(({ title, fen }) => [title, fen]) }
}

test('a client finds a counsellor, books, pays, writes, calls and rates; the counsellor accepts, earns and withdraws', async () => {
  const [client, counsellor] = await Promise.all(
    [CLIENT, COUNSELLOR].map(as => site.open('', { as, before })) as [Promise<Phone>, Promise<Phone>],
  )
  await Promise.all([client, counsellor].map(phone => phone.sees('首页')))
  const [hers, theirs] = await Promise.all([walletOf(client), walletOf(counsellor)])
  await openFromMine(counsellor, '咨询设置')
  await counsellor.tap('自动接单')
  await counsellor.sees('自动接单（关）')

  for (const text of ['返回', '首页']) await client.tap(text)
  await client.tap('搜索你感兴趣的咨询/套餐')
  await client.type('搜索...', '苏静宜')
  await client.page.keyboard.press('Enter')
  await client.tap('公益倾听 15 分钟')
  await client.page.locator('.offer', { hasText: SERVICE }).getByText('立即咨询').tap()
  await client.page.getByRole('checkbox').tap()
  for (const text of ['立即下单', 'Quarni币支付', '立即付款']) await client.tap(text)
  await enterPin(client)
  await client.sees('请等待咨询师接单')
  await client.tap('确定')

  await counsellor.sees('用户已发起咨询，是否接单')
  await counsellor.tap('确认')
  await counsellor.reaches('/pages/home/index')

  await stepOn(client, '文字')
  await client.tap('消息')
  await client.sees('开始文字咨询计费')
  await client.tap('确定')
  await client.type('消息', '最近总是睡不好')
  await client.tap('发送')
  for (const text of ['消息', '林晓']) await counsellor.tap(text)
  await counsellor.sees('最近总是睡不好')
  await counsellor.type('消息', '我在，慢慢说')
  await counsellor.tap('发送')
  await client.sees('我在，慢慢说')
  await client.tap('返回')

  await stepOn(client, '咨询室')
  await client.sees('等待时长')
  await openFromMine(counsellor, '销售订单')
  await stepOn(counsellor, '咨询室')
  await expect.poll(() => Promise.all([client, counsellor].map(hasHeard))).toEqual([true, true])
  for (const text of ['挂断', '退出咨询室']) await client.tap(text)

  await counsellor.reaches('/pages/min/order/saleOrder')
  await stepOn(client, '结束咨询')
  await client.tap('确定')
  await orderOn(counsellor).getByText('已完成').waitFor()
  // A tap right after the answer would count as the second half of a double tap.
  await client.page.waitForTimeout(600)
  await stepOn(client, '去评价')
  for (const row of [0, 1, 2]) await client.tap('5星', row)
  await client.tap('提交')
  await client.sees('我的评价')

  await withdraw(counsellor)
  await counsellor.tap('确定')
  await counsellor.type('支付宝账户', 'su@example.com')
  await counsellor.type('支付宝姓名', '苏静宜')
  await counsellor.tap('确定')
  await counsellor.reaches('/pages/min/my/cashWidthdraw')
  await withdraw(counsellor)
  await enterPin(counsellor)
  await counsellor.sees('当前余额2709.20元')

  expect(await sinceThen(client, hers)).toEqual({ purses: -9900, bills: [['购买咨询', -9900]] })
  expect(await sinceThen(counsellor, theirs)).toEqual({
    purses: 7920 - 5000,
    bills: [
      ['余额提现', -5000],
      ['咨询收益', 7920],
    ],
  })
}, 240_000)
