import { formatPrice } from '@/core/money'
import * as api from '@/features/orders/invoices/api'
import { isEmail } from '@/features/orders/invoices/email'
import { EvaluationKind, type OrderType } from '@/features/orders/records/codes'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { Refund, Status } from '@server/world/counselling/consultations'
import { type Listed, listedFor, listedSeed, momentText } from '@server/world/orders/rows'
import { Seeded } from '@server/world/orders/seeds'
import { daysAgo, state } from '@server/world/state'

const MINIMUM_FEN = 5000
const INVOICE_TYPES: Partial<Record<OrderType, number>> = EvaluationKind

interface Invoice extends Pick<api.InvoiceRecord, 'model' | 'title' | 'number' | 'email'> {
  member: number
  status: number
  /** Unix seconds. */
  at: number
  /** Its orders as they stood when it was asked for: a later renewal changes no invoice. */
  covered: Listed[]
}

/** The newest first. */
const invoices = state((): Invoice[] => {
  const header = { member: 1, model: api.InvoiceTitleType.personal, title: '林晓', number: '0', email: 'linxiao@example.com' }
  return [
    { ...header, status: api.InvoiceStatus.refused, at: daysAgo(4), covered: [listedSeed(Seeded.finished)] },
    { ...header, status: api.InvoiceStatus.issued, at: daysAgo(30), covered: [listedSeed(Seeded.usedUpBundle)] },
  ]
})

const orderRow = ({ row }: Listed): api.InvoiceableOrder => ({
  id: row.id,
  title: row.title,
  created_time: row.pay_time,
  nickname: row.nickname,
  total_price: Number(row.total_price),
})
const sumOf = (covered: Listed[]) => covered.reduce((sum, { row }) => sum + Number(row.total_price), 0)

/** Paid for good, and on no invoice but a refused one. */
function invoiceable(member: Member, type: string) {
  const taken = invoices().flatMap(({ status, covered }) => (status === api.InvoiceStatus.refused ? [] : covered))
  return listedFor(member, 'buyer').filter(
    ({ kind, row }) =>
      same(INVOICE_TYPES[kind], type) &&
      (row.order_status === Status.paid || row.order_status === Status.finished) &&
      row.refund !== Refund.underReview &&
      !taken.some(other => other.row.sn === row.sn),
  )
}

function recordOf({ member, at, covered, ...header }: Invoice): api.InvoiceRecord {
  return { ...header, created_time: momentText(at), price: sumOf(covered), order_list: covered.map(orderRow) }
}

answer(api.invoiceMinimum, () => ({ response_data: MINIMUM_FEN / 100 }))

forMembers(api.invoiceableOrders, ({ type, ...paging }, member) => ({
  response_data: { list: paged(invoiceable(member, type), paging).data.map(orderRow) },
}))

forMembers(api.requestInvoice, ({ type, model, title, number, price, email, order_ids }, member) => {
  const ids = order_ids.split(',')
  const covered = invoiceable(member, type).filter(({ row }) => ids.includes(String(row.id)))
  const isCompany = model === api.InvoiceTitleType.company
  if (!isCompany && model !== api.InvoiceTitleType.personal) return refuse('请选择抬头类型')
  if (!title.trim()) return refuse(isCompany ? '请填写发票抬头' : '请填写真实姓名')
  if (isCompany && !/^[\dA-Z]{15,20}$/i.test(number)) return refuse('请填写正确的纳税人识别号')
  if (!isEmail(email)) return refuse('邮箱格式不正确')
  if (covered.length !== ids.length) return refuse('所选订单不可开票或已开票')
  if (!same(price, sumOf(covered))) return refuse('开票金额与订单不符')
  if (sumOf(covered) < MINIMUM_FEN) return refuse(`发票金额${formatPrice(MINIMUM_FEN, 1)}元起`)
  const header = { model, title, email, number: isCompany ? number : '0' }
  invoices().unshift({ ...header, member: member.id, status: api.InvoiceStatus.waiting, at: daysAgo(0), covered })
  return { msg: '申请已提交' }
})

forMembers(api.invoiceHistory, (paging, member) => {
  const own = invoices().filter(invoice => invoice.member === member.id)
  return { response_data: { list: paged(own, paging).data.map(recordOf) } }
})

examples({
  '/pages/min/invoice/information': { query: { id: Seeded.anHour, integer: 30_000, type: EvaluationKind.counselling } },
  '/pages/min/invoice/description': {
    get query() {
      return { list: recordOf(invoices().at(-1)!) }
    },
  },
})
