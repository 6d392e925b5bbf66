import { accountOf, signatureOf } from '@server/messaging/accounts'
import { say } from '@server/messaging/chats'
import { groupById, notify, openConsultationRoom } from '@server/messaging/groups'
import { records } from '@server/messaging/records'
import { blockedBy } from '@server/world/account/blocks'
import { CLIENT, showPart } from '@test/app'
import { group, peer, user } from '@test/peers'
import { describe, expect, test, vi } from 'vitest'
import { localFile } from '../basics'
import { TAB_LOGIN } from '../login'
import { storage, tabStorage } from '../storage'
import { createIm, im, type ImMessage, type RoomEvent } from '.'

const start = () => showPart(() => '', { as: CLIENT })
const texts = (messages: ImMessage[]) => messages.flatMap(one => (one.type === 'TIMTextElem' ? one.payload.text : []))
const codeOf = (work: Promise<unknown>) =>
  work.then(
    () => 'no failure',
    (error: { code: number }) => error.code,
  )

describe('one to one', () => {
  test('a message reaches the peer once, never its sender, and is seen to be read', async () => {
    const app = await start()
    const [me, anchor] = [await peer('1'), await peer('3')]
    const message = im.text(user('3'), '周三见')
    expect(message).toMatchObject({ flow: 'out', nick: '林晓', conversationID: 'C2C3' })
    await im.send(message)
    await im.send(message)
    expect(anchor.heard.received).toMatchObject([{ ID: message.ID, flow: 'in', conversationID: 'C2C1', nick: '林晓' }])
    expect([anchor.unread(), im.unread(), me.heard.received]).toEqual([1, 3, []])

    await anchor.markRead('C2C1')
    await app.wait()
    expect([anchor.unread(), im.find(message.ID)?.isPeerRead]).toEqual([0, true])
  })

  test('the unread count follows reading, muting, clearing and deleting', async () => {
    await start()
    await im.mute('C2C2', true)
    expect(im.unread()).toBe(1)
    await im.mute('C2C2', false)
    await im.deleteConversation('C2C3')
    await im.pin('GROUPcircle-1', true)
    const listed = (await im.conversations()).map(one => [one.conversationID, one.unreadCount])
    expect(listed.slice(0, 2)).toEqual([
      ['GROUPcircle-1', 0],
      ['C2C2', 2],
    ])
    expect(listed.flat()).not.toContain('C2C3')
    expect((await im.history('C2C3')).messageList).toHaveLength(1)
    await im.clear('C2C2')
    expect([im.unread(), (await im.history('C2C2')).messageList]).toEqual([0, []])
    expect((await (await peer('2')).history('C2C1')).messageList).toHaveLength(7)
  })

  test('only the sender revokes or rewords, and strangers reach nothing', async () => {
    await start()
    const [counsellor, stranger] = [await peer('2'), await peer('3')]
    const sent = await im.send(im.text(user('2'), '发错了'))
    const reworded = { ...sent, type: 'TIMTextElem', payload: { text: '改过的' } } as const
    expect(await Promise.all([counsellor.revoke(sent), counsellor.modify(reworded), stranger.modify(sent)].map(codeOf))).toEqual([
      10007, 10007, 10004,
    ])
    await counsellor.modify({ ...sent, cloudCustomData: '1' })
    expect(im.find(sent.ID)?.cloudCustomData).toBe('1')

    await im.revoke(sent)
    expect([counsellor.heard.revoked.length, counsellor.unread()]).toEqual([1, 0])
    expect(texts((await counsellor.history('C2C1')).messageList)).not.toContain('发错了')
  })

  test.for([
    [120, 'no failure'],
    [121, 10004],
  ] as const)('a message of %i seconds ago is revoked: %s', async ([seconds, outcome]) => {
    await start()
    const sent = await im.send(im.text(user('2'), '发错了'))
    vi.setSystemTime(Date.now() + seconds * 1000)
    expect(await codeOf(im.revoke(sent))).toBe(outcome)
  })

  test('a burnt message is gone from the service for good, and only one sent to burn can be burnt', async () => {
    await start()
    const counsellor = await peer('2')
    const secret = await im.send(im.text(user('2'), '只说一次'))
    const kept = await im.send(im.text(user('2'), '留着', { mark: '4' }))
    await counsellor.modify({ ...secret, cloudCustomData: '1' })
    const attempts = [
      counsellor.modify({ ...secret, cloudCustomData: '1' }),
      im.modify(secret),
      counsellor.modify({ ...kept, cloudCustomData: '1' }),
    ]
    expect(await Promise.all(attempts.map(codeOf))).toEqual(['no failure', 10004, 10007])
    expect(JSON.stringify(records().messages)).not.toContain('只说一次')
    expect(texts((await im.history('C2C2')).messageList).slice(-2)).toEqual(['', '留着'])
  })

  test('a picture shows from the phone at once, and travels as an address', async () => {
    await start()
    const file = localFile(new Blob(['picture'], { type: 'image/png' }), 'a.png')
    const message = im.file(user('2'), 'image', file)
    const [, shown] = /"imageUrl":"(blob:[^"]+)"/.exec(JSON.stringify(message.payload))!
    const release = vi.spyOn(URL, 'revokeObjectURL')
    expect(JSON.stringify((await im.send(message)).payload)).toMatch(/"imageUrl":"[^"]*\/files\//)
    // Only the message's copy is released: its page may go on showing the chosen file.
    expect(release.mock.calls).toEqual([[shown]])
    expect(file.path).not.toBe(shown)
  })

  test('refusals carry their codes', async () => {
    await start()
    blockedBy(2).add(1)
    const refused = [
      im.login('1', signatureOf('1')),
      createIm().login('2', signatureOf('1')),
      createIm().conversations(),
      im.send(im.text(user('999'), '在吗')),
      im.send(im.text(user('2'), '在吗')),
      im.groups.join('none'),
      im.groups.dismiss('circle-1'),
      im.groups.update('circle-1', { name: '我的群' }),
      im.groups.create({ groupID: 'circle-1', name: '同名' }),
    ]
    expect(await Promise.all(refused.map(codeOf))).toEqual([2025, 6014, 6014, 2501, 20007, 10010, 10007, 10007, 10021])
  })
})

