/** What an operator does to lives by hand. */
import * as api from '@/features/live/operations/api'
import { same } from '@/platform/basics'
import { forMembers, refuse, type Result } from '@server/frame'
import { examples } from '@server/routeList'
import { type Member, memberById } from '@server/world/account/members'
import { setAccess } from '@server/world/live/admission'
import { scheduledLive } from '@server/world/live/appointments'
import { liveProducts, roomByNumber, roomOfLive, roomOfRecord, rooms } from '@server/world/live/lives'
import { NO_ROOM } from '@server/world/live/talk'
import { issue, vouchers } from '@server/world/live/vouchers'
import { Def } from '@server/world/money/coupons'
import { nextId } from '@server/world/state'

examples({ '/pages/sym/sym': { as: '13800000003' } })

const OPERATOR = 3
const STOCK = 20
const COUPONS = [Def.goodNight, Def.counselling, Def.course, Def.voucher]

const asOperator = <Payload>(member: Member, run: () => Result<Payload>) =>
  member.id === OPERATOR ? run() : refuse('只有运营人员可以进行此操作')

forMembers(api.liveCouponConditions, (_, member) =>
  asOperator(member, () => ({
    room: rooms().map(({ number, anchorId }) => ({ text: `${memberById(anchorId)!.nickname}的直播间`, value: number })),
    coupons: COUPONS.map(({ id, title, value }) => ({ text: `${value}元${title}`, value: id })),
  })),
)

forMembers(api.makeLiveFree, ({ id, type }, member) =>
  asOperator(member, () => {
    if (type !== '1' && type !== '2') return refuse('平台只能填写1或2')
    const live = type === '1' ? liveProducts().find(product => same(product.id, id)) : scheduledLive(id)?.appointment
    if (!live) return refuse('直播不存在')
    live.price = 0
    const own = type === '2' && (roomOfLive(id) ?? roomOfRecord('show' in live && live.show?.id))
    if (own) setAccess(own, { ...own.access, coins: 0 })
    return { msg: '已设为免费' }
  }),
)

forMembers(api.giveRoomCoupon, ({ group_id, coupons_id }, member) =>
  asOperator(member, () => {
    const room = roomByNumber(group_id)
    if (!room) return NO_ROOM
    const definition = COUPONS.find(({ id }) => same(id, coupons_id))
    if (!definition) return refuse('代金券不存在')
    const voucher = {
      id: nextId(),
      roomNumber: room.number,
      definition,
      fen: 0,
      stock: STOCK,
      claimedBy: new Set<number>(),
      opensShow: true,
    }
    vouchers().push(voucher)
    if (!room.show) return { msg: '发放成功，开播后即可领取' }
    issue(voucher, room)
    return { msg: '发放成功' }
  }),
)
