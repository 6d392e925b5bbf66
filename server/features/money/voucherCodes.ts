/** Vouchers that are claimed with printed codes, which members' own shops may hand out. */
import { html } from 'hono/html'
import * as api from '@/features/money/vouchers/api'
import { same } from '@/platform/basics'
import { answer, app, forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { qrPicture } from '@server/samples/inline'
import { toolHead } from '@server/toolHead'
import { Def, grantCoupon } from '@server/world/money/coupons'
import { state } from '@server/world/state'
import { ofShop } from '@server/world/stores/shops'

interface Code {
  text: string
  claimedBy?: number
  /** The owner of the shop to which it is tied. */
  shopId?: number
}

const batches = state(() => [
  {
    id: 1,
    definition: { ...Def.voucher, id: 43, title: '线下心理沙龙代金券', value: 50, days: 90 },
    rules: [
      '1. 每个兑换码只能领取一次，领取后代金券存入“券包”。',
      '2. 代金券自领取之日起90天内有效，报名线下课程时直接抵扣50元。',
      '3. 代金券不可兑换现金，不与其他优惠同时使用。',
    ].join('\n'),
    codes: Array.from({ length: 50 }, (_, index): Code => ({ text: `QN${String(index + 1).padStart(4, '0')}` })),
  },
])

/** The batch with this id, or all for 0. */
const batchesOf = (id: string) => batches().filter(batch => !Number(id) || same(batch.id, id))
/** Whether a code is the typed one, which may have small letters, or spaces around it. */
const isCode =
  (typed: string) =>
  ({ text }: Code) =>
    text === typed.trim().toUpperCase()
const NO_CODE = refuse('兑换码不存在，请核对后重新输入')

answer(api.voucherBatch, ({ id }) => {
  const [batch] = batchesOf(id)
  if (!batch) return refuse('该批次代金券不存在')
  const codes = batchesOf(id).flatMap(one => one.codes)
  return { data: { over: codes.filter(({ claimedBy }) => claimedBy).length, num: codes.length, rules: batch.rules } }
})

forMembers(api.claimByCode, ({ id, bianhao }, member) => {
  const batch = batchesOf(id).find(({ codes }) => codes.some(isCode(bianhao)))
  const code = batch?.codes.find(isCode(bianhao))
  if (!batch || !code) return NO_CODE
  if (code.claimedBy) return refuse(code.claimedBy === member.id ? '您已领取过，请到券包查看' : '该兑换码已被领取')
  code.claimedBy = member.id
  grantCoupon(member, batch.definition, true)
})

forMembers(
  api.bindCodes,
  ofShop((fields, { ownerId }) => {
    const { codes } = batches().find(batch => batch.codes.some(isCode(fields.snum))) ?? { codes: [] }
    const from = codes.findIndex(isCode(fields.snum))
    const to = fields.enum.trim() ? codes.findIndex(isCode(fields.enum)) : from
    if (from < 0 || to < 0) return NO_CODE
    if (to < from) return refuse('结束兑换码不能小于开始兑换码')
    const range = codes.slice(from, to + 1)
    const taken = range.find(({ claimedBy, shopId }) => claimedBy || (shopId && shopId !== ownerId))
    if (taken) return refuse(`兑换码${taken.text}${taken.claimedBy ? '已被领取' : '已绑定其他商城'}`)
    for (const code of range) code.shopId = ownerId
  }),
)

/** What would be printed: a code for the phone's camera, and those to type. */
app.get('/local/vouchers', context => {
  const { origin } = new URL(context.req.url)
  const sections = batches().map(({ id, definition, codes }) => {
    const rows = codes.map(
      ({ text, claimedBy, shopId }) =>
        html`<li>${text}${claimedBy ? ' (claimed)' : ''}${shopId ? ` (tied to the shop of member ${shopId})` : ''}</li>`,
    )
    return html`<h1>${definition.title}</h1>
      <img src="${qrPicture(`${origin}/index.html#/pages/Scan/claim?id=${id}`)}" alt="Opens the claim page" width="280" />
      <ul>
        ${rows}
      </ul>`
  })
  return context.html(
    html`<!doctype html>
      ${toolHead('Voucher codes')}
      <style>
        body {
          margin: 32px;
          font: 14px/1.7 system-ui;
        }
        ul {
          columns: 160px;
        }
      </style>
      ${sections}`,
  )
})

examples({
  '/pages/Scan/Scan': { query: { msg: '扫码', fil: '0,1,2' }, visitors: true },
  '/pages/Scan/claim': { query: { id: 1 }, visitors: true },
  '/pages/scan-results/scan-results': { query: { msg: '今天也要照顾好自己' }, visitors: true },
  '/website/BrainWave/BrainWave': { visitors: true },
})
