import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { liveList } from '@/features/kit/liveEntry/api'
import * as entry from '@/features/live/entry/api'
import * as gifts from '@/features/live/gifts/api'
import * as people from '@/features/live/people/api'
import * as show from '@/features/live/show/api'
import * as talk from '@/features/live/talk/api'
import { md5 } from '@/platform/md5'
import { checkMaySpeak } from '@server/messaging/chats'
import * as groups from '@server/messaging/groups'
import { isFollowing, setFollowing } from '@server/world/account/follows'
import { expectAnchor } from '@server/world/calls/meetings'
import { memberById, PIN } from '@server/world/account/members'
import { inboxOf } from '@server/world/chat/notices'
import { setAccess } from '@server/world/live/admission'
import { beginShow, endedShows, roomByNumber, roomOf } from '@server/world/live/lives'
import { bills } from '@server/world/money/wallet'
import { orders } from '@server/world/orders/orders'
import { daysAgo, resetWorld } from '@server/world/state'
import { ask } from '@test/asking'

const [CLIENT, COUNSELLOR, ANCHOR, NEWCOMER] = [1, 2, 3, 4]
const OWN = 'LiveRoom10000003'
const [FREE, LOCKED, PAID, BARRED] = ['LiveRoom10000102', 'LiveRoom10000103', 'LiveRoom10000104', 'LiveRoom10000105']

beforeEach(resetWorld)

const enter = (GroupId: string, cipher = '', memberId = CLIENT) => ask(memberId, entry.enterPushedRoom, { GroupId, cipher })
const mayPlay = async (roomnumber: string) => !!(await ask(CLIENT, entry.streamAddresses, { type: 1, roomnumber })).data
const coinsOf = (memberId: number) => memberById(memberId)!.coins

function codeOf(work: () => unknown) {
  try {
    work()
  } catch (error) {
    return (error as { code: number }).code
  }
}

