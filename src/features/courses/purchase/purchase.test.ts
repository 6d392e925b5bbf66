/*
 * Plays purchases on the course and invitation pages, and asks some order endpoints directly, then
 * checks coins, ownership, orders and routes in the server's world. A typical test opens a course,
 * taps through the order popup and pays in coins; some change the world between two steps, to play
 * another member or the passing of time. Coins and prices are in fen, so a balance is written as
 * the opening one less the price. The tests expect the same opening balances, so none may build on
 * what an earlier one left.
 */
import { block } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { inboxOf } from '@server/world/chat/notices'
import { courseGroups } from '@server/world/courses/courseOrders'
import { courseById, Sample } from '@server/world/courses/courses'
import { countInvitee, grantCourse, owns, studyOf } from '@server/world/courses/studies'
import { couponOf, Def, grantCoupon } from '@server/world/money/coupons'
import { orders, refund, settle } from '@server/world/orders/orders'
import { giftStocks } from '@server/world/promotion/gifts'
import { ANCHOR, type App, CLIENT, COUNSELLOR, NEWCOMER, type Start, startApp } from '@test/app'
import { ask } from '@test/asking'
import { payInCoins } from '@test/booking'
import { expect, test, vi } from 'vitest'
import { PayType } from '@/features/money/payment/payTypes'
import { social } from '@/platform/social'
import { storage } from '@/platform/storage'
import { birthdayOrder, giftOrder, groupOrder, ownOrder, startGroup } from './api'

const ORDERS = '/pages/min/order/index'
const GIFTS = '/pages/min/poster/courseGifts/courseGifts'
const GROUPS = '/pages/min/poster/DiscountZone/it-hd'
const RIGHTS = '/pages/min/Practical/index'
const COURSE = '/pages/course/courseDetail/index'

/**
 * `o` is spread last, so that a test can replace the client, even by `as: undefined` for a
 * visitor.
 */
async function open(open_id: number, query = {}, o: Start = {}) {
  const app = await startApp(COURSE, { open_id, ...query }, { as: CLIENT, ...o })
  return app
}

/**
 * The popup's two steps, in the order a buyer takes them. Tests of purchases without the popup go
 * straight to the payment.
 */
async function confirm(app: App) {
  await app.tap('已阅')
  await app.tap('立即下单')
}

/**
 * The fields of the latest matching request, or undefined if there was none. Part of a path is
 * enough, as with `BirthdayOrder` below.
 */
const sent = (app: App, path: string) => app.requests(path).at(-1)?.fields

test('a bought course is owned, its teacher is paid, and the order keeps the way it came', async () => {
  const app = await open(Sample.grouped, { from_member_id: 3, small_shop_id: 2, article_details_id: 4, tuiguang: 2 })
  await app.tap('立即购买')
  await confirm(app)
  // Fields are compared as texts, and the query's `article_details_id` arrives as `article_id`.
  expect(sent(app, '/Project/create_order')).toMatchObject({
    project_id: '1',
    from_id: '3',
    article_id: '4',
    tuiguang: '2',
    tj_phone: '',
  })
  expect([...orders().values()].at(-1)?.detail).toMatchObject({ sharer: 3, shopId: 2 })

  await payInCoins(app)
  // The buyer pays 9900, of which the teacher gets 6930, or 70 per cent.
  expect([memberById(1)!.coins, memberById(2)!.amount]).toEqual([50_000 - 9900, 268_000 + 6930])
  expect(app.text()).toContain('你已获得该课程分销权')
  expect(app.text()).not.toContain('立即购买')
  await app.tap('3、第三周：表达情绪')
  expect(app.all('video')[0]?.getAttribute('src')).toBe('/sample/video/103.webm')
  // The lesson has to be checked before this wait, since the page then gives way to the orders.
  // They replace it, hence the single route.
  await app.wait(1600)
  expect([app.routes(), app.query()]).toEqual([[ORDERS], { order_info: '9' }])
})

