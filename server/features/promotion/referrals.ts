import { encodeQR } from 'qr'
import * as api from '@/features/promotion/referrals/api'
import { app, forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { recordOf } from '@server/world/account/members'
import { counsellorById } from '@server/world/counselling/counsellors'
import { inviteesOf, referrerOf } from '@server/world/promotion/referrals'

examples({ '/pages/min/yisuse/shangchuan': { as: '13800000002' } })

forMembers(api.promotedCount, (_, member) => ({ response_data: { count: inviteesOf(member).length } }))

forMembers(api.myReferrer, (_, member) => {
  const referrer = referrerOf(member)
  if (!referrer) return refuse('暂无推荐人')
  const { id, head_img, nickname, xcx_qrcode, mobile } = referrer
  return { response_data: { head_img, nickname, xcx_qrcode, mobile }, shop_id: counsellorById(id) ? id : 0 }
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
