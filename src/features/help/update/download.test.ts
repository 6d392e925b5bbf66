import { startApp } from '@test/app'
import { phone } from '@test/phone'
import { expect, test } from 'vitest'

const PACKAGE = expect.stringMatching(/^http.*\.apk$/)

test.for([
  [{}, '0'],
  [{ istype: 2 }, '2'],
] as const)('a download from %o is counted, and goes on without the count', async ([query, type]) => {
  const app = await startApp('/pages/appDownload/index', query, { mood: 'offline' })
  await app.tap('Android版')
  expect([app.requests('memberDownload')[0]?.fields.type, phone.opened, app.toast()]).toEqual([type, [PACKAGE], undefined])
})

test.for([
  ['normal', [PACKAGE]],
  ['refused', []],
  [{ response_data: { lists: [{ url: 'javascript:alert(1)' }] } }, []],
] as const)('the package page with a version record that is %o', async ([reply, opened]) => {
  const app = await startApp('/pages/login/download', {}, { replies: { '/version': reply } })
  await app.tap('下载安卓app')
  expect(phone.opened).toEqual(opened)
})
