import { accountOf } from '@server/messaging/accounts'
import { say } from '@server/messaging/chats'
import { memberById, recordOf, tokenOf } from '@server/world/account/members'
import { CLIENT, showPart, type Start } from '@test/app'
import { peer } from '@test/peers'
import { expect, test } from 'vitest'
import { feedback } from '@/platform/feedback'
import { im } from '@/platform/im'
import { storage } from '@/platform/storage'
import { useImConversation, useImGlobal } from './imStore'
import { refreshMember } from './memberRecord'
import { getAdminUserSig, handleLogin } from './messaging'
import { logout, setTokenStorage, setUserInfo } from './session'
import { useInitdata } from './store'

const start = (o: Start = {}) => showPart(() => '', o)

function signInAs(id: number) {
  setTokenStorage(tokenOf(memberById(id)!))
  setUserInfo(recordOf(memberById(id)!))
}

test('a logged-in launch logs in once, reports the phone and fills the store', async () => {
  const app = await start({ as: CLIENT })
  await handleLogin({ id: 1 })
  await app.hide()
  await app.hide(false)
  expect(['/make_user_sig', '/SetPhoneType', '/updateCid'].map(path => app.requests(path).length)).toEqual([1, 1, 1])
  expect([im.userId, useInitdata().im_hasLogin, useImGlobal().isSdkReady]).toEqual(['1', true, true])
  expect(accountOf('1').profile).toMatchObject({ nick: '林晓', gender: 'female', selfSignature: '慢慢来，比较快。' })
})

test.for([
  [{ id: 0 }, '1'],
  [undefined, '1'],
  [{ id: 1 }, 2],
] as const)('handleLogin with %o and ishasLogin %s sends nothing', async ([record, ishasLogin]) => {
  const app = await start()
  signInAs(1)
  storage.set('ishasLogin', ishasLogin)
  await handleLogin(record)
  expect([app.requests('/make_user_sig'), app.requests('/SetPhoneType'), im.userId]).toEqual([[], [], ''])
})

test.for(['refused', 'garbage', 'empty', 'offline'] as const)(
  'a signature that is %s is asked for again at the next show',
  async mood => {
    const app = await start({ as: CLIENT, replies: { '/make_user_sig': mood } })
    expect([im.userId, useInitdata().im_hasLogin, app.toast()]).toEqual(['', false, undefined])
    app.reply('/make_user_sig', 'normal')
    await app.hide()
    await app.hide(false)
    expect(im.userId).toBe('1')
  },
)

test.for([
  ['a line', 'normal'],
  ['a signature', 'offline'],
] as const)('a login that finds no %s comes about by itself when there is one', async ([, signature]) => {
  const app = await start({ as: CLIENT, mood: 'offline', replies: { '/make_user_sig': signature } })
  await app.wait(20_000)
  const tries = app.requests('/make_user_sig').length
  expect([im.userId, tries > 2 && tries < 9]).toEqual(['', true])
  app.mood('normal')
  app.reply('/make_user_sig', 'normal')
  await app.wait(10_000)
  expect([im.userId, useInitdata().im_hasLogin, app.requests('/updateCid').length]).toEqual(['1', true, 1])
})

test('another member takes the place of the first', async () => {
  await start({ as: CLIENT })
  signInAs(2)
  await handleLogin({ id: 2 })
  expect([im.userId, im.unread(), await getAdminUserSig(1)]).toEqual(['2', 0, false])
  await peer('3')
  expect(await getAdminUserSig(3)).toBe(true)
})

test('a logout overtakes a login that is under way', async () => {
  const app = await start()
  signInAs(1)
  const login = handleLogin({ id: 1 })
  logout()
  await login
  await app.wait()
  expect([im.userId, useInitdata().im_hasLogin]).toEqual(['', false])
})

test('a reply of code -9 logs messaging out', async () => {
  const app = await start({ as: CLIENT })
  app.reply('/user_info', { code: '-9', msg: '账号已停用' })
  await refreshMember()
  expect([im.userId, im.unread(), useInitdata().im_hasLogin, accountOf('1').lines.size]).toEqual(['', 0, false, 0])
})

test('a conversation loads 15 messages at a time, one page after the other', async () => {
  const app = await start({ as: CLIENT, world: () => Array.from({ length: 20 }, (_, n) => say(5, 1, `第${n}句`)) })
  const store = useImConversation()
  store.updateCurrentConversation(await im.conversation('C2C5'))
  await Promise.all([store.getMessageList(), store.getMessageList()])
  expect([store.currentMessageList.length, feedback.toast]).toMatchObject([15, { text: '你拉的太快了', ms: 500 }])

  await im.logout()
  await store.getMessageList()
  expect([store.currentMessageList.length, app.toast()]).toEqual([15, '未登录'])
  await handleLogin({ id: 1 })
  await store.getMessageList()
  await store.getMessageList()
  expect(store.currentMessageList.map(one => one.payload)).toEqual(Array.from({ length: 20 }, (_, n) => ({ text: `第${n}句` })))
  expect(app.toast()).toBe('没有更多啦')
})

test('a late page does not land in the conversation that was opened since', async () => {
  await start({ as: CLIENT })
  const store = useImConversation()
  const [first, second] = [await im.conversation('C2C2'), await im.conversation('C2C3')]
  store.updateCurrentConversation(first)
  const late = store.getMessageList()
  store.resetCurrentConversation()
  store.updateCurrentConversation(second)
  await Promise.all([late, store.getMessageList()])
  expect(store.currentMessageList.map(one => one.conversationID)).toEqual(['C2C3'])
})