test.for([
  ['a gold member', COUNSELLOR, Sample.plain, {}, '179.10'],
  ['the discount zone', CLIENT, Sample.discounted, { zone: 1 }, '55.20'],
  ['the same course from the catalogue', CLIENT, Sample.discounted, {}, '55.20'],
] as const)('for %s the popup and the order agree', async ([, as, id, query, price]) => {
  const app = await open(id, query, { as })
  await app.tap('立即购买')
  expect(app.text()).toContain(`共计:¥${price}`)
  await confirm(app)
  // The popup shows yuan and the order holds fen: 179.10 becomes 17910. Rounding removes what the
  // floating-point product may leave over.
  expect([...orders().values()].at(-1)?.fen).toBe(Math.round(Number(price) * 100))
})

// Nothing pays here: with a price of 0, placing the order is enough for member 4 to own the
// course.
test('a free course is had at once, without a PIN', async () => {
  const app = await open(Sample.plain, {}, { as: NEWCOMER, world: () => void (courseById(Sample.plain)!.price = 0) })
  await app.tap('立即购买')
  await confirm(app)
  expect([app.toast(), owns(4, Sample.plain)]).toEqual(['下单成功', true])
})

test('a coupon is spent by the payment, not by the order, and comes back with a refund; one left over from another page is not used', async () => {
  const app = await open(Sample.grouped, {}, { stored: { coupon_num: 20, bargain_id: 1 } })
  await app.tap('立即购买')
  // The full price shows that the stored `bargain_id` was ignored.
  expect(app.text()).toContain('共计:¥99.00')
  await app.tap('优惠券')
  await app.tap('成长课程券')
  await app.wait(1000)
  await confirm(app)
  // The order is placed but not yet paid, so member 1 still holds coupon 4.
  expect(couponOf(memberById(1)!, 4)).toBeDefined()
  await payInCoins(app)
  // The coupon takes 3000 off 9900, which leaves 6900.
  expect([memberById(1)!.coins, couponOf(memberById(1)!, 4)]).toEqual([50_000 - 6900, undefined])
  expect(storage.get('bargain_id')).toBe(0)
  refund([...orders().values()].at(-1)!)
  // The refund undoes all three: the coins return, the course goes and the coupon can be used
  // again.
  expect([memberById(1)!.coins, owns(1, Sample.grouped), !!couponOf(memberById(1)!, 4)]).toEqual([50_000, false, true])
})

test('copies are kept for giving, and a purchase that earned a coupon stays on the page', async () => {
  const app = await open(Sample.grouped)
  await app.tap('赠送好友')
  await app.tap('增加数量')
  await app.tap('增加数量')
  await confirm(app)
  // Granted between order and payment, so that the page finds a new coupon once the payment is
  // through.
  grantCoupon(memberById(1)!, Def.goodNight)
  await payInCoins(app)
  // Longer than the 1600 ms after which other purchases have left the page, so that still being on
  // it proves something.
  await app.wait(2000)
  // Two taps on top of the first copy make three. At 9900 each they come to 29,700, and nine
  // tenths of that is 26,730. The buyer doesn't own the course; the copies lie in stock.
  expect([memberById(1)!.coins, owns(1, Sample.grouped), giftStocks()[0]?.copies]).toEqual([50_000 - 26_730, false, 3])
  expect([app.route(), app.text()]).toEqual([COURSE, expect.stringContaining('10元优惠券')])
})

test('a birthday gift goes to the chosen friend, who is then forgotten', async () => {
  const app = await open(Sample.grouped, { tuiguang: 2 }, { stored: { coupon_frendId: 201 } })
  await app.tap('生日赠课')
  await confirm(app)
  expect(sent(app, 'BirthdayOrder')).toMatchObject({ to_member_id: '201', number: '1' })
  // The page was opened with `tuiguang`, but a birthday order leaves it out.
  expect(sent(app, 'BirthdayOrder')).not.toHaveProperty('tuiguang')
  await payInCoins(app)
  await app.wait(1600)
  // 7920 is four fifths of 9900. The stored friend is set back to 0, so that the next gift doesn't
  // go to them unasked.
  expect([memberById(1)!.coins, owns(201, 1), storage.get('coupon_frendId'), app.route()]).toEqual([
    50_000 - 7920,
    true,
    0,
    GIFTS,
  ])
})

