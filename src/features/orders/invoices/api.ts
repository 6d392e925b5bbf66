import { main, type Numeric } from '@/core/endpoints'

export const InvoiceTitleType = { personal: '1', company: '2' } as const
/** closed: one of its orders has been refunded */
export const InvoiceStatus = { waiting: 1, issued: 2, refused: 3, closed: 4 } as const

export interface InvoiceableOrder {
  id: Numeric
  title?: string
  /** When it was paid. */
  created_time?: string
  /** In fen. */
  total_price: Numeric
  /** The seller's. */
  nickname?: string
}

export interface InvoiceRecord {
  status?: Numeric
  created_time?: string
  /** In fen. */
  price?: Numeric
  /** An `InvoiceTitleType`. */
  model?: Numeric
  title?: string
  /** The taxpayer's. */
  number?: Numeric
  email?: string
  order_list?: InvoiceableOrder[]
}

type Page = { page: number; num: number }

/** In CNY. */
export const invoiceMinimum = main<{ type: 80 }, { response_data: Numeric }>('/Invoice/explain')
/** `type`: 1 counselling, 2 packages, 3 courses */
export const invoiceableOrders = main<Page & { type: number }, { response_data: { list: InvoiceableOrder[] } }>(
  '/Invoice/no_order_list',
)
export const requestInvoice = main<Record<'type' | 'model' | 'title' | 'number' | 'price' | 'email' | 'order_ids', Numeric>>(
  '/Invoice/invoice_apply',
  { once: 'untilHeard' },
)
export const invoiceHistory = main<Page, { response_data: { list: InvoiceRecord[] } }>('/Invoice/invoice_history')
