import { expect, test } from 'vitest'
import { CLIENT, type Phone, site } from './site'

const PHOTO = { name: 'card.png', mimeType: 'image/png', buffer: Buffer.from('89504e470d0a1a0a', 'hex') }

async function upload({ page, settle }: Phone, label: string) {
  const chooser = page.waitForEvent('filechooser')
  await page.locator(`.page.top button:has([alt="${label}"])`).tap()
  await (await chooser).setFiles(PHOTO)
  await settle()
}

/** On the platform's page, which lists the newest first. */
async function review(verdict: string, reason = '') {
  const page = await (await fetch(`${site.url}/local/review`)).text()
  const id = /id="certification-(\d+)"/.exec(page)![1]!
  const body = new URLSearchParams({ kind: 'certification', id, verdict, reason })
  await fetch(`${site.url}/local/review`, { method: 'POST', body })
}

test('an application is refused, mended and passed while its page is open, and no address holds its data', async () => {
  const client = await site.open('/pages/min/index', { as: CLIENT })
  for (const text of ['我的认证', '危机干预小组成员认证', '性别', '确定', '生日', '确认', '城市', '确定', '已阅'])
    await client.tap(text)
  await client.type('请输入真实姓名', '林晓')
  await client.type('请输验证码', '888888')
  await client.type('请输入身份证号码', '110101199405180029')
  for (const label of ['身份证正面', '身份证反面', '手持身份证']) await upload(client, label)
  await client.type('简介', '陪人把话慢慢说完。'.repeat(6))
  await client.tap('提交认证')
  await client.reaches('/pages/min/index')

  await client.tap('我的认证')
  await client.sees('审核中')
  await review('reject', '照片模糊')
  await client.tap('未通过，去修改认证')
  await client.sees('未通过原因：照片模糊')
  expect(client.page.url()).not.toContain('110101')
  for (const text of ['城市', '确定', '已阅']) await client.tap(text)
  await client.type('请输验证码', '888888')
  await client.tap('提交认证')
  await client.reaches('/pages/min/index')
  await review('pass')
  await client.tap('我的认证')
  await client.sees('已通过')
  await client.tap('返回')
  await client.sees('咨询师服务')
})