test('a practical course welcomes its buyer and leads to the rights', async () => {
  const app = await open(Sample.practical, {}, { as: ANCHOR })
  await app.tap('立即购买')
  await confirm(app)
  await payInCoins(app)
  // Well past the time at which other purchases leave, yet the welcome is still there to be
  // confirmed.
  await app.wait(3000)
  expect(app.text()).toContain('成功加入心理师实操班')
  await app.tap('确定')
  // The rights open on top of the course and don't replace it.
  expect(app.routes()).toEqual([COURSE, RIGHTS])
})

test('the advance is ordered without the popup', async () => {
  const app = await open(Sample.practical)
  await app.tap('课程进阶 ¥398.00')
  await payInCoins(app)
  // This is the path of the payment; the order itself went to `/FloorClass/Upgrades`.
  expect([app.requests('/FloorClass/UpgradesPay').length, studyOf(1, Sample.practical)?.advanced]).toEqual([1, true])
  expect(app.text()).toContain('查看权益')
})

test('a started group gives no course, and pays back when it runs out', async () => {
  const app = await open(Sample.grouped)
  await app.tap('发起拼团')
  expect(app.text()).toContain('共计:¥69.00')
  await confirm(app)
  await payInCoins(app)
  // The 6900 are taken at once, but while the group is open the buyer has no course and the
  // teacher's balance stays at 268,000.
  expect([memberById(1)!.coins, owns(1, 1), memberById(2)!.amount]).toEqual([50_000 - 6900, false, 268_000])
  expect(app.text()).not.toContain('发起拼团')
  await app.wait(1600)
  expect(app.route()).toBe(GROUPS)

  // An end of 1 is long past. Once another page has been opened, the group counts as expired and
  // the 6900 are back.
  courseGroups().at(-1)!.expires = 1
  await app.open('/pages/min/my/myWallet')
  expect([courseGroups().at(-1)?.state, memberById(1)!.coins]).toEqual(['expired', 50_000])
})

test('who fills a group orders without the popup, and all its members have the course', async () => {
  const app = await open(Sample.grouped, {}, { as: ANCHOR })
  await app.tap('1人在拼，立即参与')
  await app.tap('立即参团')
  await payInCoins(app)
  // Member 3 pays 5520 where member 1 pays 6900 for a group: the group price depends on the member
  // too. Filling the group gives the course to 201 as well, who was waiting in it.
  expect([memberById(3)!.coins, owns(3, 1), owns(201, 1)]).toEqual([86_000 - 5520, true, true])
  expect(app.text()).not.toContain('人在拼')
})

test('whom the teacher has blocked since they joined a group is paid back as it fills, and hears so', async () => {
  await open(Sample.grouped)
  const { group_id } = await ask(1, startGroup, { project_id: Sample.grouped })
  async function join(id: number) {
    const { sn } = await ask(id, groupOrder, { project_id: Sample.grouped, group_id: group_id!, from_id: 0 })
    // Settles the order as paid in coins without going through a page.
    settle(orders().get(String(sn))!, PayType.coins)
  }
  await join(1)
  // Has to come between the two joins: member 1 has paid and is in the group, and the block tells
  // only when member 3 fills it.
  block(2, 1)
  await join(3)
  expect([owns(3, Sample.grouped), owns(1, Sample.grouped), memberById(1)!.coins]).toEqual([true, false, 50_000])
  expect(inboxOf(1).notices[0]?.text).toContain('拼团未成功，款项已退回。')
  // Groups with lower ids were there before this test and are left out. Member 1 ends up in an
  // expired group of their own, while the other is full with member 3 alone.
  expect(courseGroups().flatMap(({ id, state, members }) => (id >= Number(group_id) ? { state, members } : []))).toEqual([
    { state: 'full', members: [3] },
    { state: 'expired', members: [1] },
  ])
})

test('whoever was invited to a group joins it by the main button, at its price', async () => {
  const app = await open(Sample.grouped, { open_type: 2, from_member_id: 201, group_id: 1 }, { as: ANCHOR })
  await app.tap('立即参团 ¥55.20')
  expect(sent(app, '/ProjectGroup/create')).toMatchObject({ group_id: '1', from_id: '201' })
  expect(app.all('[data-order]')[0]?.textContent).toContain('55.20')
  await app.back()

  // Someone else fills the group while the app is in the background; coming back makes the page
  // look again. The pattern's `$` makes sure that no group price follows the button's text.
  courseGroups()[0]!.state = 'full'
  await app.hide()
  await app.hide(false)
  expect(app.text()).toMatch(/立即购买$/)
})