describe('the entry', () => {
  test.for([
    [FREE, '', 0],
    [LOCKED, '', 3],
    [LOCKED, '000000', 3],
    [LOCKED, '123456', 0],
    [PAID, '', 2],
    [BARRED, '', 5],
    [OWN, '', 5],
    ['LiveRoom404', '', 5],
  ] as const)('%s with "%s" answers %i, and only a 0 opens the stream', async ([room, cipher, code]) => {
    expect(await mayPlay(room)).toBe(false)
    const answer = await enter(room, cipher)
    expect([answer.ErrorCode, await mayPlay(room)]).toEqual([code, code === 0])
    expect(JSON.stringify(answer)).not.toContain('123456')
  })

  test.for([
    [FREE, {}, 0, true],
    [FREE, { groups: ['1'] }, 6, false],
    [LOCKED, {}, 3, false],
    [PAID, {}, -1, false],
    [BARRED, {}, 5, false],
  ] as const)('to a visitor, %s with %j answers %i, and opens the stream: %s', async ([GroupId, access, code, opens]) => {
    Object.assign(roomByNumber(GroupId)!.access, access)
    const { ErrorCode } = await ask(undefined, entry.enterPushedRoom, { GroupId, cipher: '123456' })
    const { data } = await ask(undefined, entry.streamAddresses, { type: 1, roomnumber: GroupId })
    expect([ErrorCode, !!data]).toEqual([code, opens])
  })

  test.for([
    [ANCHOR, 1],
    [CLIENT, 0],
    [undefined, -1],
  ])('the flow number gives member %s an address to push to with the code %i', async ([memberId, code]) => {
    const { flowNumber } = roomOf(ANCHOR)!
    expect(await ask(memberId, entry.streamAddresses, { type: 2, flowNumber })).toMatchObject({ code })
  })

  test("a fans' show lets the fan in, and keeps out who doesn't follow its anchor", async () => {
    Object.assign(roomOf(102)!.access, { groups: ['1'] })
    setFollowing(COUNSELLOR, 102, false)
    setFollowing(CLIENT, 102, true)
    const codes = [await enter(FREE), await enter(FREE, '', COUNSELLOR)].map(({ ErrorCode }) => ErrorCode)
    expect([codes, await mayPlay(FREE)]).toEqual([[0, 5], true])
  })

  test('one payment holds for the show, and both sides get a bill', async () => {
    await enter(PAID)
    const sn = (await ask(CLIENT, entry.orderPushedViewing, { record_id: 104 })).GroupInfo!.sn!
    const pay = async (pay_password: string, payer = CLIENT) =>
      (await ask(payer, entry.payPushedViewing, { sn, pay_password })).ErrorCode
    expect([await pay('000000'), await pay(PIN, COUNSELLOR), await mayPlay(PAID)]).toEqual([1, 1, false])
    expect([await pay(PIN), await pay(PIN), coinsOf(CLIENT)]).toEqual([0, 0, 49_000])
    setAccess(roomByNumber(PAID)!, { coins: 0, password: '654321', groups: ['2'] })
    expect(await mayPlay(PAID), 'on other terms that its anchor sets later').toBe(true)
    await ask(CLIENT, entry.leavePushedRoom, { roomnumber: PAID })
    expect([(await enter(PAID)).ErrorCode, await mayPlay(PAID)]).toEqual([0, true])
    // Its anchor has earned it once it has taken place.
    await ask(104, show.closePushedShow, { GroupId: PAID })
    await enter(PAID)
    expect(bills().slice(0, 2)).toMatchObject([
      { member: 104, direction: 'in', kind: 53, fen: 800, description: { roomnumber: PAID, money: 800 } },
      { member: CLIENT, direction: 'out', fen: 1000 },
    ])
  })

  test.for([
    ['without a PIN', NEWCOMER, () => {}, 2],
    ['without coins', CLIENT, (): unknown => (memberById(CLIENT)!.coins = 999), 1],
    ['after the show', CLIENT, (): unknown => ask(104, show.closePushedShow, { GroupId: PAID }), 1],
  ] as const)('nothing is paid %s', async ([, payer, meanwhile, code]) => {
    const { GroupInfo } = await ask(payer, entry.orderPushedViewing, { record_id: 104 })
    await meanwhile()
    const before = coinsOf(payer)
    const { ErrorCode } = await ask(payer, entry.payPushedViewing, { sn: GroupInfo!.sn, pay_password: PIN })
    expect([ErrorCode, coinsOf(payer)]).toEqual([code, before])
  })

  test('a cancelled order makes way for a new one', async () => {
    const order = async () => (await ask(CLIENT, entry.orderPushedViewing, { record_id: 104 })).GroupInfo!.sn!
    orders().get(await order())!.status = 'cancelled'
    expect((await ask(CLIENT, entry.payPushedViewing, { sn: await order(), pay_password: PIN })).ErrorCode).toBe(0)
  })

  const begin = (more: object) => ask(ANCHOR, show.beginOrScheduleShow, { state: 1, GroupId: OWN, title: '夜谈', ...more })
  const knock = async (memberId = CLIENT, cipher = '') =>
    (await ask(memberId, entry.enterInteractiveRoom, { groupid: OWN, cipher })).code

  test.for([
    [{ type: 1, price: '0' }, 1, 1],
    [{ type: 4, identify: '1', price: '12' }, 66, 5],
    [{ type: 2, price: '12' }, 66, 66],
    [{ type: 3, cipher: '654321' }, 99, 99],
    [{ type: 4, identify: '1' }, 1, 5],
    [{ type: 4, identify: '0,2' }, 1, 1],
    [{ type: 5, identify: '1', cipher: '654321' }, 99, 5],
  ] as const)('an interactive show with %j answers a fan %i and a stranger %i', async ([access, fan, stranger]) => {
    await begin(access)
    expect([await knock(), await knock(NEWCOMER)]).toEqual([fan, stranger])
  })

  const cutOff = async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    expectAnchor(roomByNumber(OWN)!)
    vi.advanceTimersByTime(120_000)
    vi.useRealTimers()
  }
  async function goOnFree() {
    await cutOff()
    await begin({ type: 1 })
    await cutOff()
  }
  test.for([
    ['has ended', { type: 2, price: '12' }, 66, () => ask(ANCHOR, show.closeInteractiveShow, { roomnumber: OWN })],
    ['was cut off', { type: 2, price: '12' }, 1, cutOff],
    ['was cut off, and went on free by mistake,', { type: 2, price: '12' }, 1, goOnFree],
    ['was cut off', { type: 3, cipher: '654321' }, 99, cutOff],
    ['was cut off', { type: 4, identify: '2' }, 5, cutOff],
  ] as const)('who has paid for a show that %s finds the next, with %j, at %i', async ([, next, answered, end]) => {
    await begin({ type: 2, price: '12' })
    const { GroupInfo } = await ask(CLIENT, entry.orderInteractiveViewing, { groupid: OWN })
    await ask(CLIENT, entry.payInteractiveViewing, { sn: GroupInfo!.sn, pay_password: md5(PIN) })
    expect([(await begin({ type: 2, price: '12' })).code, await knock(), coinsOf(CLIENT)]).toEqual([3, 1, 48_800])
    roomByNumber(OWN)!.show!.begunAt -= 3600
    await end()
    expect((await ask(CLIENT, entry.enterInteractiveRoom, { groupid: OWN })).msg).toBe('直播已关闭')
    await begin(next)
    expect(await knock()).toBe(answered)
  })

  test('who has paid for a show that broke off at once is told so, and gets into the next paid one, whatever came between', async () => {
    const paid = { type: 2, price: '12' }
    await begin(paid)
    const { GroupInfo } = await ask(CLIENT, entry.orderInteractiveViewing, { groupid: OWN })
    await ask(CLIENT, entry.payInteractiveViewing, { sn: GroupInfo!.sn, pay_password: md5(PIN) })
    const answers = []
    for (const next of [{ type: 3, cipher: '654321' }, { type: 1 }, paid]) {
      await ask(ANCHOR, show.closeInteractiveShow, { roomnumber: OWN })
      await begin(next)
      answers.push(await knock())
    }
    expect(answers).toEqual([99, 1, 1])
    expect(inboxOf(CLIENT).notices.filter(({ text }) => text.includes('无需再付费'))).toHaveLength(1)
  })

  test('a password that is set during a show holds for those who were in before', async () => {
    await enter(FREE)
    await ask(102, show.editRoom, { roomnumber: FREE, roomtitle: '今晚', password: '654321' })
    expect([await mayPlay(FREE), (await enter(FREE)).ErrorCode]).toEqual([false, 3])
  })
})

