/**
 * Once one of two members has blocked the other, neither can reach the other. Each way is tried three times: without a block,
 * with one by the member who would be reached, and with one by the member who reaches.
 */
import { beforeEach, expect, test } from 'vitest'
import { reasonOf } from '@/core/answers'
import type { Endpoint, Outcome } from '@/core/endpoints'
import { bargainHelp } from '@/features/account/registration/api'
import type { SolitaireChain } from '@/features/chat/chains/api'
import { searchContacts } from '@/features/chat/groups/api'
import { sendPolled } from '@/features/chat/polled/api'
import { articleInfo } from '@/features/content/articles/api'
import { tipOrder } from '@/features/content/attachments/api'
import { caseInfo, CaseUse } from '@/features/content/cases/api'
import { addArticleComment, addCaseTalk } from '@/features/content/comments/api'
import { counsellorProfile } from '@/features/counselling/counsellors/api'
import { claimNeed } from '@/features/counselling/demandCentre/api'
import { callPush, orderService } from '@/features/counselling/ordering/api'
import { onlineService, packageInfo } from '@/features/counselling/services/api'
import { addCourseComment } from '@/features/courses/comments/api'
import { block, followSwitch, unblock } from '@/features/kit/people/api'
import { chatPush, pairSettings } from '@/features/kit/sending/api'
import { quoting } from '@/features/kit/sending/quotes'
import { enterPushedRoom } from '@/features/live/entry/api'
import { acceptOffer, liveClassDetail, receivingOffer } from '@/features/live/products/api'
import { claimTicket } from '@/features/live/tickets/api'
import { giveGift } from '@/features/live/gifts/api'
import { addToCart } from '@/features/courses/cards/api'
import { cartOrder } from '@/features/courses/cart/api'
import { enrolInClass, offlineCourseDetail, offlineCourseList, retrain } from '@/features/courses/enrolment/api'
import { courseDetail } from '@/features/courses/coursePage/api'
import { groupOrder, openGroups, startGroup } from '@/features/courses/purchase/api'
import { ranking, voterList } from '@/features/points/votes/api'
import { PayType } from '@/features/money/payment/payTypes'
import { cancelOrder } from '@/features/orders/records/api'
import { giveGrade } from '@/features/promotion/gifts/api'
import { issueMaterial } from '@/features/promotion/materials/api'
import { invitees, myReferrer } from '@/features/promotion/referrals/api'
import { transferPlace } from '@/features/promotion/supervision/api'
import { PlatformError } from '@/platform/basics'
import { type ImMessage, Mark } from '@/platform/im/types'
import { accountOf } from '@server/messaging/accounts'
import { markRead, modify, seenMessage, send } from '@server/messaging/chats'
import * as groups from '@server/messaging/groups'
import { acceptPushLine } from '@server/messaging/pushes'
import { isSeenBy, messagesOf, records } from '@server/messaging/records'
import { CIRCLE } from '@server/messaging/seed'
import { isChain, messageFor } from '@server/messaging/views'
import { BLOCKED_BY_YOURSELF } from '@server/world/account/blocks'
import { isFollowing, setFollowing } from '@server/world/account/follows'
import { memberById, tokenOf } from '@server/world/account/members'
import { inboxOf } from '@server/world/chat/notices'
import { articleById } from '@server/world/content/articles'
import { paymentOf, placeConsultation } from '@server/world/counselling/consultations'
import { needs } from '@server/world/counselling/needs'
import { habitsOf } from '@server/world/counselling/openSettings'
import { courseById, Sample } from '@server/world/courses/courses'
import { offlineCourseById, SampleClass } from '@server/world/courses/offlineCourses'
import { liveProducts, roomOf } from '@server/world/live/lives'
import { orders, settle } from '@server/world/orders/orders'
import { entriesOf, SampleVote, voteById } from '@server/world/points/votes'
import { giftStocks } from '@server/world/promotion/gifts'
import { SampleMaterial } from '@server/world/promotion/materials'
import { resetWorld } from '@server/world/state'
import { ask } from '@test/asking'

const [CLIENT, COUNSELLOR, ANCHOR, ON_AIR, NEIGHBOUR] = [1, 2, 3, 102, 201]
const TEACHER = courseById(Sample.grouped)!.teacherId

beforeEach(rich)
function rich() {
  resetWorld()
  memberById(CLIENT)!.coins = 1_000_000
}

