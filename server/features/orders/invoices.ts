import { formatPrice } from '@/core/money'
import * as api from '@/features/orders/invoices/api'
import { isEmail } from '@/features/orders/invoices/email'
import { EvaluationKind, type OrderType } from '@/features/orders/records/codes'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { Refund, Status } from '@server/world/counselling/consultations'
import { type Listed, listedFor, listedSeed, momentText } from '@server/world/orders/rows'
import { Seeded } from '@server/world/orders/seeds'
import { daysAgo, nextId, state } from '@server/world/state'

const MINIMUM_FEN = 5000
const INVOICE_TYPES: Partial<Record<OrderType, number>> = EvaluationKind

interface Invoice extends Pick<api.InvoiceRecord, 'model' | 'title' | 'number' | 'email'> {
  id: number
  member: number
  status: number
  /** Unix seconds. */
  at: number
  /** Its orders as they stood when it was asked for: a later renewal changes no invoice. */
  covered: Listed[]
}

/** The newest first. */
export const invoices = state((): Invoice[] => {
  const header = { member: 1, model: api.InvoiceTitleType.personal, title: '林晓', number: '0', email: 'linxiao@example.com' }
  return [
    { ...header, id: 1, status: api.InvoiceStatus.refused, at: daysAgo(4), covered: [listedSeed(Seeded.finished)] },
    { ...header, id: 2, status: api.InvoiceStatus.issued, at: daysAgo(30), covered: [listedSeed(Seeded.usedUpBundle)] },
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

/** A refund closes it: it would name money that has gone back. */
const statusOf = ({ status, covered }: Invoice) =>
  status !== api.InvoiceStatus.refused && covered.some(({ order }) => order.status === 'refunded')
    ? api.InvoiceStatus.closed
    : status
const isOpen = (invoice: Invoice) =>
  statusOf(invoice) === api.InvoiceStatus.waiting || statusOf(invoice) === api.InvoiceStatus.issued

/** Paid for good, and on no other invoice. */
function invoiceable(member: Member, type: string) {
  const taken = invoices().flatMap(invoice => (isOpen(invoice) ? invoice.covered : []))
  return listedFor(member, 'buyer').filter(
    ({ kind, row }) =>
      same(INVOICE_TYPES[kind], type) &&
      (row.order_status === Status.paid || row.order_status === Status.finished) &&
      row.refund !== Refund.underReview &&
      !taken.some(other => other.row.sn === row.sn),
  )
}

function recordOf(invoice: Invoice): api.InvoiceRecord {
  const { model, title, number, email, at, covered } = invoice
  const header = { model, title, number, email, status: statusOf(invoice), created_time: momentText(at) }
  return { ...header, price: sumOf(covered), order_list: covered.map(orderRow) }
}

reviewed<Invoice>('invoice', {
  title: '开票申请',
  page: '/pages/min/invoice/Invoicehistory',
  waiting: () => invoices().filter(invoice => statusOf(invoice) === api.InvoiceStatus.waiting),
  member: invoice => invoice.member,
  facts: ({ model, title, number, email, covered }) => ({
    抬头: model === api.InvoiceTitleType.company ? `${title} ${number}` : (title ?? ''),
    金额: formatPrice(sumOf(covered)),
    订单: covered.map(({ row }) => `${row.title} ${row.sn}`).join('、'),
    邮箱: email ?? '',
  }),
  pass: invoice => void (invoice.status = api.InvoiceStatus.issued),
  reject: invoice => void (invoice.status = api.InvoiceStatus.refused),
})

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
  invoices().unshift({ ...header, id: nextId(), member: member.id, status: api.InvoiceStatus.waiting, at: daysAgo(0), covered })
  return { msg: '申请已提交' }
})

forMembers(api.invoiceHistory, (paging, member) => {
  const own = invoices().filter(invoice => invoice.member === member.id)
  return { response_data: { list: paged(own, paging).data.map(recordOf) } }
})

examples({
  '/pages/min/invoice/information': { query: { id: Seeded.unused, integer: 30_000, type: EvaluationKind.counselling } },
  '/pages/min/invoice/description': {
    get query() {
      return { list: recordOf(invoices().at(-1)!) }
    },
  },
})
