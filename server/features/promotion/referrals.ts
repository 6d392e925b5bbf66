import { encodeQR } from 'qr'
import { ellipsMoblie } from '@/core/text'
import * as api from '@/features/promotion/referrals/api'
import { same } from '@/platform/basics'
import { csvFile } from '@server/csv'
import { answerDirect, app, forMembers, notLoggedIn, paged, Refusal, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { isShown, phoneOf } from '@server/world/account/blocks'
import { isYetToSignIn } from '@server/world/account/logins'
import { type Member, memberById, recordOf } from '@server/world/account/members'
import { counsellorById } from '@server/world/counselling/counsellors'
import { momentText } from '@server/world/orders/rows'
import { inviteesIn } from '@server/world/points/invitations'
import { hasBrought, inviteesOf, joinedAt, referrerOf } from '@server/world/promotion/referrals'

const as = '13800000002'
examples({
  '/pages/min/yisuse/shangchuan': { as },
  '/pages/min/invitedDetail/index': { as },
})

const [NORMAL, CLOSED] = [1, 99]
const MAY_BE_LOOKED_AT = 3

function inviteeRow(member: Member, count = inviteesOf(member).length, at = joinedAt(member.id)): api.Invitee {
  const { id, head_img, name, nickname, mobile, type } = member
  return {
    ...{ id, head_img, name, nickname, mobile: phoneOf(member), count },
    member_type: count ? MAY_BE_LOOKED_AT : type,
    // Whoever has closed their account has no number any more.
    status: mobile ? NORMAL : CLOSED,
    is_login: Number(!isYetToSignIn(member)),
    created_time: momentText(at),
  }
}

/** Whose invitees the viewer may see: the own ones, and those of whoever they have brought. */
function promoterFor(viewer: Member, id: string) {
  const promoter = Number(id) ? memberById(id) : viewer
  return promoter && (promoter === viewer || hasBrought(viewer, promoter)) ? promoter : refuse('只能查看自己推广的用户')
}

forMembers(api.invitees, ({ from_member_id, integral_id, ...paging }, viewer) => {
  const promoter = promoterFor(viewer, from_member_id)
  if (promoter instanceof Refusal) return promoter
  const inActivity = integral_id && new Set(inviteesIn(integral_id, promoter.id).map(({ member }) => member.id))
  const ids = inviteesOf(promoter).filter(id => !inActivity || inActivity.has(id))
  const { count, data } = paged(ids, paging)
  return { response_data: { count, list: data.map(id => inviteeRow(memberById(id)!)) } }
})

/** Other participants learn how many there are, and who, but not how to reach them. */
forMembers(api.activityInvitees, ({ from_member_id, integral_id, ...paging }, viewer) => {
  const isOwn = !(promoterFor(viewer, from_member_id) instanceof Refusal)
  const { count, data } = paged(inviteesIn(integral_id, from_member_id), paging)
  const list = data.map(({ member, at }) => {
    const row = inviteeRow(member, inviteesIn(integral_id, member.id).length, at)
    return isOwn ? row : { ...row, name: '', mobile: ellipsMoblie(row.mobile) }
  })
  return { response_data: { count, list } }
})

answerDirect('main', api.INVITEES_EXPORT, ({ member_id }, viewer) => {
  if (!viewer) return notLoggedIn('main')
  if (!same(member_id, viewer.id)) return refuse('只能导出自己推广的用户')
  const rows = inviteesOf(viewer).map(id => inviteeRow(memberById(id)!))
  return csvFile(
    ['昵称', '姓名', '手机号', '注册时间', '推广人数'],
    ...rows.map(({ nickname, name, mobile, created_time, count }) => [nickname, name, mobile, created_time, count]),
  )
})

forMembers(api.myReferrer, (_, member) => {
  const referrer = referrerOf(member)
  if (!referrer) return refuse('暂无推荐人')
  const { id, head_img, nickname, xcx_qrcode } = referrer
  const contacts = isShown(id) && { xcx_qrcode, mobile: referrer.mobile }
  return { response_data: { head_img, nickname, ...contacts }, shop_id: counsellorById(id) ? id : 0 }
})

forMembers(api.saveQrCodes, ({ xcx_qrcode, weixin_zhifu, zhifubao_zhifu }, member) => {
  if (!xcx_qrcode) return refuse('请先上传个人二维码')
  return { response_data: recordOf(Object.assign(member, { xcx_qrcode, weixin_zhifu, zhifubao_zhifu })) }
})

const CODES = { contact: 'Quarnivox', weixin: 'Quarnivox 微信收款', alipay: 'Quarnivox 支付宝收款' }
for (const [name, text] of Object.entries(CODES))
  app.get(`/local/${name}-code.svg`, context => {
    const code = encodeQR(text, 'svg').replace('<svg ', '<svg width="600" height="600" style="background:#fff" ')
    return context.body(code, 200, { 'content-type': 'image/svg+xml' })
  })
