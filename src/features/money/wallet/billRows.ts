/** Which labelled rows a bill shows, by its kind. */
import type { Numeric } from '@/core/endpoints'
import { formatPrice } from '@/core/money'
import type { BillDescription, BillRecord } from './api'

type Value = Numeric | null | undefined
type Field = keyof BillDescription

interface Row {
  label: string
  value(bill: BillRecord, about: BillDescription): Value
  /** Shown only when this is set. The text "0" counts as set. */
  when?(bill: BillRecord, about: BillDescription): unknown
  /** Only for a bill that was opened from the wallet. */
  walletOnly?: boolean
  /** A value is cut after one line, or wraps. */
  cut?: boolean
}

const row = (label: string, value: Row['value'], more?: Partial<Row>): Row => ({ label, value, ...more })
const text = (label: string, field: Field, more?: Partial<Row>) => row(label, (_, about) => about[field], more)
const ifSet = (shown: Row, when = shown.value): Row => ({ ...shown, when })
const time = (label: string) => row(label, bill => bill.created_time)
const amount = (label: string, unit = '元') => row(label, bill => formatPrice(bill.amount) + unit)
const price = (label: string, field: Field, unit: string, more?: Partial<Row>) =>
  row(label, (_, about) => formatPrice(about[field]) + unit, more)
const discount = (label: string, field: Field) => ifSet(price(label, field, '元'), (_, about) => about[field])
const store = (label: string) => ifSet(row(label, (bill, about) => about.store_name || bill.store_name))
const bought = (label: string, field: Field, more?: Partial<Row>) => row(label, (bill, about) => about[field] || bill.title, more)
const named = (label: string, field: 'pay_type' | 'type' | 'model', names: Record<string, string>) =>
  row(label, bill => names[Number(bill[field])])

const CHANNELS = { 1: '微信', 2: '支付宝', 3: '收益支付', 4: 'Quarni币' }

const sn = row('订单号', (bill, about) => about.order_sn || bill.sn)
const title = row('收支类型', bill => bill.title)
const orderStore = store('下单门店')
const storeName = store('门店名称')
const buyer = text('下单用户', 'member_name', { walletOnly: true, cut: true })
const counsellor = row('咨询师', (bill, about) => about.to_member_name || bill.nickname || about.member_name)
const teacher = row('老师', (bill, about) => about.to_member_name || bill.nickname)
const consultation = bought('购买咨询', 'subscribe_title')
const course = bought('购买课程', 'project_title', { cut: true })
const bundle = text('购买套餐', 'package_title')
const method = row('咨询方式', (bill, about) => about.advisory_type || bill.advisory_type)
const paidWith = named('支付方式', 'pay_type', CHANNELS)
const payment = [time('支付时间'), paidWith]
const expiry = text('到期时间', 'end_time')
const length = ifSet(
  row('订单时长', (_, about) => `${Number(about.ready_second) / 60}分钟`),
  (_, about) => about.ready_second,
)
const total = row('订单金额', bill => `${formatPrice(bill.total_price)}币`)
const paid = amount('支付金额')
const purchase = [
  total,
  ifSet(price('红包金额', 'bargain_price', '元'), (_, about) => Number(about.bargain_price)),
  paid,
  title,
  discount('会员折扣', 'vip_price'),
  discount('首单优惠', 'firstorder'),
]
const coursePrice = price('课程价格', 'project_price', '元', { walletOnly: true })
const consultationPrice = price('咨询价格', 'subscribe_price', '币', { walletOnly: true })
const bundlePrice = price('套餐价格', 'package_price', '币', { walletOnly: true })
const earning = [time('收益时间'), amount('收益金额'), title]
const affiliationFee = amount('挂靠费用')
const arrival = time('到账时间')
const payee = text('发放对象', 'to_member_name')
const remarks = text('备注', 'remarks')
const tax = ifSet(
  row('税费', (_, about) => `${about.tax}元 / ${about.tax_rate}`),
  (_, about) => Number(about.tax),
)
const arriving = ifSet(
  row('实际到账', (_, about) => `${about.amountnew}元`),
  (_, about) => about.amountnew,
)