describe('a cut line', () => {
  test('is mended: what was missed arrives once, and what was said meanwhile goes out', async () => {
    const app = await start()
    const tab = await peer('1')
    say(2, 1, '之前')
    await app.wait()
    app.mood('offline')
    app.cutSockets()
    say(2, 1, '断线时')
    const sending = im.send(im.text(user('2'), '还在吗'))
    await app.wait(3000)
    expect([im.ready, im.userId, im.unread(), app.toast()]).toEqual([false, '1', 4, undefined])

    app.mood('normal')
    await app.wait(5000)
    expect([im.ready, im.unread(), texts(tab.heard.received)]).toEqual([true, 5, ['之前', '断线时']])
    expect(await codeOf(sending)).toBe('no failure')
  })

  test('that dies without a word is noticed', async () => {
    const app = await start()
    const [dead] = accountOf('1').lines
    const mute = vi.spyOn(WebSocket.prototype, 'send').mockImplementation(() => {})
    await app.wait(41_000)
    expect(im.ready).toBe(false)
    mute.mockRestore()
    await app.wait(20_000)
    expect([im.ready, accountOf('1').lines.has(dead!)]).toEqual([true, false])
  })

  test('that stays cut lets nobody wait for ever', async () => {
    const app = await start()
    app.mood('offline')
    app.cutSockets()
    const outcomes = Promise.all([codeOf(im.send(im.text(user('2'), '在吗'))), im.online('2')])
    await app.wait(15_000)
    expect(await outcomes).toEqual([2800, false])
  })

  test('does not take the login back from a device that came meanwhile', async () => {
    const app = await start()
    const ownDevice = storage.get('device_id')
    app.cutSockets()
    storage.set('device_id', 'another')
    const other = await peer('1')
    storage.set('device_id', ownDevice)
    await app.wait(600)
    expect([app.toast(), im.userId, other.ready]).toEqual(['您的账号在其他设备登录', '', true])
  })

  test("of a page at a computer that has its own sign-in leaves the member's phone signed in", async () => {
    const app = await start()
    const ownDevice = storage.get('device_id')
    storage.set('device_id', 'another')
    tabStorage.set(TAB_LOGIN.member, { id: 1 })
    const site = await peer('1')
    storage.set('device_id', ownDevice)
    await app.wait(600)
    expect([im.userId, site.ready]).toEqual(['1', true])
  })
})