describe('a show', () => {
  test('only the anchor creates the group, pushes, edits, begins and closes', async () => {
    /** What only an anchor may do, tried by the client; or by `host` and `anchor`, each in their own room. */
    const attempts = async (host?: number, anchor?: number) => [
      await ask(host ?? CLIENT, entry.streamAddresses, { type: 2, roomnumber: FREE }),
      await ask(host ?? CLIENT, show.editRoom, { roomnumber: FREE, roomtitle: '我的' }),
      await ask(anchor ?? CLIENT, show.beginPushedShow, { GroupId: OWN }),
      await ask(anchor ?? CLIENT, show.beginOrScheduleShow, { state: 1, GroupId: OWN, title: '我的' }),
      await ask(host ?? CLIENT, show.reportPushedShow, { GroupId: FREE, praisenum: 9999 }),
      await ask(host ?? CLIENT, show.closePushedShow, { GroupId: FREE }),
      await ask(host ?? CLIENT, show.closeInteractiveShow, { roomnumber: FREE }),
    ]
    const refused = (answers: { code?: unknown }[]) => answers.filter(({ code }) => code === 0).length
    expect([refused(await attempts()), refused(await attempts(102, ANCHOR))]).toEqual([7, 0])
    const create = (me: string, groupID: string, live: boolean) => codeOf(() => groups.create(me, { groupID, name: '群', live }))
    expect([create('2', OWN, true), create('2', OWN, false), create('2', '777', true), create('3', OWN, true)]).toEqual([
      10007,
      10007,
      10007,
      undefined,
    ])
    groups.dismiss('3', OWN)
    expect(codeOf(() => groups.members('1', OWN))).toBe(6017)
  })

  test('it is listed while it runs, uses up the appointment of its day, and leaves a record', async () => {
    const room = 'LiveRoom10000101'
    const listed = async () => (await ask(CLIENT, liveList, { type: 1 })).data!.some(row => row.roomnumber === room)
    const appointments = async () => (await ask(101, show.appointmentsToBegin, { livetype: 1, roomnumber: room })).data!
    const announced = roomOf(101)!.appointments[0]!
    announced.at = daysAgo(-3)
    expect(await appointments()).toEqual([])
    announced.at = daysAgo(-1)
    const [{ appointment_id }] = (await appointments()) as [show.LiveAppointment]
    const { GroupInfo } = await ask(101, show.beginPushedShow, { GroupId: room, appointment_id })
    expect([await listed(), await appointments()]).toEqual([true, []])

    await ask(101, show.reportPushedShow, { GroupId: room, praisenum: 40, looknum: 7, visitors: 12 })
    expect(await ask(101, show.beginPushedShow, { GroupId: room })).toMatchObject({ GroupInfo, praiseLike: 40, personTime: 12 })
    await ask(101, show.closePushedShow, { GroupId: room })
    expect([await listed(), endedShows()[0]?.figures]).toEqual([false, { likes: 40, visitors: 12, mostOnline: 7 }])
  })
})