const refunded = ifSet(
  row('退款金额', bill => `${formatPrice(bill.total_price)}币`),
  bill => bill.total_price,
)
const refund = [
  ifSet(text('订单号', 'order_sn')),
  refunded,
  ifSet(
    row('违约金额', bill => `${formatPrice(bill.violation_money)}元`),
    bill => bill.violation_money,
  ),
  ifSet(text('申请退款时间', 'refund_time')),
  ifSet(text('退款审核时间', 'refund_time_c')),
  ifSet(text('类型', 'viptypetitle')),
  ifSet(text('支付时间', 'pay_time')),
  ifSet(expiry),
  ifSet(
    row('订单金额', (_, about) => `${about.price}币`),
    (_, about) => about.price,
  ),
  ifSet(paidWith, (_, about) => about.pay_type),
]

/** What a bill shows, by its `do_type`. */
const kinds: Record<number, Row[]> = {
  // Bought: a consultation, a course, a live, goods, a package, a membership.
  1: [sn, orderStore, counsellor, consultation, method, ...payment, length, ...purchase],
  2: [sn, teacher, course, ...payment, ...purchase],
  3: [sn, bought('购买直播', 'live_title'), ...payment, total, title],
  12: [sn, text('购买商品', 'margin_title'), ...payment, paid, title],
  15: [sn, orderStore, counsellor, bundle, ...payment, length, ...purchase],
  25: [
    sn,
    text('会员类型', 'viptypetitle'),
    time('支付时间'),
    expiry,
    row('会员原价', (_, about) => `${about.scribe_price ?? ''}元`),
    paidWith,
    paid,
    title,
  ],
  54: [title, time('支付时间'), row('支付金额', bill => `${formatPrice(bill.total_price)}元`)],

  // Earned: by oneself, through somebody else, by a store; in a live room; as the quarter's bonus.
  4: [sn, buyer, consultation, length, consultationPrice, ...earning],
  5: [sn, buyer, course, coursePrice, ...earning],
  16: [sn, buyer, bundle, length, bundlePrice, ...earning],
  6: [sn, buyer, counsellor, consultation, ...earning],
  7: [sn, buyer, teacher, course, ...earning],
  17: [sn, buyer, counsellor, bundle, ...earning],
  13: [sn, storeName, buyer, teacher, consultation, consultationPrice, ...earning],
  18: [sn, storeName, buyer, teacher, bundle, bundlePrice, ...earning],
  53: [
    text('订单号', 'order_sn'),
    text('直播房间', 'roomnumber'),
    time('收益时间'),
    price('收益金额', 'money', '元'),
    text('收支类型', 'rex'),
  ],
  29: [text('季度', 'monthtime'), text('标题', 'jdjiangjin'), price('奖金', 'bargain_price', '元')],

  // The purses: money received, a recharge, a withdrawal, an adjustment.
  9: [sn, arrival, amount('到账金额'), named('到账方式', 'pay_type', CHANNELS), title],
  10: [
    sn,
    time('充值时间'),
    named('充值方式', 'pay_type', { ...CHANNELS, 7: '银行卡' }),
    amount('到账Quarni币', 'Quarni币'),
    title,
  ],
  11: [sn, time('提现时间'), text('提现方式', 'pay_type'), amount('提现金额'), tax, arriving, title],
  14: [
    time('操作时间'),
    named('操作方式', 'type', { 1: '减少', 2: '增加' }),
    named('操作类型', 'model', { 1: 'Quarni币', 2: '收益' }),
    amount('操作金额', ''),
    title,
    text('备注', 'description'),
  ],

  // Between a store and its counsellors: affiliation fees, payouts, commissions.
  19: [sn, storeName, ...payment, affiliationFee],
  20: [sn, counsellor, affiliationFee, arrival],
  24: [sn, storeName, affiliationFee, arrival],
  21: [sn, time('发放时间'), payee, amount('发放金额'), remarks],
  22: [sn, storeName, arrival, amount('提成金额'), remarks],
  23: [sn, arrival, payee, amount('驳回金额'), remarks],

  // Refunds and cancellations.
  26: refund.filter(one => one !== refunded),
  27: refund,
  28: refund,
}

export interface BillLine {
  label: string
  value: string
  cut?: boolean
}

export function billRows(bill: BillRecord, fromWallet: boolean): BillLine[] {
  const about = bill.description || {}
  return (kinds[Number(bill.do_type)] ?? [])
    .filter(({ when, walletOnly }) => (fromWallet || !walletOnly) && (!when || when(bill, about)))
    .map(({ label, value, cut }) => ({ label, value: String(value(bill, about) ?? ''), cut }))
}