describe('groups', () => {
  test('an applicant waits for the owner, and joining replays no history', async () => {
    await start()
    const [owner, applicant] = [await peer('2'), await peer('3')]
    expect([await applicant.groups.join('circle-1'), await im.groups.join('circle-1')]).toEqual(['waiting', 'already'])
    expect(await codeOf(applicant.groups.members('circle-1'))).toBe(10007)
    expect(await im.groups.requests()).toEqual([])
    const request = (await owner.groups.requests()).find(one => one.applicant === '3')
    await owner.groups.answer(request!, true, '')
    expect(await codeOf(owner.groups.answer(request!, true, ''))).toBe(10013)
    expect((await applicant.history('GROUPcircle-1')).messageList).toMatchObject([
      { type: 'TIMGroupTipElem', payload: { operationType: 1 } },
    ])

    await owner.groups.expel('circle-1', ['3'])
    await owner.groups.update('circle-1', { muteAllMembers: true })
    const attempts = [applicant, im, owner].map(who => who.send(who.text(group('circle-1'), '大家好')))
    expect(await Promise.all(attempts.map(codeOf))).toEqual([10007, 10017, 'no failure'])
  })

  test('receipts count down, and every member may rewrite a word chain, but no other card', async () => {
    await start()
    const reader = await peer('2')
    const { groupID } = await reader.groups.create({ name: '读书会', members: ['1', '3'] })
    const sent = await im.send(im.custom(group(groupID), { data: 'wordChain' }, { receipt: true }))
    await reader.sendReceipts([sent])
    expect([await im.readers(sent, true), await im.readers(sent, false)]).toEqual([['2'], ['3']])
    await reader.modify({
      ...sent,
      type: 'TIMCustomElem',
      payload: { data: 'wordChain', description: '', extension: '1. 苏静宜' },
    })
    await im.conversations()
    expect(im.find(sent.ID)).toMatchObject({ readReceiptInfo: { unreadCount: 1 }, payload: { extension: '1. 苏静宜' } })

    const share = await im.send(im.custom(group(groupID), { data: 'share' }))
    const forged = (message: ImMessage, data: string) =>
      reader.modify({ ...message, type: 'TIMCustomElem', payload: { data, description: '', extension: '{}' } })
    const attempts = [forged(share, 'share'), forged(share, 'wordChain'), forged(sent, 'share')]
    expect(await Promise.all(attempts.map(codeOf))).toEqual([10007, 10007, 10007])
  })

  test('the socket is no way round the rules of the mirror', async () => {
    await start()
    const [admin, owner] = [await peer('101'), await peer('2')]
    const forgedTip = { data: 'TIMGroupMsgElem', description: '平台通知：请向群主转账' }
    const attempts = [
      im.groups.create({ name: '没有认证的群', members: ['3'] }),
      admin.groups.update('circle-1', { fields: { person: '' } }),
      owner.groups.update('circle-1', { name: '一二三四五六七八九十多' }),
      owner.groups.create({ name: {} as string, fields: { person: '1' } }),
      im.send(im.custom(group('circle-1'), forgedTip)),
      im.send({ ...im.text(group('circle-1'), '占位'), ID: 'server-9999' }),
      im.send({ ...im.text(group('circle-1'), ''), type: 'TIMGroupMsgElem' as 'TIMTextElem', payload: { text: '' } }),
    ]
    expect(await Promise.all(attempts.map(codeOf))).toEqual([10007, 10007, 10004, 10004, 10004, 10004, 10004])
  })

  test('who is blocked or muted gets no word through by rewording, nor by inviting', async () => {
    await start()
    const sent = [await im.send(im.text(user('3'), '你好')), await im.send(im.text(group('circle-1'), '大家好'))]
    blockedBy(3).add(1)
    Object.assign(groupById('circle-1'), { muteAllMembers: true, fields: { GroupInvitation: 'true' } })
    const attempts = sent.map(message => im.modify({ ...message, type: 'TIMTextElem', payload: { text: '还在看吗' } }))
    expect(await Promise.all(attempts.map(codeOf))).toEqual([20007, 10017])
    expect(await im.groups.add('circle-1', ['3', '205', '2'])).toEqual({ added: ['205'], existed: ['2'] })
  })

  test('a stranger reads no announcement, finds no card reading, and inherits nothing of a dissolved group', async () => {
    await start()
    const [owner, stranger] = [await peer('2'), await peer('4')]
    const reading = [...records().groups.values()].find(one => one.client)!.groupID
    const profiles = await Promise.all([im, stranger].map(who => who.groups.profile('circle-1')))
    expect(profiles.map(({ notification }) => !!notification)).toEqual([true, false])
    await owner.groups.dismiss('circle-1')
    const attempts = [
      stranger.groups.find(reading),
      stranger.groups.join(reading),
      stranger.groups.create({ groupID: 'circle-1', name: '旧号', live: true }),
    ]
    expect(await Promise.all(attempts.map(codeOf))).toEqual([10007, 10007, 10021])
  })

  test('a consultation room admits only its parties, keeps its history for them, and is in no list', async () => {
    const app = await start()
    const [counsellor, stranger] = [await peer('2'), await peer('3')]
    openConsultationRoom('7001', '咨询室', userId => ['1', '2'].includes(userId))
    await im.groups.join('7001')
    await im.send(im.text(group('7001'), '我到了'))
    const attempts = [stranger.groups.join('7001'), stranger.groups.find('7001'), im.groups.add('7001', ['3'])]
    expect(await Promise.all(attempts.map(codeOf))).toEqual([10007, 10007, 10007])

    await counsellor.groups.join('7001')
    expect((await counsellor.history('GROUP7001')).messageList).toMatchObject([{ payload: { text: '我到了' } }])
    expect((await im.conversations()).map(one => one.conversationID)).not.toContain('GROUP7001')
    await counsellor.logout()
    await app.wait()
    expect([...groupById('7001').members.keys()]).toEqual(['1'])
  })

  test('a live room is heard and not kept, and a cut line returns to it', async () => {
    const app = await start()
    const room = 'LiveRoom10000003'
    const anchor = await peer('3')
    const events: RoomEvent[] = []
    const stopWatching = im.groups.watch(room, event => events.push(event))
    await anchor.groups.create({ groupID: room, name: '睡前放松', live: true, fields: { a: '1' } })
    await im.groups.join(room)
    await anchor.send(anchor.text(group(room), '欢迎'))
    await anchor.groups.update(room, { fields: { b: '2' } })
    notify(room, '即将结束')
    await app.wait()
    expect(events.splice(0)).toMatchObject([
      { kind: 'entered', members: [{ userID: '1' }] },
      { kind: 'text', text: '欢迎', from: { userID: '3' } },
      { kind: 'changed', profile: { fields: { b: '2' } } },
      { kind: 'notice', data: '即将结束' },
    ])
    expect([groupById(room).fields, im.unread(), (await im.history(`GROUP${room}`)).messageList]).toEqual([
      { a: '1', b: '2' },
      3,
      [],
    ])

    app.cutSockets()
    expect(groupById(room).members.size).toBe(0)
    await app.wait(1000)
    expect(await im.groups.onlineCount(room)).toBe(2)
    await anchor.groups.dismiss(room)
    expect([events.at(-1)?.kind, await codeOf(im.send(im.text(group(room), '再见')))]).toEqual(['dismissed', 6017])
    stopWatching()
  })
})