const succeeds = async (asking: Promise<Outcome & { ErrorCode?: unknown }>) => {
  const { code = 1, error_code = 0, ErrorCode = 0 } = await asking
  return Number(code) > 0 && !Number(error_code) && !Number(ErrorCode)
}
const succeedsIn = (run: () => unknown) => {
  try {
    return run() !== false
  } catch (error) {
    if (error instanceof PlatformError) return false
    throw error
  }
}

const words = (conversationType: 'C2C' | 'GROUP', to: string) =>
  ({ ID: `said-${to}`, conversationType, to, type: 'TIMTextElem', payload: { text: '回我' } }) as ImMessage
const says = (from: number, to: number) => succeedsIn(() => send(String(from), words('C2C', String(to))))
function isHeardIn(group: string, from: number, to: number) {
  const { ID } = send(String(from), words('GROUP', group))
  return isSeenBy(
    records().messages.find(one => one.ID === ID)!,
    String(to),
  )
}
const comment = (by: number, article_id: number, to_id = 0) =>
  ask(by, addArticleComment, { article_id, to_id, is_none: 0, content: JSON.stringify([{ informationText: '回我' }]) })
const enter = (by: number) => ask(by, enterPushedRoom, { GroupId: roomOf(ON_AIR)!.number, cipher: '' })

async function pays(asking: Promise<{ sn?: string }>, part: () => unknown) {
  const { sn } = await asking
  await part()
  return 'msg' in (settle(orders().get(sn!)!, PayType.coins) ?? {}) && orders().get(sn!)!.status === 'paid'
}

type Road = [what: string, from: number, to: number, walk: (part: () => Promise<unknown>) => Promise<boolean>]
/** For a way that needs nothing, such as an order, to exist before the block. */
const road = (what: string, from: number, to: number, walk: () => Promise<Outcome> | boolean): Road => [
  what,
  from,
  to,
  async part => {
    await part()
    const outcome = walk()
    return typeof outcome === 'boolean' ? outcome : succeeds(outcome)
  },
]

const sponsorOf = (id: number) => offlineCourseById(id)!.sponsorId
const OFFERED = liveProducts().find(({ offer }) => offer)!
async function cart() {
  await ask(CLIENT, addToCart, { project_id: Sample.grouped })
  return (await ask(CLIENT, cartOrder, { projectids: String(Sample.grouped), bargain_id: 0 })).response_data ?? {}
}
async function groupPurchase() {
  const { group_id } = await ask(CLIENT, startGroup, { project_id: Sample.grouped })
  return ask(CLIENT, groupOrder, { project_id: Sample.grouped, group_id })
}

