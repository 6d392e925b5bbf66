import { CLIENT, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { LOGIN } from '@/platform/pageTable'
import { getTokenStorage, hasToken, storage } from '@/platform/storage'
import { isOk, succeeded } from './answers'
import { live, main, rest, UNREADABLE } from './endpoints'
import { NotLoggedIn, setTokenStorage } from './session'

const PAGE = '/pages/face/face'
const withReply = (reply: object) => startApp(PAGE, {}, { as: CLIENT, replies: { '/try': reply } })

test('the common fields go into a copy, and the area only to our own servers', async () => {
  const app = await withReply({ code: 1 })
  const row = { ids: [1, 2], none: null, absent: undefined, access_token: 'stale' }
  await main<typeof row>('/try')(row)
  await live('/try')()
  const common = { access_token: getTokenStorage(), version_number: '3.9.3', device: 'android' }
  expect(app.requests('/try').map(request => request.fields)).toEqual([{ ids: '1,2', none: '', areaid: '', ...common }, common])
  expect(row.access_token).toBe('stale')
})

test.for([
  [main, { code: '1' }, true],
  [main, { code: 0 }, false],
  [main, { data: [] }, false],
  [rest, { response_data: {} }, true],
  [rest, { error_code: 0 }, true],
  [rest, { error_code: 7, error_msg: '不行' }, false],
  [rest, { code: -9 }, false],
  [rest, () => new Response('<br>Notice'), false],
] as const)('judging answer %#', async ([road, reply, ok]) => {
  await withReply(reply)
  expect(isOk(await road('/try')())).toBe(ok)
})

test('what a server says as null is absent, however deep', async () => {
  await withReply({ code: 1, data: [{ id: 1, title: null, member: { name: null } }, null], msg: null })
  expect(await main('/try')()).toEqual({ code: 1, data: [{ id: 1, member: {} }, null] })
})

test.for([
  [main, 500, { code: 1, msg: '操作成功' }, UNREADABLE],
  [live, 403, { code: 0, msg: '没有权限' }, '没有权限'],
  [rest, 401, { error_code: 113602 }, '未登录'],
] as const)('an error status is never a success (%#)', async ([road, status, body, told]) => {
  const app = await withReply(() => Response.json(body, { status }))
  expect([succeeded(await road('/try', { uncoded: true })()), app.toast()]).toEqual([false, told])
})

test.for([
  [{ data: [] }, true],
  [{ code: 1 }, true],
  [{ code: 0, msg: '不行' }, false],
  [() => new Response('<br>Notice'), false],
] as const)('from an endpoint without codes, %o is a success: %s', async ([reply, ok]) => {
  await withReply(reply)
  expect(isOk(await main('/try', { uncoded: true })())).toBe(ok)
})

test('"-9" ends the login, and its words are still told', async () => {
  const app = await withReply({ code: '-9', msg: '账号已停用' })
  succeeded(await main('/try')())
  expect([storage.get('access_token'), storage.get('userInfo'), app.toast()]).toEqual(['', undefined, '账号已停用'])
})

test('an expired token is dropped, and one sign-in opens however many requests were refused', async () => {
  const app = await withReply({ code: -1 })
  NotLoggedIn()
  expect(app.toast()).toBeUndefined()
  for (const answer of await Promise.all([main('/try')(), main('/try')()])) succeeded(answer)
  expect([hasToken(), app.toast()]).toEqual([false, '未登录'])
  await app.wait(500)
  expect(app.routes()).toEqual([PAGE, LOGIN])
})

test.for([{ code: -1 }, { code: -9 }, { error_code: 113603 }])('a late %o leaves a newer login alone', async reply => {
  await withReply(reply)
  const late = main('/try')()
  setTokenStorage('newer')
  succeeded(await late)
  expect(getTokenStorage()).toBe('newer')
})

test.for([
  [502, '<h1>Bad Gateway</h1>'],
  [404, '{"message":"no such route"}'],
] as const)('a proxy that answers %i in place of the server is a lost connection', async ([status, body]) => {
  await withReply(() => new Response(body, { status }))
  await expect(main('/try')()).rejects.toMatchObject({ code: 'transport' })
})

test('a minute of silence is a lost connection', async () => {
  const app = await withReply(() => new Promise(() => {}))
  const outcome = main('/try')().catch((error: unknown) => error)
  await app.wait(60_000)
  expect(await outcome).toMatchObject({ code: 'transport' })
})
