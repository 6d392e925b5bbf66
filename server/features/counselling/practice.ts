import * as api from '@/features/counselling/practice/api'
import { DepositKind } from '@/features/money/deposits/api'
import { settings } from '@/platform/settings'
import { forMembers, refuse, type Sent } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { counsellorById, Mode, servicesOf } from '@server/world/counselling/counsellors'
import { habitsOf, openSettingsOf } from '@server/world/counselling/openSettings'
import { due, guarantors } from '@server/world/money/deposits'
import { nobody, seedOrders } from '@server/world/orders/orders'

forMembers(api.openSettings, (_, { id, verify_types }) => {
  if (!verify_types.length) return refuse('尚未认证')
  const data = openSettingsOf(id)
  return { data, txt: data.is_open_now === 1 ? '' : '您还没有开启即时咨询，开启后来访者可以随时找到您。' }
})

const NOTHING_AT_ONCE =
  '即刻倾听已开启，但您还没有可以马上开始的咨询，来访者在“即时倾诉”里看不到您。请发布一项时长为35分钟的咨询。'

type Change = (fields: Sent<api.ConsultOpenSettings>, member: Member) => ReturnType<typeof refuse> | { txt: string } | void
const forCounsellors = (to: typeof api.setListening, change: Change) =>
  forMembers(to, (fields, member) => (counsellorById(member.id) ? change(fields, member) : refuse('尚未认证')))

const timeOf = (sent: string) => (/^\d\d:\d\d:\d\d$/.test(sent) ? sent : '')

forCounsellors(api.setListening, ({ is_open_now, open_time1, open_time2, open_week }, member) => {
  const listening = is_open_now === '1'
  const [from, until] = [timeOf(open_time1), timeOf(open_time2)]
  if (listening && due(member, DepositKind.online) > 0) return refuse('请先交纳咨询保证金')
  if (from && from >= until) return refuse('结束时间需晚于开始时间')
  member.is_open_now = Number(listening)
  Object.assign(habitsOf(member.id), { from, until, weekdays: open_week })
  if (listening && !servicesOf(member.id).some(({ mode }) => mode === Mode.atOnce)) return { txt: NOTHING_AT_ONCE }
})
forCounsellors(api.setAutoAccept, ({ isauto }, { id }) => void (habitsOf(id).acceptsByHand = isauto !== '1'))
forCounsellors(api.setVouchers, ({ iscoupons }, { id }) => void (counsellorById(id)!.givesCoupons = iscoupons === '1'))

forMembers(api.memberField, ({ field }, { id }) =>
  field === 'is_slow' ? { response_data: Number(guarantors().has(id)) } : refuse('参数错误'),
)

// The order of pages/min/man/kk/kk, a payment screen that names no goods.
seedOrders(() => [
  {
    kind: { paid() {}, concerns: nobody },
    sn: settings.fixedOrderNumber,
    member: 1,
    title: '支付',
    fen: 1,
    detail: undefined,
    status: 'unpaid',
    days: 1,
  },
])

const as = '13800000002'
examples({
  '/pages/min/q-k/q-k': { as },
  '/pages/min/q-k/q-k-2': { query: { info: { open_time1: '09:00:00', open_time2: '21:00:00', open_week: '1,3,5' } }, as },
  '/pages/min/man/man': { as: '13800000003' },
})