const ROADS: Road[] = [
  road('a comment', CLIENT, ANCHOR, () => comment(CLIENT, 2)),
  road('a reply under the text of a third', ANCHOR, 203, () => comment(ANCHOR, 1, 4)),
  road('a word on a case', CLIENT, ANCHOR, () => ask(CLIENT, addCaseTalk, { case_id: 102, talks_info: '回我', is_none: 0 })),
  road('a comment on a course', CLIENT, TEACHER, () =>
    ask(CLIENT, addCourseComment, { project_id: Sample.grouped, content: '回我', comment_pid: 0 }),
  ),
  road('a message', CLIENT, ANCHOR, () => says(CLIENT, ANCHOR)),
  road('a message of the older chat', CLIENT, ANCHOR, () => ask(CLIENT, sendPolled, { to_member_id: '3', content: '回我' })),
  road('a call', CLIENT, ANCHOR, () => ask(CLIENT, callPush, { member_id: ANCHOR, id: 23 })),
  road('a request to join a group', CLIENT, ANCHOR, () => succeedsIn(() => groups.join('1', 'circle-3'))),
  road('an invitation into a group', ANCHOR, CLIENT, () => groups.add('3', 'circle-3', ['1']).added.length > 0),
  [
    'the word that a message was read',
    ANCHOR,
    CLIENT,
    async part => {
      const { ID } = send(String(CLIENT), words('C2C', String(ANCHOR)))
      await part()
      markRead(String(ANCHOR), `C2C${CLIENT}`)
      return messageFor(seenMessage(String(CLIENT), ID), String(CLIENT)).isPeerRead
    },
  ],
  road('a word in a group of both', CLIENT, NEIGHBOUR, () => isHeardIn('circle-1', CLIENT, NEIGHBOUR)),
  road('what a third one quotes', CLIENT, NEIGHBOUR, () => {
    const said = send(String(CLIENT), words('GROUP', CIRCLE))
    const quoted = send('202', { ...words('GROUP', CIRCLE), ID: 'quoting', cloudCustomData: quoting(said, Mark.keep) })
    return JSON.stringify(messageFor(seenMessage(String(NEIGHBOUR), quoted.ID), String(NEIGHBOUR))).includes('林晓')
  }),
  road('the word that somebody has come into the live of a third', CLIENT, NEIGHBOUR, () => {
    const heard: string[] = []
    accountOf(String(NEIGHBOUR)).lines.add({ send: text => void heard.push(text), close() {} })
    for (const id of [NEIGHBOUR, CLIENT]) groups.join(String(id), roomOf(ON_AIR)!.number)
    return heard.some(news => news.includes('林晓'))
  }),
  road('a live', CLIENT, ON_AIR, () => enter(CLIENT)),
  [
    'a gift in a live',
    CLIENT,
    ON_AIR,
    async part => {
      await enter(CLIENT)
      await part()
      return succeeds(ask(CLIENT, giveGift, { gift_id: 1, quantity: 1, record_id: roomOf(ON_AIR)!.show!.id, istype: 1 }))
    },
  ],
  road('a tip', CLIENT, ANCHOR, () => ask(CLIENT, tipOrder, { article_id: 2, price: 188 })),
  ['a tip that is yet to be paid', CLIENT, ANCHOR, part => pays(ask(CLIENT, tipOrder, { article_id: 2, price: 188 }), part)],
  road('a gift', ANCHOR, CLIENT, () =>
    ask(ANCHOR, giveGrade, {
      member_id: CLIENT,
      order_id: giftStocks().find(({ owner, grade }) => owner === ANCHOR && grade)!.id,
      type: 1,
    }),
  ),
  road('papers', COUNSELLOR, 204, () =>
    ask(COUNSELLOR, issueMaterial, { id: SampleMaterial.byInvitation, mobile: memberById(204)!.mobile }),
  ),
  road('help with a bargain', COUNSELLOR, CLIENT, () => ask(COUNSELLOR, bargainHelp, { member_id: CLIENT, project_id: 36 })),
  road('a consultation', CLIENT, COUNSELLOR, () =>
    ask(CLIENT, orderService, { subscribe_id: 1001, advisory_type: 1, num: 1, ready_second: 3600 }),
  ),
  road('a need', COUNSELLOR, needs().find(({ detail }) => !detail.counsellorId)!.member, () =>
    ask(COUNSELLOR, claimNeed, { id: needs().find(({ detail }) => !detail.counsellorId)!.id }),
  ),
  road('a class for a place of one’s own', CLIENT, sponsorOf(SampleClass.camp), () =>
    ask(CLIENT, enrolInClass, { id: SampleClass.camp, type: 1, minge_222: 1, zixun_222: 1 }),
  ),
  road('a retraining', CLIENT, sponsorOf(SampleClass.affordable), () =>
    ask(CLIENT, retrain, { pid: SampleClass.affordable, rid: 7195 }),
  ),
  road('a ticket that was passed on', CLIENT, ANCHOR, () =>
    ask(CLIENT, claimTicket, { from_member_id: ANCHOR, tid: 9800, appointment_id: 9704 }),
  ),
  [
    'an offered seat in a live class',
    CLIENT,
    OFFERED.anchorId,
    async part => {
      await ask(CLIENT, receivingOffer, { appointment_id: OFFERED.id })
      await part()
      return succeeds(ask(CLIENT, acceptOffer, undefined))
    },
  ],
  road('a repeated supervision', CLIENT, ANCHOR, () => ask(CLIENT, transferPlace, { id: 8700, new_id: 8600, fxtype: 1 })),
  ['courses in the cart', CLIENT, TEACHER, part => pays(cart(), part)],
  ['a place in a group purchase', CLIENT, TEACHER, part => pays(groupPurchase(), part)],
  road('following', CLIENT, 4, () => ask(CLIENT, followSwitch, { type: 3, id: 4 })),
]

test.for(ROADS)('%s reaches nobody past a block', async ([, from, to, walk]) => {
  expect(await walk(async () => {})).toBe(true)
  for (const [by, blocked] of [
    [to, from],
    [from, to],
  ] as const) {
    rich()
    expect(await walk(() => ask(by, block, { to_member_id: blocked }))).toBe(false)
    expect(inboxOf(to).notices.filter(({ id }) => id > 10_000)).toEqual([])
  }
})