test('whose place in a group was taken while they paid keeps their coins, and is offered it no more', async () => {
  const app = await open(Sample.grouped, {}, { as: ANCHOR })
  await app.tap('1人在拼，立即参与')
  await app.tap('立即参团')
  // Falls between order and payment, so it is the payment that has to refuse.
  courseGroups()[0]!.state = 'full'
  await payInCoins(app)
  expect([app.toast(), memberById(3)!.coins]).toEqual(['该拼团已结束', 86_000])
  expect(app.text()).not.toContain('人在拼')
})

test('an owner is offered no group, and joins none', async () => {
  const app = await open(Sample.grouped, {}, { world: () => grantCourse(1, courseById(Sample.grouped)!) })
  expect(app.text()).not.toContain('立即参团')
  // Asked directly, since the page has no button for it: the server has to refuse an owner by
  // itself.
  expect((await groupOrder({ project_id: Sample.grouped, group_id: 1, from_id: 0 })).msg).toBe('已拥有该课程')
})

test('asked directly, the server takes no coupon for a group, and sells an insiders’ course to no outsider', async () => {
  await open(Sample.grouped, {}, { world: () => void (courseById(Sample.plain)!.insidersOnly = true) })
  // Kept in a variable because `groupOrder` doesn't declare `bargain_id`, and TypeScript would
  // reject the extra field in a literal. The price stays 6900, where this coupon would take 3000
  // off.
  const forged = { project_id: Sample.grouped, group_id: 1, from_id: 0, bargain_id: 4 }
  expect((await groupOrder(forged)).price).toBe(6900)
  for (const order of [ownOrder, giftOrder, birthdayOrder]) {
    const fields = { project_id: Sample.plain, number: 1, to_member_id: 201 }
    expect((await order(fields)).msg).toBe('该课程仅限内部成员购买')
  }
})

/** Whoever has signed in is back at the course. */
const BACK = { goback: expect.stringContaining(COURSE) as string, project_id: '1' }
// A visitor with a sharer goes to registration, which keeps the sharer's id; one without goes to
// the login. Both take along the way back.
test.for([
  [{ open_type: 2, from_member_id: 3 }, '/pages/login/register', { from_member_id: '3', ...BACK }],
  [{}, '/pages/login/new_login/login', BACK],
] as const)('a visitor who came with %o and joins a group is offered %s', async ([query, route, expected]) => {
  const app = await open(Sample.grouped, query, { as: undefined })
  await app.tap('立即参团')
  await app.tap('确定')
  await app.wait(500)
  expect([app.route(), app.query()]).toEqual([route, expected])
})

test('a course is claimed once enough friends have registered, whom the member invites in their own name', async () => {
  const share = vi.spyOn(social, 'share')
  const link = { open_id: Sample.invited, from_member_id: 2 }
  const app = await startApp('/pages/course/courseDetail/yxpd', link, { as: CLIENT })
  await app.tap('邀请好友')
  await app.tap('微信好友')
  expect(share.mock.lastCall![0].link).toMatch(/register\?from_member_id=1&/)
  // A friend registers without the page knowing. Hiding the app and showing it again makes it load
  // the progress, and only then can the course be claimed.
  countInvitee(String(Sample.invited), '1', 205)
  await app.hide()
  await app.hide(false)
  await app.tap('立即免费领取')
  expect([app.toast(), owns(1, Sample.invited), app.text()]).toEqual(['领取成功', true, expect.stringContaining('已领取')])
})

test('or it is bought from the invitation page, which credits whoever shared the course', async () => {
  const MINE = '/pages/min/Organizer/order_m/order_m2'
  const app = await open(Sample.invited, { from_member_id: 3 })
  await app.tap('0元学课')
  await app.tap('立即购买')
  expect(sent(app, '/Project/create_order')).toMatchObject({ from_id: '3', is_project_invite: '1' })
  await payInCoins(app)
  // As long as the invitation page waits before it gives way to the member's own courses.
  await app.wait(800)
  expect([owns(1, Sample.invited), app.route(), app.text()]).toEqual([
    true,
    MINE,
    expect.stringMatching(/^我的录播课程读懂青春期/),
  ])
})
