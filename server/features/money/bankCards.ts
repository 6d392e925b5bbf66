import { isMobile } from '@/core/text'
import * as api from '@/features/money/bankCards/api'
import { banksObj } from '@/features/money/bankCards/banks'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { isSignedBy, OTHER_IDENTITY } from '@server/world/account/identity'
import { isSmsCode } from '@server/world/account/sms'
import { bankCards, cardsOf } from '@server/world/money/wallet'
import { drop, nextId, state } from '@server/world/state'

/** By the first digits of a card's number. */
const issuers: Record<string, string> = {
  6222: '01020000',
  6228: '01030000',
  6216: '01040000',
  6217: '01050000',
  6225: '03080000',
}

/** Cards that wait for their SMS code. */
const applications = state(() => new Map<number, api.BankCardRecord>())

forMembers(api.bankList, (fields, member) => {
  const cards = cardsOf(member)
  return fields.page ? paged(cards, fields) : { data: cards, count: cards.length }
})

forMembers(api.unbindCard, ({ id }, member) => {
  const card = cardsOf(member).find(one => same(one.id, id))
  if (!card) return refuse('银行卡不存在')
  drop(bankCards(), one => one === card)
})

forMembers(api.applyForCard, ({ card_no, card_name, cert_no, mobile_no }, member) => {
  if (!/^\d{15,20}$/.test(card_no)) return refuse('银行卡号不正确')
  if (!member.cardid) return refuse('请先完成实名认证')
  if (!isSignedBy(member, card_name, cert_no)) return refuse(OTHER_IDENTITY)
  if (!isMobile(mobile_no)) return refuse('预留手机号不正确')

  const id = nextId()
  const issuer_id = issuers[card_no.slice(0, 4)] ?? ''
  const bank_name = banksObj[issuer_id]?.name ?? '青禾农商银行'
  applications().set(id, {
    id,
    member_id: member.id,
    issuer_id,
    bank_name,
    card_type: '储蓄卡',
    card_no: `**** **** **** ${card_no.slice(-4)}`,
  })
  return { data: { apply_id: id } }
})

forMembers(api.confirmCard, ({ apply_id, verify_code }, member) => {
  const card = applications().get(Number(apply_id))
  if (card?.member_id !== member.id) return refuse('请先获取验证码')
  if (!isSmsCode(verify_code)) return refuse('验证码错误')
  if (cardsOf(member).some(other => other.card_no === card.card_no && other.issuer_id === card.issuer_id))
    return refuse('该银行卡已添加')
  applications().delete(Number(apply_id))
  bankCards().push(card)
})