describe('in a room', () => {
  test('a line is kept once, and only from its own writer', async () => {
    groups.join('1', FREE)
    const line = { mode: 1, GroupId: FREE, member_id: CLIENT, msgid: 'm1', content: '晚上好' } as const
    expect((await ask(CLIENT, talk.keepLine, line)).data).toMatchObject({ nickname: '林晓', cmd: 'belv' })
    await ask(CLIENT, talk.keepLine, line)
    await ask(COUNSELLOR, talk.keepLine, { ...line, msgid: 'm2', content: '冒名' })
    await ask(COUNSELLOR, talk.keepLine, { ...line, member_id: COUNSELLOR, msgid: 'm3', content: '不在房间' })
    const { data } = await ask(CLIENT, talk.roomLines, { GroupId: FREE, page: 1, content: 2 })
    expect(data!.map(row => row.content)).toEqual([roomOf(102)!.show!.lines[2]!.text, '晚上好'])
  })

  test('the audience is those who are in and have not left', async () => {
    const isListed = async (roomnumber: string) =>
      (await ask(COUNSELLOR, talk.roomAudience, { roomnumber })).list!.some(row => row.userid === CLIENT)
    for (const room of [FREE, PAID]) groups.join('1', room)
    await Promise.all([enter(FREE), enter(PAID)])
    expect([await isListed(FREE), await isListed(PAID)]).toEqual([true, false])
    await ask(CLIENT, entry.leavePushedRoom, { roomnumber: FREE })
    expect(await isListed(FREE)).toBe(false)
    await ask(CLIENT, talk.reportVisit, { GroupId: FREE })
    expect(await isListed(FREE)).toBe(true)
  })

  test('a gift takes coins from somebody who is in the room and has them', async () => {
    const give = (memberId: number, quantity = 1) => ask(memberId, gifts.giveGift, { gift_id: 1, quantity, record_id: 102 })
    expect((await give(CLIENT)).msg).toBe('请先进入直播间')
    await Promise.all([enter(FREE), enter(FREE, '', NEWCOMER)])
    expect([(await give(NEWCOMER)).msg, (await give(CLIENT, -5)).code]).toEqual(['您的钱包Quarni币不足！', 0])
    expect([...orders().values()].filter(({ title }) => title.startsWith('直播礼物'))).toEqual([])
    expect([(await give(CLIENT)).currency, bills()[0]]).toMatchObject([49_900, { member: 102, kind: 53, fen: 80 }])
  })

  test.for([
    ['', 1],
    [102, 1],
    [CLIENT, -1],
  ] as const)('a visitor who asks for the card of "%s" hears %i: they know the anchor alone', async ([id, code]) => {
    const answer = await ask(undefined, talk.roomUserCard, { id, roomnumber: FREE, member_id: 102 })
    expect([answer.code, answer.data?.name]).toEqual([code, code === 1 ? '顾明川' : undefined])
  })

  test('following tells whether it changed anything', async () => {
    const unfollow = async () => (await ask(CLIENT, talk.followInRoom, { id: 102, isFollow: 2 })).data?.isChange
    expect([await unfollow(), await unfollow(), isFollowing(CLIENT, 102)]).toEqual([1, 3, false])
  })

  test('ten minutes of watching earn points, once a day', async () => {
    vi.useFakeTimers({ now: Date.UTC(2026, 2, 7, 2), toFake: ['Date'] })
    onTestFinished(() => void vi.useRealTimers())
    const points = async () => (await ask(CLIENT, talk.rewardWatching, { from_id: 0 })).integral
    await enter(FREE)
    expect(await points()).toBeUndefined()
    vi.setSystemTime(Date.now() + 600_000)
    expect([await points(), await points(), memberById(CLIENT)!.integral]).toEqual([10, 0, 330])
  })
})

