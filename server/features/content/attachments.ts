import {
  type Attachment,
  cardApi,
  IN_USE,
  MOST_ATTACHMENTS,
  postscriptApi,
  tipOrder,
  tipPresets,
} from '@/features/content/attachments/api'
import { PayType } from '@/features/money/payment/payTypes'
import { answer, forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { memberById } from '@server/world/account/members'
import { type Article, articleById } from '@server/world/content/articles'
import { businessCards, postscripts, type Shelf } from '@server/world/content/businessCards'
import { sharesOf, tips } from '@server/world/content/reach'
import { isAmount } from '@server/world/money/amounts'
import { credit } from '@server/world/money/credit'
import { createOrder, type OrderKind, WALLET } from '@server/world/orders/orders'
import { drop, daysAgo, nextId } from '@server/world/state'
import { WITHDRAWN } from './articles'

const counsellor = { as: '13800000002' }
examples({
  '/pages/home/miravelForward/businessCard/businessCardList': counsellor,
  '/pages/home/miravelForward/businessCard/addBusinessCard': { query: { type: 'add' } },
  '/pages/home/miravelForward/attachment/attachmentList': counsellor,
  '/pages/home/miravelForward/attachment/addAttachment': { query: { type: 'add' } },
})

function answerShelf(api: typeof postscriptApi, shelf: Shelf<Attachment>, name: string, ownFields: string[]) {
  const unknown = refuse(`${name}不存在`)
  const incomplete = refuse(`请完善${name}信息`)

  function formIn(sent: Record<string, string>) {
    const complete = ['title', ...ownFields].every(field => sent[field]!.trim())
    return complete ? { title: sent.title!, ...Object.fromEntries(ownFields.map(field => [field, sent[field]])) } : undefined
  }

  function takeOut(memberId: number, id: string) {
    const [own, row] = [shelf.of(memberId), shelf.find(memberId, id)]
    drop(own, one => one === row)
    return row
  }

  forMembers(api.list, (_, { id }) => ({
    list: shelf.of(id).map((row, place) => ({ ...row, status: String(place ? 1 : IN_USE) })),
  }))

  forMembers(api.use, ({ id }, member) => {
    const row = takeOut(member.id, id)
    if (!row) return unknown
    shelf.of(member.id).unshift(row)
  })

  forMembers(api.remove, ({ id }, member) => (takeOut(member.id, id) ? { msg: '删除成功' } : unknown))

  forMembers(api.add, (sent, member) => {
    const form = formIn(sent)
    if (!form) return incomplete
    if (shelf.of(member.id).length >= MOST_ATTACHMENTS) return refuse(`最多添加${MOST_ATTACHMENTS}个${name}`)
    shelf.of(member.id).push({ ...form, id: nextId() })
    return { msg: '添加成功' }
  })

  forMembers(api.edit, (sent, member) => {
    const [row, form] = [shelf.find(member.id, sent.id), formIn(sent)]
    if (!row || !form) return row ? incomplete : unknown
    Object.assign(row, form)
    return { msg: '修改成功' }
  })
}

answerShelf(postscriptApi, postscripts, '个人介绍', ['content'])
answerShelf(cardApi, businessCards, '名片', ['name', 'mobile', 'thumb', 'ewm'])

const PRESETS = { 一点心意: 188, 写得真好: 520, 很受启发: 660, 请喝杯茶: 1880, 感谢陪伴: 5200, 大力支持: 8800 }
answer(tipPresets, () => ({ list: Object.entries(PRESETS).map(([name, value], index) => ({ id: index + 1, name, value })) }))

const tipping: OrderKind<Article> = {
  paid({ detail: article, fen, sn, payType }, tipper) {
    tips().unshift({ article, fromId: tipper.id, fen, at: daysAgo(0) })
    // A tip in coins is also earned in coins: some may be a bonus, which can't be withdrawn.
    const purse = payType === PayType.coins ? 'coins' : 'amount'
    for (const share of sharesOf({ article, fen }))
      credit(memberById(share.memberId)!, share.fen, { title: '文章打赏收益', sn, remarks: article.title }, purse)
  },
  concerns: ({ fen, detail: article }) =>
    sharesOf({ article, fen }).map(({ memberId }) => ({ member: memberId, page: WALLET, did: `打赏了文章《${article.title}》` })),
}

forMembers(tipOrder, ({ article_id, price }, member) => {
  const article = articleById(article_id)
  if (!article) return WITHDRAWN
  if (!isAmount(+price)) return refuse('打赏金额不正确')
  // Else coins that came as a bonus could be withdrawn.
  if (sharesOf({ article, fen: Number(price) }).some(share => share.memberId === member.id)) return refuse('不能打赏自己的文章')
  const { sn, fen } = createOrder(tipping, member, { title: '文章打赏', fen: Number(price), detail: article })
  return { sn, price: fen }
})