test.for<[what: string, list: () => Promise<unknown>, author: number]>([
  ['found members', () => ask(CLIENT, searchContacts, { keywords: '陈', page: 1, limit: 100 }), ANCHOR],
  [
    'the classes that one teaches',
    async () => (await ask(CLIENT, offlineCourseList, { keywords: '陈知远' })).data?.map(() => memberById(ANCHOR)!.head_img),
    ANCHOR,
  ],
  ['the groups that buy a course', () => ask(CLIENT, openGroups, { project_id: Sample.grouped }), NEIGHBOUR],
  [
    'who has voted',
    () => ask(CLIENT, voterList, { participant_id: entriesOf(voteById(SampleVote.stories)!)[0]!.id, limit: 100 }),
    NEIGHBOUR,
  ],
])('%s are without whoever is past a block', async ([, list, author]) => {
  const count = async () => JSON.stringify(await list()).split(memberById(author)!.head_img).length
  const before = await count()
  for (const [by, blocked] of [
    [author, CLIENT],
    [CLIENT, author],
  ] as const) {
    rich()
    await ask(by, block, { to_member_id: blocked })
    expect(await count()).toBeLessThan(before)
  }
})

test('a block changes nobody’s place in a vote', async () => {
  const places = async () => {
    const { response_data } = await ask(CLIENT, ranking, { activity_id: SampleVote.stories, limit: 100 })
    return response_data!.data!.map(({ member_id, paiming }) => `${member_id} ${paiming}`)
  }
  const [first, ...others] = await places()
  await ask(CLIENT, block, { to_member_id: parseInt(first!) })
  expect(await places()).toEqual(others)
})

test('whoever runs a group reads everybody past a block, but is called by nobody whom they have blocked', async () => {
  const calls: string[] = []
  acceptPushLine({ send: text => void calls.push(text), close() {} }).heard(tokenOf(memberById(COUNSELLOR)!))
  const speak = () => ask(CLIENT, chatPush, { id: '', group_id: 'circle-1' })
  await speak()
  await ask(COUNSELLOR, block, { to_member_id: CLIENT })
  await speak()
  expect([isHeardIn('circle-1', CLIENT, COUNSELLOR), calls.filter(text => text.includes('circle-1')).length]).toEqual([true, 1])
})

test('whoever comes into a group isn’t named there to a member whom they have blocked, but sees who is there', async () => {
  const [comer, blocked, third] = [206, 202, 203]
  await ask(comer, block, { to_member_id: blocked })
  groups.add(String(COUNSELLOR), CIRCLE, [String(comer), '207'])
  const reads = (id: number) =>
    JSON.stringify([
      groups.members(String(id), CIRCLE),
      messagesOf(String(id), `GROUP${CIRCLE}`).map(message => messageFor(message, String(id))),
    ])
  const isNamed = (id: number, reader: number) => reads(reader).includes(memberById(id)!.nickname)
  const count = (id: number) => groups.profile(String(id), CIRCLE).memberCount
  expect([isNamed(comer, blocked), isNamed(207, blocked), count(blocked)]).toEqual([false, true, 7])
  expect([isNamed(blocked, comer), isNamed(comer, third), isNamed(comer, COUNSELLOR), count(third)]).toEqual([
    true,
    true,
    true,
    8,
  ])
})

test('whoever writes into a word chain leaves what they don’t read in it', async () => {
  const cardFor = (id: number) => {
    const card = messagesOf(String(id), `GROUP${CIRCLE}`).find(({ content }) => isChain(content))!
    const message = messageFor(card, String(id))
    return { message, chain: JSON.parse((message.payload as { extension: string }).extension) as SolitaireChain }
  }
  const join = (id: number) => {
    const { message, chain } = cardFor(id)
    const extension = JSON.stringify({ ...chain, join: [...chain.join, { member_id: id, content: '到' }] })
    modify(String(id), { ...message, payload: { ...message.payload, extension } } as ImMessage)
  }
  const joined = (id: number) => cardFor(id).chain.join.map(({ member_id }) => member_id)
  join(CLIENT)
  await ask(CLIENT, block, { to_member_id: NEIGHBOUR })
  join(NEIGHBOUR)
  expect([joined(NEIGHBOUR), joined(CLIENT), joined(202).sort()]).toEqual([
    [COUNSELLOR, NEIGHBOUR],
    [COUNSELLOR, CLIENT],
    [CLIENT, COUNSELLOR, NEIGHBOUR],
  ])
})

