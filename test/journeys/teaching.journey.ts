import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { CLIENT, site } from './site'

test('a certificate is drawn, shown, and downloaded as a picture with its title', async () => {
  const phone = await site.open('/pages/min/writeWork/certificatelist', { as: CLIENT })
  await phone.tap('查看证书')
  await phone.tap('生成证书')
  await phone.sees('已生成证书')
  await phone.page.waitForFunction(() => document.querySelector<HTMLImageElement>('img[src*="/certificates/"]')?.naturalWidth)

  const [download] = await Promise.all([phone.page.waitForEvent('download'), phone.tap('下载证书')])
  // A photo album takes no SVG.
  expect(download.suggestedFilename()).toMatch(/\.png$/)
  expect((await readFile(await download.path())).toString('latin1', 1, 4)).toBe('PNG')
})
