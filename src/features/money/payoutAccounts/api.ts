import { main, rest } from '@/core/endpoints'

export interface AlipayAccount {
  alipay_account: string
  alipay_name: string
}

/** The account is empty while none is bound. */
export const boundAlipay = main<void, { response_data: AlipayAccount }>('/Amount/bind_alipay_info')
/** `wx_openid` carries WeChat's authorisation code. */
export const bindAccount = rest<Partial<AlipayAccount & { wx_openid: string; wx_name: string }>>('/user/user/edit_member_info')