test.for([
  ['an article', articleInfo, { id: 2 }],
  ['a case', caseInfo, { case_id: 102, type: CaseUse.viewing }],
  ['a course', courseDetail, { project_id: Sample.plain }],
  ['a service', onlineService, { id: '1005' }],
  ['a package', packageInfo, { id: 2002, zone: 0 }],
  ['a class', offlineCourseDetail, { id: 302, order_id: 0, type: 0 }],
  ['a live class', liveClassDetail, { id: 1 }],
] as const)('%s of somebody whom one has blocked isn’t said to be gone', async ([, page, fields]) => {
  const told = async () => reasonOf(await ask(CLIENT, page as Endpoint<object, object>, fields))
  await ask(CLIENT, block, { to_member_id: ANCHOR })
  expect(await told()).toBe(BLOCKED_BY_YOURSELF)
  await ask(CLIENT, unblock, { to_member_id: ANCHOR })
  await ask(ANCHOR, block, { to_member_id: CLIENT })
  expect(await told()).toMatch(/下架/)
})

test('whoever has forwarded an article keeps their copy past a block, which no longer names its first author', async () => {
  const copy = articleById(31)!
  const first = async () => (await ask(copy.authorId, articleInfo, { id: copy.id })).response_data?.forward_info?.nickname
  expect(await first()).toBe(memberById(copy.source!.authorId)!.nickname)
  await ask(copy.source!.authorId, block, { to_member_id: copy.authorId })
  expect(await first()).toBe('匿名用户')
})

test('past a block nobody sees when the other is there', async () => {
  accountOf(String(ANCHOR)).lines.add({ send() {}, close() {} })
  const online = async () => (await ask(CLIENT, pairSettings, { to_account: String(ANCHOR) })).data?.online
  expect(await online()).toBe(1)
  await ask(ANCHOR, block, { to_member_id: CLIENT })
  expect(await online()).toBe(2)
})

test('past a block a profile only tells whose it is', async () => {
  const told = async () => Object.keys((await ask(CLIENT, counsellorProfile, { member_id: ON_AIR })).data ?? {})
  expect(await told()).toEqual(expect.arrayContaining(['nickname', 'sign', 'is_live', 'fensi']))
  await ask(ON_AIR, block, { to_member_id: CLIENT })
  expect(await told()).toEqual(['member_id', 'nickname', 'head_img', 'pattern', 'isme', 'is_follow'])
})

test('past a block nobody who earns by the other can call them', async () => {
  const told = async () =>
    JSON.stringify([await ask(COUNSELLOR, invitees, { limit: 100 } as never), await ask(CLIENT, myReferrer, undefined)])
  const phones = [COUNSELLOR, CLIENT].map(id => memberById(id)!.mobile)
  for (const phone of phones) expect(await told()).toContain(phone)
  await ask(CLIENT, block, { to_member_id: COUNSELLOR })
  for (const phone of phones) expect(await told()).not.toContain(phone)
})

test('a block takes nobody’s money: what was paid for can be called off, and both hear of it', async () => {
  habitsOf(COUNSELLOR).acceptsByHand = true
  const order = placeConsultation({ clientId: CLIENT, serviceId: 1001 })
  settle(paymentOf(order), PayType.coins)
  await ask(COUNSELLOR, block, { to_member_id: CLIENT })
  inboxOf(COUNSELLOR).notices = []
  await ask(CLIENT, cancelOrder, { order_id: order.id })
  expect([paymentOf(order).status, memberById(CLIENT)!.coins]).toEqual(['refunded', 1_000_000])
  expect(inboxOf(COUNSELLOR).notices).toMatchObject([{ text: expect.stringContaining('已取消并退款') }])
})

test('a block ends following both ways, and lifting it brings nothing back', async () => {
  setFollowing(ANCHOR, CLIENT, true)
  await ask(CLIENT, block, { to_member_id: ANCHOR })
  await ask(CLIENT, unblock, { to_member_id: ANCHOR })
  expect([isFollowing(CLIENT, ANCHOR), isFollowing(ANCHOR, CLIENT)]).toEqual([false, false])
})