describe('keeping order', () => {
  const HOST = 102
  const mute = (by: number, Members_Account: number, MuteTime = 60) =>
    ask(by, people.muteMember, { GroupId: FREE, Members_Account, MuteTime })
  const appoint = (by: number, member_id: number) => ask(by, people.setAdministrator, { type: 1, roomnumber: FREE, member_id })
  const speaking = (to = FREE) => codeOf(() => checkMaySpeak(String(CLIENT), { conversationType: 'GROUP', to }))

  test.for([
    [HOST, CLIENT, 0],
    [COUNSELLOR, CLIENT, 0],
    [COUNSELLOR, HOST, 1],
    [HOST, HOST, 1],
    [NEWCOMER, CLIENT, 1],
    [ANCHOR, CLIENT, 1],
  ] as const)('with the counsellor as administrator, %i muting %i answers %s', async ([by, whom, code]) => {
    await appoint(HOST, COUNSELLOR)
    expect([(await mute(by, whom)).ErrorCode, roomOf(HOST)!.mutes.size]).toEqual([code, code === 0 ? 1 : 0])
  })

  test("only the anchor appoints, and an administrator's lines are tagged", async () => {
    await appoint(HOST, COUNSELLOR)
    await appoint(COUNSELLOR, CLIENT)
    expect((await ask(CLIENT, people.administrators, { roomnumber: FREE })).data).toEqual([COUNSELLOR])
    const line = await ask(CLIENT, talk.keepLine, { mode: 0, GroupId: FREE, member_id: COUNSELLOR })
    expect(line.data).toMatchObject({ cmd: 'Admin', level: [] })
  })

  test("an administrator sets no fee and has no say in another room; a viewer doesn't learn who is muted", async () => {
    await appoint(HOST, COUNSELLOR)
    const attempts = await Promise.all([
      ask(COUNSELLOR, show.editRoom, { roomnumber: FREE, roomtitle: '今晚', is_charge: 2, roomprice: '5' }),
      ask(COUNSELLOR, people.muteMember, { GroupId: PAID, Members_Account: CLIENT, MuteTime: 60 }),
      ask(NEWCOMER, people.getMuteState, { isType: 2, GroupId: FREE, Members_Account: CLIENT }),
    ])
    const [{ code }, ...others] = attempts
    expect([code, ...others.map(({ ErrorCode }) => ErrorCode)]).toEqual([0, 1, 1])
  })

  test('a mute outlasts leaving, holds in that room only, and ends when it is lifted', async () => {
    for (const room of [FREE, LOCKED]) groups.join(String(CLIENT), room)
    await enter(LOCKED, '123456')
    await mute(HOST, CLIENT)
    groups.quit(String(CLIENT), FREE)
    groups.join(String(CLIENT), FREE)
    expect([speaking(), speaking(LOCKED)]).toEqual([10017, undefined])
    await mute(HOST, CLIENT, 0)
    expect(speaking()).toBeUndefined()
  })

  test('who has yet to pass the password writes nothing into the room', async () => {
    groups.join(String(CLIENT), LOCKED)
    expect(speaking(LOCKED)).toBe(10007)
    await enter(LOCKED, '123456')
    expect(speaking(LOCKED)).toBeUndefined()
  })

  test('a ticket admits its holder, to one show', async () => {
    const { ticket_id } = await enter(PAID, '', COUNSELLOR)
    async function redeem(memberId: number) {
      await ask(memberId, entry.redeemTicket, { ticket_id, GroupId: PAID })
      return (await enter(PAID, '', memberId)).ErrorCode
    }
    expect([await redeem(CLIENT), await redeem(COUNSELLOR), await redeem(COUNSELLOR)]).toEqual([2, 0, 0])
    beginShow(roomOf(104)!, 'pushed')
    expect(await redeem(COUNSELLOR)).toBe(2)
  })
})
